#include "KorDevices/KorNet/lnk1/Lnk1Parameters.h"

namespace {

using Configuration = VAK_EthernetInterface::Configuration;

constexpr std::size_t kNameOffset = 0;
constexpr std::size_t kPasswordOffset = 10;
constexpr std::size_t kTextSize = 10;
constexpr std::size_t kSerialNumberOffset = 22;
constexpr std::size_t kWeekdayOffset = 36;
constexpr std::size_t kWordSize = 2;

struct ClockField
{
    int VAK_RtcDateTime::*member;
    std::size_t offset;
    int base = 0;
};
constexpr ClockField kClockFields[] = {
    {&VAK_RtcDateTime::day, 38},  {&VAK_RtcDateTime::month, 40},  {&VAK_RtcDateTime::year, 42, 2000},
    {&VAK_RtcDateTime::hour, 44}, {&VAK_RtcDateTime::minute, 46}, {&VAK_RtcDateTime::second, 48},
};

struct AddressField
{
    VAK_HostAddress Configuration::*member;
    std::size_t offset;
};
constexpr AddressField kAddressFields[] = {
    {&Configuration::address, 28}, {&Configuration::mask, 32}, {&Configuration::gateway, 58}};

int wordAt(const KorNet::Bytes& bytes, std::size_t offset)
{
    return static_cast<int>(KorNet::numberAt(bytes, offset, kWordSize));
}

} // namespace

std::uint32_t Lnk1Parameters::getSerialNumber() const
{
    return kSerialNumberBase + wordAt(bytes, kSerialNumberOffset);
}

std::string Lnk1Parameters::getPassword() const
{
    return KorNet::textAt(bytes, kPasswordOffset, kTextSize);
}

void Lnk1Parameters::setNameAndPassword(const std::string& name, const std::string& password)
{
    KorNet::putText(bytes, kNameOffset, kTextSize, name);
    KorNet::putText(bytes, kPasswordOffset, kTextSize, password);
}

VAK_RtcDateTime Lnk1Parameters::getDateTime() const
{
    VAK_RtcDateTime dateTime;
    for (const ClockField& field : kClockFields)
        dateTime.*field.member = field.base + wordAt(bytes, field.offset);
    dateTime.dayOfWeek = wordAt(bytes, kWeekdayOffset);
    return dateTime;
}

void Lnk1Parameters::setDateTime(const VAK_RtcDateTime& dateTime)
{
    for (const ClockField& field : kClockFields)
        KorNet::putNumber(bytes, field.offset, kWordSize, dateTime.*field.member - field.base);
}

Configuration Lnk1Parameters::getConfiguration() const
{
    Configuration configuration;
    configuration.enabled = true;
    for (const AddressField& field : kAddressFields)
        (configuration.*field.member).set(KorNet::addressAt(bytes, field.offset));
    return configuration;
}

void Lnk1Parameters::setAddresses(const Configuration& configuration)
{
    for (const AddressField& field : kAddressFields)
        KorNet::putAddress(bytes, field.offset, (configuration.*field.member).toIPv4Address());
}
