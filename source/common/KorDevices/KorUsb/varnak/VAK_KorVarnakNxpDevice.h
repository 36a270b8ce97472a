#pragma once

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"

#include <optional>
#include <vector>

class VAK_KorCryptography;

// Base of the second family of the maker's USB interfaces with an NXP controller. Their frames are the bare levels,
// enciphered with a key that is agreed at every full opening. All lines of a device draw on one key stream, so every
// enciphered frame must reach the device, in order; when one is lost the device fails and is opened anew.
class VAK_KorVarnakNxpDevice : public VAK_KorUsbDevice
{
public:
    class VAK_KorVarnakNxpDmxUniverse;

    enum : int { StartingSceneItem = 13 };

    bool hasFirmwareFeature() override { return isCommunicationOpen() && hasRecentBuild(); }
    bool canQueryProtocolSupport() override { return hasRecentBuild(); }
    bool readParameterBlock(void* buffer, std::size_t length) override;

    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

protected:
    // When, in a full opening, a model's firmware expects the key agreement.
    enum class KeyAgreement { Never, BeforeChecks, BeforeLiveDmx, AfterLiveDmx };

    VAK_KorVarnakNxpDevice(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus, KeyAgreement keyAgreement);

    // The model's session cipher, which is one of its bases.
    virtual VAK_KorCryptography& getCipher() = 0;
    // Whether the firmware has the request that sets any universe mode, or only the one for a direction.
    virtual bool supportsUniverseModeRequest();

    // Fails with VAK_MakerDataMissing while the keys are stand-ins.
    bool initialize(bool full) override;
    bool startOutput() override;
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;
    bool onAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count) override;

    // For buildSettings: adds the item where the description has a starting scene.
    void addStartingSceneSettings();

private:
    // Asks the hardware when its firmware was built.
    bool hasRecentBuild();
    bool agreeSessionKey(KeyAgreement moment);
    // Empty while the device is not open.
    std::vector<VAK_Variant> getStartingSceneChoices();

    const KeyAgreement keyAgreement;
    std::optional<bool> hasUniverseModeRequest;
    bool frameLost = false; // a frame that never got on its way, since the key was agreed
};
