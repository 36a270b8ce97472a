#pragma once

#include "runtime/values/VAK_Variant.h"

#include <functional>
#include <map>
#include <new>
#include <type_traits>

// Everything about a value that depends on its type: copying, releasing, comparing and converting. There is one manager
// for each type; all of them are made on first use, never change afterwards and live until the process ends, so any
// thread uses them without a lock.
class VAK_VariantTypeManager : public VAK_Object
{
public:
    // Gives the value in another type. `ok`, when given, is set to true.
    using VAK_VariantConverter = std::function<VAK_Variant(const VAK_Variant& source, bool* ok)>;

    explicit VAK_VariantTypeManager(int typeId);

    // Null for a type that doesn't exist.
    static const VAK_VariantTypeManager* findManager(int typeId);

    virtual int getTypeId() const { return typeId; }
    virtual void registerConverter(int targetTypeId, VAK_VariantConverter converter);
    virtual VAK_Variant convert(int targetTypeId, const VAK_Variant& source, bool* ok) const;

    virtual bool copyValue(const VAK_VariantStorage* source, VAK_VariantStorage* destination) const = 0;
    virtual void destroyValue(VAK_VariantStorage* storage) const = 0;
    virtual bool isEqual(const VAK_VariantStorage* a, const VAK_VariantStorage* b) const = 0;
    virtual bool isDifferent(const VAK_VariantStorage* a, const VAK_VariantStorage* b) const { return !isEqual(a, b); }

private:
    std::map<int, VAK_VariantConverter> converters;
    int typeId;
};

// bool, int and unsigned int: the value is held in the storage word itself.
template <class T>
class VAK_VariantBasicTypeManager : public VAK_VariantTypeManager
{
public:
    using VAK_VariantTypeManager::VAK_VariantTypeManager;

    static VAK_VariantStorage pack(T value) { return static_cast<unsigned int>(value); }
    static T unpack(const VAK_VariantStorage* storage) { return static_cast<T>(*storage); }

    bool copyValue(const VAK_VariantStorage* source, VAK_VariantStorage* destination) const override
    {
        *destination = pack(unpack(source));
        return true;
    }
    void destroyValue(VAK_VariantStorage*) const override {}
    bool isEqual(const VAK_VariantStorage* a, const VAK_VariantStorage* b) const override
    {
        return unpack(a) == unpack(b);
    }
};

// The other types: the storage word holds a pointer to a copy that the value owns.
template <class T>
class VAK_VariantPointedTypeManager : public VAK_VariantTypeManager
{
public:
    using VAK_VariantTypeManager::VAK_VariantTypeManager;

    static VAK_VariantStorage pack(const T& value) { return reinterpret_cast<VAK_VariantStorage>(&value); }
    static const T& unpack(const VAK_VariantStorage* storage) { return *reinterpret_cast<const T*>(*storage); }

    bool copyValue(const VAK_VariantStorage* source, VAK_VariantStorage* destination) const override
    {
        *destination = reinterpret_cast<VAK_VariantStorage>(new (std::nothrow) T(unpack(source)));
        return *destination != 0;
    }
    void destroyValue(VAK_VariantStorage* storage) const override
    {
        delete reinterpret_cast<T*>(*storage);
        *storage = 0;
    }
    bool isEqual(const VAK_VariantStorage* a, const VAK_VariantStorage* b) const override
    {
        return unpack(a) == unpack(b);
    }
};

template <class T>
using VAK_VariantManagerOf =
    std::conditional_t<std::is_integral_v<T>, VAK_VariantBasicTypeManager<T>, VAK_VariantPointedTypeManager<T>>;

// A named value converts as its value does; the name is never part of the result.
class VAK_NamedVariantTypeManager : public VAK_VariantPointedTypeManager<VAK_NamedVariant>
{
public:
    using VAK_VariantPointedTypeManager::VAK_VariantPointedTypeManager;

    VAK_Variant convert(int targetTypeId, const VAK_Variant& source, bool* ok) const override;
};
