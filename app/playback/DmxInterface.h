// The interfaces that the program has opened. Entry 0 is the one it works with: it gets the light, its ports are read
// and its memory is written. Owned by the application object; the devices belong to the hardware library. The list
// changes only while no playback runs.
#pragma once

#include "app/playback/OutputThread.h"
#include "devices/VAK_VakLibrary.h"

#include <QStringList>

#include <vector>

class VAK_DmxComputedStandAloneInterface;
class VAK_DmxIoInterface;
class VAK_DmxUniverse;
class VAK_FileManagerInterface;
class VAK_IoPortInterface;

class DmxInterface
{
public:
    explicit DmxInterface(OutputThread::InputHandler onInput);
    ~DmxInterface();
    DmxInterface(const DmxInterface&) = delete;
    DmxInterface& operator=(const DmxInterface&) = delete;

    // Starts the hardware library and looks for interfaces on every bus that was registered with it. The
    // search of the network takes seconds.
    bool init(VAK_SoftwareCode softwareCode);
    // The models of those on USB that are connected and could not be opened: another program has them, or the user has
    // no right to them.
    const QStringList& refusedUsbDevices() const { return refusedUsbDevices_; }

    // Opens and lists a device. One whose firmware is too old or too new is listed as well, without output.
    bool openDevice(VAK_Device* device, bool full);
    bool closeDevice(VAK_Device* device);

    // Opens a device and makes its lines outputs.
    static bool openForOutput(VAK_Device& device, bool full);

    // Hands the show's frame to the interface, with the playback mutex held; waits for nothing.
    void send(const CORVShow& show);
    // Whether the interface has done all that it was given.
    bool isIdle() { return output_.isIdle(); }

    // Keeps the interface for somebody else, who transfers a show, say: no frame goes out meanwhile.
    class Reservation
    {
    public:
        explicit Reservation(DmxInterface& interfaces) : output_(interfaces.output_) { output_.setPaused(true); }
        ~Reservation() { output_.setPaused(false); }
        Reservation(const Reservation&) = delete;
        Reservation& operator=(const Reservation&) = delete;

        // Returns when the last frame is out. An interface that hangs takes seconds, so the GUI thread must not wait.
        void waitForInterface() { output_.waitUntilIdle(); }

    private:
        OutputThread& output_;
    };
    // True during a transfer or a test.
    bool isReserved() { return output_.isPaused(); }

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
    VAK_DmxIoInterface* getDmxIoInterface(int index) const;

    QStringList refusedUsbDevices_;
    std::vector<VAK_Device*> devices_;
    OutputThread output_;
};
