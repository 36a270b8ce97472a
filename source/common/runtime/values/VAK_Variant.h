#pragma once

#include "runtime/VAK_Object.h"
#include "runtime/values/VAK_DayMonth.h"

#include <cstdint>
#include <string>
#include <vector>

class VAK_NamedVariant;

// The type of a value. Setting items and stored descriptions use the same numbers.
namespace VAK_VariantType {
enum : int { None = -1, Bool, Int, Double, UInt, Text, DayMonth, Named, ByteVector };
}

// The word in which a value is kept: the value itself for the small types, a pointer to an owned copy for the others.
using VAK_VariantStorage = std::uintptr_t;

// One typed value of a device setting, or none. A value converts only to its own type and to text; numbers are never
// turned into one another, so an int 5 and an unsigned int 5 are different. One thread at a time uses a value.
class VAK_Variant : public VAK_Object
{
public:
    VAK_Variant();
    VAK_Variant(bool value);
    VAK_Variant(int value);
    VAK_Variant(const double& value);
    VAK_Variant(unsigned int value);
    VAK_Variant(const std::string& value);
    VAK_Variant(const char* value);
    VAK_Variant(const VAK_DayMonth& value);
    VAK_Variant(const VAK_NamedVariant& value);
    VAK_Variant(const std::vector<unsigned char>& value);
    VAK_Variant(int typeId, const VAK_VariantStorage* storage);
    VAK_Variant(const VAK_Variant& other);
    ~VAK_Variant() override;

    VAK_Variant& operator=(const VAK_Variant& other);
    VAK_Variant& operator=(const VAK_NamedVariant& value); // keeps the name, as the constructor does

    virtual bool isValid() const { return valid; }
    int getType() const { return typeId; }
    const VAK_VariantStorage* getStorage() const { return &storage; }

    bool operator==(const VAK_Variant& other) const;
    bool operator!=(const VAK_Variant& other) const;

    // An invalid value when there is no way to the type; `ok` is written only when there is one.
    VAK_Variant convert(int typeId, bool* ok = nullptr) const;

    // The value as the asked type; when it is neither of that type nor convertible to it, an empty one and `ok` false.
    bool toBool(bool* ok = nullptr) const;
    int toInt(bool* ok = nullptr) const;
    double toDouble(bool* ok = nullptr) const;
    unsigned int toUInt(bool* ok = nullptr) const;
    std::string toString(bool* ok = nullptr) const;
    VAK_DayMonth toDayMonth(bool* ok = nullptr) const;
    VAK_NamedVariant toNamedVariant(bool* ok = nullptr) const;
    std::vector<unsigned char> toByteVector(bool* ok = nullptr) const;

private:
    template <class T>
    void hold(int typeId, const T& value);
    void copy(int typeId, const VAK_VariantStorage* storage);
    void release();
    template <class T>
    T read(int typeId, bool* ok) const;

    int typeId = VAK_VariantType::None;
    VAK_VariantStorage storage = 0;
    bool valid = false;
};

// A value with a name: a labelled choice, such as "Disabled" for the int 0. Apart from the name it is its value.
class VAK_NamedVariant : public VAK_Variant
{
public:
    VAK_NamedVariant() = default;
    VAK_NamedVariant(const std::string& name, const VAK_Variant& value);
    VAK_NamedVariant(const VAK_NamedVariant& other);
    VAK_NamedVariant& operator=(const VAK_NamedVariant& other);

    std::string getName() const { return name; }

    bool operator==(const VAK_NamedVariant& other) const;
    bool operator!=(const VAK_NamedVariant& other) const { return !(*this == other); }

private:
    std::string name;
};
