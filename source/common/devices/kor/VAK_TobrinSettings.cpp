/*
 * Offers the named choices of two settings and manages the user's choice about the infrared file.
 * That choice lives in the device's pending changes, not in this object. Setting or forgetting it
 * alters only the pending value; commitIrFile is the one step that writes to the device. The query
 * trusts the pending value first and reads the device's storage only when that value is Unchanged.
 */
#include "devices/kor/VAK_TobrinSettings.h"

#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "devices/kor/VAK_KorDevice.h"
#include "devices/kor/VAK_MakerData.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <iterator>

using InfraredFile = PendingChanges::InfraredFile;

namespace {

constexpr const char* kIrModes[] = {"Disabled", "Enabled (default configuration)", "Enabled (custom configuration)"};
constexpr const char* kPagesPriorities[] = {"LTP", "Alphabetic (A > B)"};

// The length comes from the table itself, so a name added there extends both the list and this
// range check. With kPagesPriorities, index 1 gives "Alphabetic (A > B)" with value 1, while -1
// and 2 give the empty value.
template <std::size_t size>
VAK_Variant choiceAt(const char* const (&names)[size], int index)
{
    const bool exists = index >= 0 && index < static_cast<int>(size);
    return exists ? VAK_NamedVariant(names[index], index) : VAK_NamedVariant();
}

template <std::size_t size>
std::vector<VAK_Variant> choicesOf(const char* const (&names)[size])
{
    std::vector<VAK_Variant> choices;
    for (int index = 0; index < static_cast<int>(size); ++index)
        choices.push_back(choiceAt(names, index));
    return choices;
}

} // namespace

VAK_TobrinSettings::VAK_TobrinSettings(VAK_KorDevice* device) : device(device) {}

std::vector<VAK_Variant> VAK_TobrinSettings::getIrModeChoices()
{
    return choicesOf(kIrModes);
}

VAK_Variant VAK_TobrinSettings::getIrModeChoice(int index)
{
    return choiceAt(kIrModes, index);
}

std::vector<VAK_Variant> VAK_TobrinSettings::getPagesPriorityChoices()
{
    return choicesOf(kPagesPriorities);
}

VAK_Variant VAK_TobrinSettings::getPagesPriorityChoice(int index)
{
    return choiceAt(kPagesPriorities, index);
}

bool VAK_TobrinSettings::isDefaultIrFileInstalled()
{
    const InfraredFile choice = device->getPendingChanges().infraredFile;
    if (choice != InfraredFile::Unchanged) return choice == InfraredFile::MakersOwn;
    VAK_FileManagerInterface* store = fileStore();
    if (!store) return false;
    std::vector<unsigned char> installed;
    // A file that can't be read counts as not installed, and so does one that differs in length or
    // in a single byte.
    return store->readSettingsFile(VAK_Tables::kInfraredFile, installed) && installed == VAK_MakerData::infraredTable();
}

void VAK_TobrinSettings::setDefaultIrFile(bool install)
{
    // A refusal is AsItIs and not Unchanged, so that isDefaultIrFileInstalled answers false at
    // once, even while the device still holds the maker's file.
    device->getPendingChanges().infraredFile = install ? InfraredFile::MakersOwn : InfraredFile::AsItIs;
}

void VAK_TobrinSettings::forgetIrFile()
{
    device->getPendingChanges().infraredFile = InfraredFile::Unchanged;
}

bool VAK_TobrinSettings::commitIrFile(bool& changed)
{
    if (device->getPendingChanges().infraredFile == InfraredFile::MakersOwn) {
        VAK_FileManagerInterface* store = fileStore();
        if (!store) {
            createError(VAK_InternalError);
            return false;
        }
        if (!VAK_MakerData::mayWriteInfraredTable()) {
            forgetIrFile(); // the next commit could not do it either, and has other settings to write
            device->logError("[VAK_TobrinSettings::commitIrFile]this program does not carry the infrared table");
            createError(VAK_MakerDataMissing);
            return false;
        }
        // A failure leaves the change for the next commit.
        if (!store->writeSettingsFile(VAK_Tables::kInfraredFile, VAK_MakerData::infraredTable())) return false;
        changed = true;
    }
    // Reached after a successful write, but also for AsItIs, which writes nothing and leaves
    // `changed` alone. From here on the query reads the device again.
    forgetIrFile();
    return true;
}

VAK_FileManagerInterface* VAK_TobrinSettings::fileStore()
{
    return device->hasInterface(VAK_FileStoreInterfaceId) ? device->findInterface<VAK_FileManagerInterface>() : nullptr;
}
