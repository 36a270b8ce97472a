#pragma once

#include "runtime/values/VAK_Variant.h"

#include <vector>

class VAK_KorDevice;
class VAK_FileManagerInterface;

// What the Bront1 and Kavel7 models have in common in their settings: the choices of two items, and the file with the
// codes of the maker's infrared remote, which is installed in the device's storage when the user asks for it.
// A part of the model; used with the device lock held.
class VAK_TobrinSettings
{
public:
    enum IrMode : int { IrDisabled = 0, IrDefault = 1, IrCustom = 2 };

    explicit VAK_TobrinSettings(VAK_KorDevice* device);
    virtual ~VAK_TobrinSettings() = default;

    // Named values; the value is the place in the list. A choice that doesn't exist has no name and no value.
    static std::vector<VAK_Variant> getIrModeChoices();
    static VAK_Variant getIrModeChoice(int index);
    static std::vector<VAK_Variant> getPagesPriorityChoices();
    static VAK_Variant getPagesPriorityChoice(int index);

    // What the user chose and hasn't committed, else what the device holds.
    bool isDefaultIrFileInstalled();
    // Whether the next commit installs the maker's file; otherwise the one on the device stays as it is.
    void setDefaultIrFile(bool install);
    // Sets `changed` when it wrote to the device. A change that could not be written waits for the next commit; one
    // that this program can't make is given up.
    bool commitIrFile(bool& changed);
    // Drops a choice that isn't committed.
    void forgetIrFile();

private:
    VAK_FileManagerInterface* fileStore();

    VAK_KorDevice* const device;
};
