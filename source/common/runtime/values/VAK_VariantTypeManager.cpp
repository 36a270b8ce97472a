#include "runtime/values/VAK_VariantTypeManager.h"

#include <array>
#include <sstream>

namespace {

constexpr int kTypeCount = VAK_VariantType::ByteVector + 1;
using Registry = std::array<const VAK_VariantTypeManager*, kTypeCount>;

// As streams write it: with six digits at most.
std::string doubleText(double number)
{
    std::ostringstream text;
    text << number;
    return text.str();
}

std::string dayMonthText(const VAK_DayMonth& date)
{
    return std::to_string(date.day) + "/" + std::to_string(date.month);
}

// Every type can be read as text; no other conversion exists.
template <class Manager>
void registerType(Registry& registry, int typeId, std::string (*textOf)(const VAK_Variant&))
{
    auto* manager = new Manager(typeId);
    manager->registerConverter(VAK_VariantType::Text, [textOf](const VAK_Variant& source, bool* ok) {
        if (ok) *ok = true;
        return VAK_Variant(textOf(source));
    });
    registry[typeId] = manager;
}

Registry createRegistry()
{
    using Value = const VAK_Variant&;
    using namespace VAK_VariantType;
    Registry registry;
    registerType<VAK_VariantManagerOf<bool>>(registry, Bool,
                                             [](Value v) -> std::string { return v.toBool() ? "true" : "false"; });
    registerType<VAK_VariantManagerOf<int>>(registry, Int, [](Value v) { return std::to_string(v.toInt()); });
    registerType<VAK_VariantManagerOf<double>>(registry, Double, [](Value v) { return doubleText(v.toDouble()); });
    registerType<VAK_VariantManagerOf<unsigned int>>(registry, UInt,
                                                     [](Value v) { return std::to_string(v.toUInt()); });
    registerType<VAK_VariantManagerOf<std::string>>(registry, Text, [](Value v) { return v.toString(); });
    registerType<VAK_VariantManagerOf<VAK_DayMonth>>(registry, DayMonth,
                                                     [](Value v) { return dayMonthText(v.toDayMonth()); });
    registerType<VAK_NamedVariantTypeManager>(registry, Named, [](Value v) { return v.toString(); });
    registerType<VAK_VariantManagerOf<std::vector<unsigned char>>>(registry, ByteVector,
                                                                   [](Value) -> std::string { return "(bytes)"; });
    return registry;
}

} // namespace

VAK_VariantTypeManager::VAK_VariantTypeManager(int typeId) : VAK_Object("VAK_VariantTypeManager"), typeId(typeId) {}

const VAK_VariantTypeManager* VAK_VariantTypeManager::findManager(int typeId)
{
    // Never destroyed: values of static storage duration are released after every other object.
    static const Registry registry = createRegistry();
    return typeId >= 0 && typeId < kTypeCount ? registry[typeId] : nullptr;
}

void VAK_VariantTypeManager::registerConverter(int targetTypeId, VAK_VariantConverter converter)
{
    converters[targetTypeId] = std::move(converter);
}

VAK_Variant VAK_VariantTypeManager::convert(int targetTypeId, const VAK_Variant& source, bool* ok) const
{
    if (targetTypeId == typeId) {
        if (ok) *ok = true;
        return source;
    }
    const auto converter = converters.find(targetTypeId);
    return converter == converters.end() ? VAK_Variant() : converter->second(source, ok);
}

VAK_Variant VAK_NamedVariantTypeManager::convert(int targetTypeId, const VAK_Variant& source, bool* ok) const
{
    if (targetTypeId == getTypeId()) return VAK_VariantTypeManager::convert(targetTypeId, source, ok);
    return unpack(source.getStorage()).VAK_Variant::convert(targetTypeId, ok);
}
