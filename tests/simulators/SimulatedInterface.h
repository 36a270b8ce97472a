#pragma once

#include "simulators/SimulatedModels.h"
#include "simulators/SimulatedUsbDevice.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// One of the maker's USB interfaces as its firmware and its boot loader behave on the wire. Fields are the hardware's
// state; see SimulatedUsbDevice for its lock, the log of transfers and the faults that can be switched on.
class SimulatedInterface : public SimulatedUsbDevice
{
public:
    static constexpr std::uint16_t kVendorId = 0x6244;
    static constexpr std::size_t kNameOffset = 12; // of ten bytes in the parameters

    // The vendor requests of the firmware.
    enum Request : std::uint8_t {
        EnterBootloader = 1,
        ParameterBlock = 2,
        FileToWrite = 3,
        FileToRead = 4,
        EraseFiles = 5,
        WorkingMode = 6,
        Clock = 7,
        Ports = 8,
        LineDirection = 17,
        DmxInput = 18,
        ShowMemory = 21,
        CommandOfNoEffect = 23,
        Timing = 32,
        BuildTime = 37,
        BusyStatus = 38,
        MacAddress = 41,
        LineMode = 48,
        ProtocolVersion = 49,
        RestartHardware = 50
    };

    // The vendor requests of the boot loader.
    enum BootloaderRequest : std::uint8_t {
        StartFirmware = 1,
        FlashPage = 16,
        ProductionPage = 22,
        CipherHeader = 34,
        ChipId = 35,
        SerialNumber = 36,
        ImageStatus = 38
    };

    explicit SimulatedInterface(const SimulatedModel& model);
    // Hardware with other ids and no name.
    explicit SimulatedInterface(std::uint16_t productId = 0x0411, std::uint32_t serialNumber = 100123,
                                std::uint16_t firmwareVersion = 0x0120);

    const SimulatedModel model;

    // Memory
    std::vector<std::uint8_t> parameters = std::vector<std::uint8_t>(256); // begins with the serial number
    std::map<std::string, std::vector<std::uint8_t>> files;                // "Show1\conf.ini"
    std::vector<std::uint8_t> showImage;                                   // stand-alone memory without files
    std::uint32_t memorySize = 0x40000;

    // What the firmware tells
    std::int64_t buildTime = 1390898263;
    bool acceptsProtocol = true;
    std::array<std::uint8_t, 6> macAddress{0x00, 0x1B, 0x2C, 0x10, 0x20, 0x30};
    std::array<std::uint8_t, 8> clock{};
    std::array<std::uint8_t, 4> ports{0xFF, 0xFF, 0xFF, 0xFF}; // active low: inputs, then buttons
    std::map<std::uint16_t, std::uint16_t> timings;            // by universe * 256 + code

    // What the program set
    int mode = 0; // 2 live, 3 stand-alone
    std::map<int, int> universeModes;
    int restarts = 0;
    int restartTime = 300;      // milliseconds away from the bus
    bool answersRestart = true; // false: leaves before it has answered the request, as old firmware does

    // DMX at the sockets: what was sent last, and what the interface receives.
    std::vector<std::uint8_t> lastFrame(int universe) const;
    unsigned frameCount(int universe) const;
    // The levels in the last frame; here in the packets of the first NXP family.
    virtual std::vector<std::uint8_t> levels(int universe) const;
    void receiveDmx(int universe, const std::vector<std::uint8_t>& levels);

    // The boot loader
    bool isBootloader() const;
    // What the hardware does when its power comes back: it forgets what it was told, and starts its firmware.
    virtual void startAnew();
    std::map<std::uint32_t, std::vector<std::uint8_t>> flash; // pages by address
    std::vector<std::uint8_t> cipherHeader;
    std::array<std::uint8_t, 16> chipId{};
    int busyAnswers = 2;             // how often the status tells "busy" after a header; no page is taken meanwhile
    int stalledPages = 0;            // the next so many are refused
    int pagesUntilPlugIsPulled = -1; // never
    // The pages in the order of their addresses.
    std::vector<std::uint8_t> flashContent() const;

protected:
    std::int32_t onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data) override;
    std::int32_t onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data) override;
    std::int32_t onRead(std::uint8_t endpoint, std::vector<std::uint8_t>& data) override;

private:
    std::int32_t answerApplication(const UsbConnection::Request& request, std::vector<std::uint8_t>& data);
    std::int32_t answerBootloader(const UsbConnection::Request& request, std::vector<std::uint8_t>& data);
    std::int32_t takePage(const UsbConnection::Request& request, const std::vector<std::uint8_t>& data);
    std::int32_t answerFileRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data);

    struct Universe
    {
        std::vector<std::uint8_t> sent;
        unsigned sentCount = 0;
        std::vector<std::uint8_t> received;
        bool hasInput = false;
    };
    std::array<Universe, 3> universes;

    int busyLeft = 0;

    std::string openFile;
    std::vector<std::uint8_t> fileData;
    std::size_t filePosition = 0;
};
