#pragma once

#include "KorDevices/firmware/VAK_FirmwareSet.h"
#include "KorDevices/settings/ListField.h"
#include "KorDevices/settings/SettingTable.h"
#include "StandAlone/StandAloneLimits.h"
#include "devices/dmx/VAK_DmxUniverse.h"

#include <array>
#include <cstddef>
#include <cstdint>

// Everything about one model of the maker's interfaces that is a constant. The rows stand with their family, in
// models/<family>/; DescribedDevice, KorModel, the transports and the boot loader read them. A row sets only what
// differs from the defaults here.
struct ModelDescription
{
    struct SerialNumbers
    {
        std::uint32_t first = 0;
        std::uint32_t last = UINT32_MAX;
    };

    struct Universes
    {
        unsigned count = 0;
        std::array<VAK_DmxCapabilities, 3> capabilities{};
        bool startAsOutputs = false; // after power-up, without being told

        static constexpr Universes alike(unsigned count, VAK_DmxCapabilities each)
        {
            return {count, {each, each, each}};
        }
    };
    static constexpr VAK_DmxCapabilities kOutputOnly{512, false, true};
    static constexpr VAK_DmxCapabilities kInputAndOutput{512, true, true};

    // The block that begins with the device's identity, name and password. An offset of 0 means "no such field".
    struct ParameterBlock
    {
        std::size_t size = 0;
        SettingTable settings;             // the items that lie in the block
        ListField startingScene;           // the scene of its own show that the device plays after power-up
        std::size_t dmxTimingOffset = 0;   // a VAK_DmxTimingRecord for each universe
        bool storesFrameSpacing = true;    // false: the records lack their first value
        std::size_t storageSizeOffset = 0; // 32 bits
        std::uint32_t storageSizeUnit = 1; // bytes
        bool mayBeErased = false;          // fields that were never written read 0xFF
    };

    // When a commit writes the parameter block.
    enum class BlockWrite {
        Unsupported, // the commit fails with VAK_NotSupported
        WhenChanged,
        AfterAnyItem, // also when the changed item lies in a file
        Always
    };
    // When a commit restarts the device, which takes up its settings at its start.
    enum class Restart { Never, AfterWriting, Always };
    struct Commit
    {
        BlockWrite write = BlockWrite::WhenChanged;
        Restart restart = Restart::AfterWriting;
    };

    // How universes write a frame over USB.
    enum class DmxWriteMode {
        Synchronous,
        AfterPrevious, // waits for the end of the previous frame
        DropWhileBusy  // drops the frame while the previous one is on its way
    };
    struct Usb
    {
        std::int32_t productId = 0;
        DmxWriteMode dmxWriteMode = DmxWriteMode::Synchronous;
        int restartDelay = 200; // milliseconds that the hardware takes to leave the bus after a restart request
    };

    enum class FlashProtocol {
        None, // the library doesn't update the model
        Plain,
        Cipher,       // a header goes before the image
        PolledCipher, // and the boot loader is busy after it, until its status is 1
        PolledCipher1 // the second cipher algorithm: until its status is 0
    };
    struct Bootloader
    {
        const char* className = "";
        int productType = VAK_Tables::Unknown;
        std::int32_t productId = 0;
        FlashProtocol protocol = FlashProtocol::None;
        std::int32_t cipherIndex = -1;
        VAK_FirmwareSet::ChannelNames channelNames = VAK_Tables::firmwareTypeName;
    };

    int productType = VAK_Tables::Unknown;
    SerialNumbers serialNumbers;
    const char* picture = nullptr; // one of DevicePictures
    VAK_FirmwareSet firmware;
    Universes universes;
    std::array<const char*, 10> buttons{}; // their names; the rest is null
    int inputPortMask = 0xFF;
    ParameterBlock parameters;
    Commit commit;
    std::uint16_t settingsFirmwareVersion = 0; // older firmware has no settings interface
    StandAloneLimits standAlone;
    Usb usb;
    Bootloader bootloader;
};
