#pragma once

#include "KorDevices/models/TobrinModel.h"

// The settings of the Kavel7A and the Kavel7B, however they are reached.
class VAK_Kavel7Model : public TobrinModel
{
protected:
    VAK_Kavel7Model();

    void buildSettings() override;
};

// The Kavel7B differs only in its description.
using VAK_Kavel7B = VAK_Kavel7Model;
