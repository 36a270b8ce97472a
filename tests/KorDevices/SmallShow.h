#pragma once

#include "StandAlone/computed/VAK_CsaShow.h"

#include <memory>
#include <string>

// A show that every model's memory takes: four channels, and scenes of one step that sets channel 1 to their number.
inline std::unique_ptr<VAK_CsaShow> makeSmallShow(unsigned sceneCount)
{
    auto show = std::make_unique<VAK_CsaShow>(4, 1);
    for (unsigned number = 1; number <= sceneCount; ++number) {
        auto step = std::make_unique<VAK_CsaStep>(*show);
        step->setValue(0, static_cast<std::uint8_t>(number));
        step->setWaitTime(400);
        auto scene = std::make_unique<VAK_CsaScene>(*show);
        scene->setName("Scene " + std::to_string(number));
        scene->addStep(std::move(step));
        show->setScene(number, std::move(scene));
    }
    return show;
}
