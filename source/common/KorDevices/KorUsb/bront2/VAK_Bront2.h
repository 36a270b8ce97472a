#pragma once

#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/bront2/ModeProgram.h"
#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDevice.h"

// Base of the Bront2 wall panels, which play the scenes of their memory in up to three modes. It has the setting items
// for the modes that all of them share. These work on a decoded copy of the mode program; the program itself is
// rewritten only when the user changes one of them, so a program from another source survives every other change.
class VAK_Bront2 : public VAK_KorVarnakNxpDevice, public VAK_UsbCsaDevice, public VAK_UsbIoPortDevice<2>
{
public:
    // The hardware restarts by itself to take up the block: the device is then in state Restarting.
    bool writeParameterBlock(const void* data, std::size_t length) override;

    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

protected:
    struct Layout
    {
        int firstModeItem; // the id of "Scene Mode"; the other shared items follow it
        std::size_t powerUpSceneOffset;
        std::size_t programOffset;
        int startTime; // milliseconds that the hardware is given after a restart
    };

    VAK_Bront2(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus, KeyAgreement keyAgreement,
               const Layout& layout);

    virtual void decodeProgram(ButtonSettings& decoded) = 0;
    virtual void encodeProgram() = 0;
    // Gives the items the choices and the enabled state that follow from the settings.
    virtual void refreshSettingStates();

    void addModeItems();
    // Takes what the user has made of the settings with this item.
    void changeSettings(ButtonSettings changed, int id);
    const ButtonSettings& getButtonSettings() const { return settings; }
    ModeProgram getProgram() { return ModeProgram(&parameters[layout.programOffset]); }

    // For the firmware that reports when it is done with a command. VAK_TimeOut when it stays busy for seconds.
    bool waitWhileBusy();

    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;
    void onParametersRead() override;
    bool restartAfterCommit() override;

private:
    class VAK_Bront2DmxUniverse;

    enum ModeItem : int { SceneMode, DimmerMode, ColorMode, SwitchOnMode, SwitchOnScene, PowerUpMode, PowerUpScene };

    VAK_SettingItem& modeItem(ModeItem item) { return *getSettingItemById(layout.firstModeItem + item); }
    ListField sceneField(ModeItem item) const;
    std::vector<VAK_Variant> sceneChoices(ModeItem item) const;
    // Tells the listeners of every item whose value changes, but for one that tells them itself. By then the mode
    // program is rewritten, if it shall be.
    void replaceSettings(const ButtonSettings& next, int silentId, bool withProgram);

    const Layout layout;
    ButtonSettings settings;
    bool programDecoded = false;
};
