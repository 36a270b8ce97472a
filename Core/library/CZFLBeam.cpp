/*
 * Sorts a beam's channels into roles: movement, dimmer, mixing colours, emitters and wheels.
 * Build() goes through channels_ once and fills the other members from it, and MixesColor() relies
 * on that result.
 */
#include "Core/library/CZFLBeam.h"

#include "Core/library/CZFLChannel.h"

#include <algorithm>

void CZFLBeam::Build()
{
    // All roles are emptied first, as a new mode may lack one that the last mode had.
    colors_ = {};
    emitters_.clear();
    wheels_.clear();
    panTilt_ = {};
    dimmer_ = nullptr;
    for (CZFLChannel* channel : channels_) {
        // A fine byte of the same type, coming later, would otherwise take the role from its
        // coarse channel.
        if (channel->IsFine()) continue;
        switch (channel->GetType()) {
        case CZFLChannel::Pan:
            panTilt_.pan = channel;
            break;
        case CZFLChannel::Tilt:
            panTilt_.tilt = channel;
            break;
        case CZFLChannel::Dimmer:
            dimmer_ = channel;
            break;
        case CZFLChannel::Red:
        case CZFLChannel::Cyan:
            colors_[0] = channel;
            break;
        case CZFLChannel::Green:
        case CZFLChannel::Magenta:
            colors_[1] = channel;
            break;
        case CZFLChannel::Blue:
        case CZFLChannel::Yellow:
            colors_[2] = channel;
            break;
        case CZFLChannel::MixColor:
            if (!channel->IsFilter()) emitters_.append(channel);
            break;
        default:
            if (channel->IsColorWheel()) wheels_.append(channel);
            break;
        }
    }
}

bool CZFLBeam::MixesColor() const
{
    return std::any_of(colors_.begin(), colors_.end(), [](const CZFLChannel* channel) { return channel != nullptr; });
}
