#pragma once

#include "KorDevices/models/KorModel.h"
#include "devices/kor/VAK_KorRtc.h"

#include <map>
#include <string>

// The Kavel7C, however it is reached: all its settings are those of its clock and its Ethernet port.
class VAK_Kavel7C : public virtual KorModel, public virtual VAK_KorRtc
{
public:
    // The numbers of the keys of the remote control, by name.
    static const std::map<std::string, int>& remoteEventIndexMap();

protected:
    VAK_Kavel7C();

    void buildSettings() override;
};
