#include "KorDevices/models/bront3/VAK_Bront3A.h"

#include "KorDevices/models/NameIndex.h"
#include "KorDevices/models/bront3/DisplayPictures.h"
#include "devices/VAK_Bus.h"
#include "runtime/VAK_Error.h"

namespace {

using Form = SettingTable::Form;
using Choices = std::vector<VAK_Variant>;

constexpr std::size_t kFirstFirmwareBlockSize = 132;
constexpr std::size_t kConfigurationSize = 116;
constexpr int kLaterFileSetVersion = 3;

Choices fadeChoices()
{
    return SettingTable::numbered({"Never", "From_show", "Force", "Force_max", "Force_min"});
}

Choices functionChoices()
{
    return SettingTable::numbered({"NoFunc", "DimmerFunc", "ColorFunc", "SpeedFunc", "SceneFunc"});
}

Choices validationChoices()
{
    return SettingTable::numbered({"TimeDelay", "SceneButton", "Auto"});
}

Choices languageChoices()
{
    return SettingTable::numbered({"English", "Spanish", "French", "German", "Portuguese", "Italian", nullptr,
                                   "Chinese", "Japanese", "Russian", "Korean"});
}

constexpr SettingTable::Row choice(int id, std::size_t offset, Choices (*choices)())
{
    return {id, offset, Form::Choice, nullptr, nullptr, "", 0, 0, choices};
}

// Ids 34 and 35 share a byte.
constexpr SettingTable::Row kConfigurationRows[] = {
    {13, 4, Form::OnOff},
    {14, 5, Form::OnOff},
    {15, 6, Form::OnOff},
    {16, 8, Form::OnOff},
    choice(17, 9, fadeChoices),
    {18, 13, Form::OnOff},
    {19, 15, Form::OnOff},
    {20, 16, Form::OnOff},
    {21, 17, Form::OnOff},
    {22, 20, Form::Int},
    {23, 26, Form::OnOff},
    {24, 31, Form::OnOff},
    {25, 32, Form::OnOff},
    {26, 28, Form::OnOff},
    {27, 34, Form::OnOff},
    {28, 36, Form::OnOff},
    {29, 38, Form::OnOff},
    {30, 37, Form::OnOff},
    {31, 35, Form::OnOff},
    {32, 39, Form::OnOff},
    {33, 40, Form::OnOff},
    {34, 41, Form::OnOff},
    {35, 41, Form::OnOff},
    {36, 42, Form::OnOff},
    {37, 44, Form::OnOff},
    {38, 46, Form::OnOff},
    {39, 45, Form::OnOff},
    {40, 43, Form::OnOff},
    {41, 48, Form::UInt},
    choice(42, 52, functionChoices),
    choice(43, 53, functionChoices),
    choice(44, 54, functionChoices),
    {45, 56, Form::UInt},
    {46, 60, Form::OnOff},
    {47, 61, Form::OnOff},
    {48, 62, Form::OnOff},
    {49, 63, Form::OnOff},
    {50, 64, Form::OnOff},
    {51, 68, Form::UInt},
    {52, 72, Form::OnOff},
    {53, 76, Form::UInt},
    {54, 80, Form::UInt},
    {55, 84, Form::UInt},
    {56, 88, Form::OnOff},
    choice(57, 89, validationChoices),
    {58, 92, Form::UInt},
    {59, 96, Form::OnOff},
    {60, 97, Form::OnOff},
    {61, 98, Form::OnOff},
    {62, 99, Form::OnOff},
    {63, 100, Form::OnOff},
    {64, 104, Form::UInt},
    {65, 108, Form::OnOff},
    choice(66, 109, languageChoices),
    {67, 110, Form::OnOff},
    {68, 111, Form::Number},
    {69, 112, Form::Number},
};
constexpr SettingTable kConfigurationTable(kConfigurationRows);

} // namespace

VAK_Bront3A::VAK_Bront3A()
    : VAK_Object("VAK_Bront3A"),
      file(this, std::vector<std::uint8_t>(kConfigurationSize), ConfigurationFile::ShortFile::FilledWithZeros)
{
}

const std::map<std::string, int>& VAK_Bront3A::remoteVariableIndexMap()
{
    static const auto& indexes = *new std::map<std::string, int>(indexByName(VAK_Tables::bront3AKeyNames()));
    return indexes;
}

void VAK_Bront3A::buildSettings()
{
    addNameItem();
    addClockItems();
    addEthernetItems(true);
    getSettingItemById(NameItem)->setEnabled(getBusType() == VAK_UsbBus);
}

std::size_t VAK_Bront3A::getParameterReadSize()
{
    return hasFirstFirmware() ? kFirstFirmwareBlockSize : parameters.size();
}

bool VAK_Bront3A::commitSettings()
{
    if (!hasFirstFirmware()) return KorModel::commitSettings();
    createError(VAK_NotSupported);
    return false;
}

void VAK_Bront3A::reloadFiles()
{
    file.forget();
    ensureConfigurationLoaded();
}

bool VAK_Bront3A::ensureConfigurationLoaded()
{
    file.load();
    return file.isLoaded();
}

void VAK_Bront3A::readItemValue(int id, VAK_Variant* value)
{
    if (!kConfigurationTable.contains(id))
        KorModel::readItemValue(id, value);
    else if (ensureConfigurationLoaded())
        kConfigurationTable.read(id, file.getBytes(), *value);
}

void VAK_Bront3A::writeItemValue(int id, const VAK_Variant& value)
{
    if (!kConfigurationTable.contains(id))
        KorModel::writeItemValue(id, value);
    else if (!ensureConfigurationLoaded())
        file.setEditLost();
    else if (kConfigurationTable.write(id, file.getBytes(), value))
        file.setChanged();
}

int VAK_Bront3A::getFileSetVersion()
{
    return hasFirstFirmware() ? VAK_SsaSpecification::getFileSetVersion() : kLaterFileSetVersion;
}

std::uint32_t VAK_Bront3A::getExtraStepCount(const VAK_SsaShow&)
{
    return DisplayPictures::kNamePictureCount;
}

bool VAK_Bront3A::exportExtraFiles(const VAK_SsaShow& show, VAK_Writer& writer, std::uint32_t& step,
                                   std::uint32_t total)
{
    return DisplayPictures::writeNames(show, writer, step, total);
}

std::uint32_t VAK_Bront3A::getRootStepCount()
{
    return 1 + (showsOtherLanguages() ? static_cast<std::uint32_t>(VAK_Tables::keypadPictures().size()) : 0);
}

bool VAK_Bront3A::exportRootFiles(VAK_Writer& writer, std::uint32_t& step, std::uint32_t total)
{
    return !showsOtherLanguages() || DisplayPictures::writeLabels(writer, step, total);
}
