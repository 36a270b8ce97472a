// One light output of a library fixture: where it sits on the fixture, and which channels of the current mode steer,
// dim and colour it. Owned by the library fixture, which builds it anew for every mode it takes on.
#pragma once

#include <QPointF>
#include <QVector>

#include <array>

class CZFLChannel;

class CZFLBeam
{
public:
    struct PanTilt
    {
        CZFLChannel* pan = nullptr;
        CZFLChannel* tilt = nullptr;
    };
    // Red or cyan, green or magenta, blue or yellow.
    using ColorChannels = std::array<CZFLChannel*, 3>;

    explicit CZFLBeam(const QPointF& position = {}) : position_(position) {}

    const QPointF& GetPosition() const { return position_; }

    void ClearChannels() { channels_.clear(); }
    void AddChannel(CZFLChannel* channel) { channels_.append(channel); }
    // Finds the channels' roles, once all channels are there. Of two channels for one role the second has it.
    void Build();

    const QVector<CZFLChannel*>& GetChannels() const { return channels_; }
    CZFLChannel* GetDimmerChannel() const { return dimmer_; }
    const PanTilt& GetPanTilt() const { return panTilt_; }
    const ColorChannels& GetColorChannels() const { return colors_; }
    // White, amber, UV and whatever else shines in a colour of its own.
    const QVector<CZFLChannel*>& GetEmitters() const { return emitters_; }
    const QVector<CZFLChannel*>& GetColorWheels() const { return wheels_; }

    bool HasDimmer() const { return dimmer_ != nullptr; }
    bool HasPanTilt() const { return panTilt_.pan || panTilt_.tilt; }
    // Whether it can be given a colour without a wheel, and whether it mixes that of red, green and blue.
    bool HasColor() const { return MixesColor() || !emitters_.isEmpty(); }
    bool MixesColor() const;
    bool HasColorOrWheel() const { return HasColor() || !wheels_.isEmpty(); }

private:
    QPointF position_;
    QVector<CZFLChannel*> channels_;
    ColorChannels colors_{};
    QVector<CZFLChannel*> emitters_;
    QVector<CZFLChannel*> wheels_;
    PanTilt panTilt_;
    CZFLChannel* dimmer_ = nullptr;
};
