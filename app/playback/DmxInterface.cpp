/*
 * Keeps the list of opened devices and sends the light to its first entry through the output
 * thread. init() lets the library search and gathers the USB devices that it was refused;
 * openDevice() and closeDevice() then change the list. The getters work by position and hand null
 * along, from a missing device over a missing function to the null or 0 that the caller gets.
 * Devices are closed here but not deleted.
 */
#include "app/playback/DmxInterface.h"

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "devices/VAK_Device.h"
#include "devices/dmx/VAK_DmxIoInterface.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "devices/interfaces/VAK_IoPortInterface.h"
#include "devices/kor/VAK_KorBus.h"
#include "devices/kor/VAK_KorDevice.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <QCoreApplication>
#include <QDebug>
#include <QDirIterator>
#include <QFile>
#include <QStandardPaths>

#include <algorithm>

namespace {

// Takes null, so that the result of getDevice() can be passed straight in.
template <class Interface>
Interface* interfaceOf(VAK_Device* device)
{
    return device ? device->findInterface<Interface>() : nullptr;
}

// The font beside the program or, if somebody has copied the program alone, the system's.
QString displayFont()
{
    const QString ours = QCoreApplication::applicationDirPath() + "/font.ttc";
    if (QFile::exists(ours)) return ours;
    for (const QString& folder : QStandardPaths::standardLocations(QStandardPaths::FontsLocation)) {
        QDirIterator found(folder, {"NotoSansCJK-Regular.ttc"}, QDir::Files, QDirIterator::Subdirectories);
        if (found.hasNext()) return found.next();
    }
    return ours;
}

// Collects the names while the library searches. It calls this from the threads of the search, one at a time.
class RefusedUsbDevices : public VAK_VakLibrary::CallBackEnumerate
{
public:
    void onBusEnumerated(int, int) override {}
    void onDeviceFound(int busType, int reason, const std::string& model, const std::string&) override
    {
        // A model that nobody may open doesn't always tell its name.
        if (busType == VAK_UsbBus && reason == VAK_KorBus::PermissionDenied)
            names += model.empty() ? "USB-DMX" : QString::fromStdString(model);
    }
    void onEnumerationFinished(int) override {}

    QStringList names;
};

} // namespace

DmxInterface::DmxInterface(OutputThread::InputHandler onInput) : output_(std::move(onInput)) {}

DmxInterface::~DmxInterface()
{
    // The output thread may still run, as output_ ends it only after this body. Closed, unlike
    // Error, is no state from which it opens a device again.
    for (VAK_Device* device : devices_)
        device->close(VAK_Device::Closed);
}

bool DmxInterface::init(VAK_SoftwareCode softwareCode)
{
    const QString font = displayFont();
    VAK_Tables::setFontPath(QFile::encodeName(font).toStdString());
    qDebug().noquote() << font;

    VAK_VakLibrary* library = VAK_VakLibrary::instance();
    library->setSoftware(softwareCode, std::make_unique<VAK_StandardSoftwareProfile>());
    // Lives on this stack, so it has to be taken off the library's listeners before the function
    // returns.
    RefusedUsbDevices refused;
    library->addEnumerateListener(&refused);
    const bool succeeded = library->enumerate(VAK_KeptFirmware::all());
    library->removeEnumerateListener(&refused);
    refusedUsbDevices_ = refused.names;
    return succeeded;
}

// Leaves the list alone, since the output thread uses this as well, to open a failed interface
// again. A device without DMX lines counts as opened, too.
bool DmxInterface::openForOutput(VAK_Device& device, bool full)
{
    if (!device.open(full)) return false;
    if (auto* dmx = device.findInterface<VAK_DmxIoInterface>())
        for (unsigned i = 0; i < dmx->getUniverseCount(); ++i)
            if (VAK_DmxUniverse* universe = dmx->getUniverse(i)) universe->setMode(VAK_DmxUniverse::Output);
    return true;
}

bool DmxInterface::openDevice(VAK_Device* device, bool full)
{
    if (!openForOutput(*device, full)) {
        // A device whose firmware doesn't fit can be updated, so it is worth listing.
        const int error = VAK_Object::getLastError();
        if (error != VAK_FirmwareTooOld && error != VAK_FirmwareTooRecent) return false;
    }
    // One on the network is opened twice: partly for the choice, fully when it is chosen.
    if (std::find(devices_.begin(), devices_.end(), device) == devices_.end()) devices_.push_back(device);
    return true;
}

bool DmxInterface::closeDevice(VAK_Device* device)
{
    // The wait comes after closing: a frame that is still waiting then finds the device shut and
    // isn't sent, and once the wait is over the output thread has let go of the device.
    device->close(VAK_Device::Closed);
    output_.waitUntilIdle();
    // Entries behind it move up: with A and B listed, closing A makes B entry 0, which gets the
    // light from then on. A device that isn't listed is closed all the same, and the result is
    // false.
    const auto rest = std::remove(devices_.begin(), devices_.end(), device);
    const bool listed = rest != devices_.end();
    devices_.erase(rest, devices_.end());
    return listed;
}

void DmxInterface::send(const CORVShow& show)
{
    // With nothing opened the frame is dropped. Further entries get no light.
    if (!devices_.empty()) output_.send(*devices_.front(), show);
}

int DmxInterface::getLibraryDeviceCount() const
{
    return static_cast<int>(VAK_VakLibrary::instance()->getDeviceCount());
}

VAK_Device* DmxInterface::getLibraryDevice(int index) const
{
    // Tested before the cast, which would turn -1 into 4294967295.
    return index < 0 ? nullptr : VAK_VakLibrary::instance()->getDevice(static_cast<unsigned>(index));
}

QString DmxInterface::productName(VAK_Device& device)
{
    const VAK_WString name = device.getDeviceName();
    return name.empty() ? QString::fromStdString(device.getProductTypeName()) : QString::fromStdWString(name);
}

unsigned DmxInterface::serialNumber(const VAK_Device& device)
{
    // The cast gives null for a device of another kind, hence the 0.
    const auto* own = dynamic_cast<const VAK_KorDevice*>(&device);
    return own ? own->getSerialNumber() : 0;
}

VAK_Device* DmxInterface::getDevice(int index) const
{
    return index >= 0 && index < getDeviceCount() ? devices_[static_cast<size_t>(index)] : nullptr;
}

VAK_IoPortInterface* DmxInterface::getIoPortInterface(int index) const
{
    return interfaceOf<VAK_IoPortInterface>(getDevice(index));
}

VAK_DmxComputedStandAloneInterface* DmxInterface::getStandAloneInterface(int index) const
{
    return interfaceOf<VAK_DmxComputedStandAloneInterface>(getDevice(index));
}

VAK_FileManagerInterface* DmxInterface::getFileManagerInterface(int index) const
{
    return interfaceOf<VAK_FileManagerInterface>(getDevice(index));
}

VAK_DmxIoInterface* DmxInterface::getDmxIoInterface(int index) const
{
    return interfaceOf<VAK_DmxIoInterface>(getDevice(index));
}

int DmxInterface::getUniverseCount(int index) const
{
    VAK_DmxIoInterface* dmx = getDmxIoInterface(index);
    return dmx ? static_cast<int>(dmx->getUniverseCount()) : 0;
}

VAK_DmxUniverse* DmxInterface::getUniverse(int index, int universe) const
{
    VAK_DmxIoInterface* dmx = getDmxIoInterface(index);
    // Valid numbers run from 0 to one below the count: of two lines, 2 gives null. Even a number
    // in range can give null, as openForOutput() allows for.
    if (!dmx || universe < 0 || universe >= static_cast<int>(dmx->getUniverseCount())) return nullptr;
    return dmx->getUniverse(static_cast<unsigned>(universe));
}
