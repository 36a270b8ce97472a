#include "runtime/values/VAK_Variant.h"

#include "runtime/values/VAK_VariantTypeManager.h"

VAK_Variant::VAK_Variant() : VAK_Object("VAK_Variant") {}

VAK_Variant::VAK_Variant(bool value) : VAK_Variant()
{
    hold(VAK_VariantType::Bool, value);
}

VAK_Variant::VAK_Variant(int value) : VAK_Variant()
{
    hold(VAK_VariantType::Int, value);
}

VAK_Variant::VAK_Variant(const double& value) : VAK_Variant()
{
    hold(VAK_VariantType::Double, value);
}

VAK_Variant::VAK_Variant(unsigned int value) : VAK_Variant()
{
    hold(VAK_VariantType::UInt, value);
}

VAK_Variant::VAK_Variant(const std::string& value) : VAK_Variant()
{
    hold(VAK_VariantType::Text, value);
}

VAK_Variant::VAK_Variant(const char* value) : VAK_Variant(std::string(value)) {}

VAK_Variant::VAK_Variant(const VAK_DayMonth& value) : VAK_Variant()
{
    hold(VAK_VariantType::DayMonth, value);
}

VAK_Variant::VAK_Variant(const VAK_NamedVariant& value) : VAK_Variant()
{
    hold(VAK_VariantType::Named, value);
}

VAK_Variant::VAK_Variant(const std::vector<unsigned char>& value) : VAK_Variant()
{
    hold(VAK_VariantType::ByteVector, value);
}

VAK_Variant::VAK_Variant(int typeId, const VAK_VariantStorage* storage) : VAK_Variant()
{
    copy(typeId, storage);
}

VAK_Variant::VAK_Variant(const VAK_Variant& other) : VAK_Object(other)
{
    copy(other.typeId, other.valid ? &other.storage : nullptr);
}

VAK_Variant::~VAK_Variant()
{
    release();
}

VAK_Variant& VAK_Variant::operator=(const VAK_Variant& other)
{
    if (this != &other) {
        release();
        copy(other.typeId, other.valid ? &other.storage : nullptr);
    }
    return *this;
}

VAK_Variant& VAK_Variant::operator=(const VAK_NamedVariant& value)
{
    return *this = VAK_Variant(value);
}

bool VAK_Variant::operator==(const VAK_Variant& other) const
{
    if (!valid && !other.valid) return true;
    return valid && other.valid && typeId == other.typeId &&
           VAK_VariantTypeManager::findManager(typeId)->isEqual(&storage, &other.storage);
}

bool VAK_Variant::operator!=(const VAK_Variant& other) const
{
    return !(*this == other);
}

VAK_Variant VAK_Variant::convert(int targetTypeId, bool* ok) const
{
    if (!valid) return {};
    return VAK_VariantTypeManager::findManager(typeId)->convert(targetTypeId, *this, ok);
}

bool VAK_Variant::toBool(bool* ok) const
{
    return read<bool>(VAK_VariantType::Bool, ok);
}

int VAK_Variant::toInt(bool* ok) const
{
    return read<int>(VAK_VariantType::Int, ok);
}

double VAK_Variant::toDouble(bool* ok) const
{
    return read<double>(VAK_VariantType::Double, ok);
}

unsigned int VAK_Variant::toUInt(bool* ok) const
{
    return read<unsigned int>(VAK_VariantType::UInt, ok);
}

std::string VAK_Variant::toString(bool* ok) const
{
    return read<std::string>(VAK_VariantType::Text, ok);
}

VAK_DayMonth VAK_Variant::toDayMonth(bool* ok) const
{
    return read<VAK_DayMonth>(VAK_VariantType::DayMonth, ok);
}

VAK_NamedVariant VAK_Variant::toNamedVariant(bool* ok) const
{
    return read<VAK_NamedVariant>(VAK_VariantType::Named, ok);
}

std::vector<unsigned char> VAK_Variant::toByteVector(bool* ok) const
{
    return read<std::vector<unsigned char>>(VAK_VariantType::ByteVector, ok);
}

template <class T>
void VAK_Variant::hold(int newTypeId, const T& value)
{
    const VAK_VariantStorage word = VAK_VariantManagerOf<T>::pack(value);
    copy(newTypeId, &word);
}

void VAK_Variant::copy(int newTypeId, const VAK_VariantStorage* source)
{
    const VAK_VariantTypeManager* manager = VAK_VariantTypeManager::findManager(newTypeId);
    typeId = newTypeId;
    storage = 0;
    valid = source && manager && manager->copyValue(source, &storage);
}

void VAK_Variant::release()
{
    if (valid) VAK_VariantTypeManager::findManager(typeId)->destroyValue(&storage);
    valid = false;
}

template <class T>
T VAK_Variant::read(int wantedTypeId, bool* ok) const
{
    if (valid && typeId == wantedTypeId) {
        if (ok) *ok = true;
        return VAK_VariantManagerOf<T>::unpack(&storage);
    }
    const VAK_Variant converted = convert(wantedTypeId);
    if (ok) *ok = converted.valid;
    return converted.valid ? VAK_VariantManagerOf<T>::unpack(&converted.storage) : T();
}

VAK_NamedVariant::VAK_NamedVariant(const std::string& name, const VAK_Variant& value) : VAK_Variant(value), name(name)
{
}

VAK_NamedVariant::VAK_NamedVariant(const VAK_NamedVariant& other)
    : VAK_Variant(static_cast<const VAK_Variant&>(other)), name(other.name)
{
}

VAK_NamedVariant& VAK_NamedVariant::operator=(const VAK_NamedVariant& other)
{
    VAK_Variant::operator=(static_cast<const VAK_Variant&>(other));
    name = other.name;
    return *this;
}

bool VAK_NamedVariant::operator==(const VAK_NamedVariant& other) const
{
    return name == other.name && VAK_Variant::operator==(other);
}
