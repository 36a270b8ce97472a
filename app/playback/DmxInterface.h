// The interfaces that the program has opened. Entry 0 is the one it works with: it gets the light, its ports are read
// and its memory is written. Owned by the application object; the devices belong to the hardware library. The list
// changes only while no playback runs.
#pragma once

#include "devices/VAK_VakLibrary.h"

#include <QString>

#include <memory>
#include <vector>

class VAK_DmxComputedStandAloneInterface;
class QThread;
class VAK_DmxIoInterface;
class VAK_DmxUniverse;
class VAK_FileManagerInterface;
class VAK_IoPortInterface;

class DmxInterface
{
public:
    DmxInterface();
    ~DmxInterface();
    DmxInterface(const DmxInterface&) = delete;
    DmxInterface& operator=(const DmxInterface&) = delete;

    // Starts the hardware library and looks for interfaces on every bus that was registered with it. The
    // search of the network takes seconds.
    bool init(VAK_SoftwareCode softwareCode);

    // Opens and lists a device. One whose firmware is too old or too new is listed as well, without output.
    bool openDevice(VAK_Device* device, bool full);
    bool closeDevice(VAK_Device* device);

    // For the playback thread. Opening a device that doesn't answer takes seconds, so a failed one is opened again on a
    // thread of its own, one attempt at a time.
    static bool canBeReopened(const VAK_Device& device);
    void startReopening(VAK_Device& device);
    bool isReopening() const;

    // What the hardware library has found, opened or not.
    int getLibraryDeviceCount() const;
    VAK_Device* getLibraryDevice(int index) const;

    // What people call a device: the name that they gave it, else its model. The number is 0 for one that has none.
    static QString productName(VAK_Device& device);
    static unsigned serialNumber(const VAK_Device& device);

    // The opened ones. Every getter returns null (or 0) for an entry or a function that is not there.
    int getDeviceCount() const { return static_cast<int>(devices_.size()); }
    VAK_Device* getDevice(int index) const;
    VAK_IoPortInterface* getIoPortInterface(int index) const;
    VAK_DmxComputedStandAloneInterface* getStandAloneInterface(int index) const;
    VAK_FileManagerInterface* getFileManagerInterface(int index) const;
    int getUniverseCount(int index) const;
    VAK_DmxUniverse* getUniverse(int index, int universe) const;

private:
    // Opens a device and makes its lines outputs.
    static bool openForOutput(VAK_Device& device, bool full);
    void waitForReopening();
    VAK_DmxIoInterface* getDmxIoInterface(int index) const;

    std::vector<VAK_Device*> devices_;
    std::unique_ptr<QThread> reopening_;
};
