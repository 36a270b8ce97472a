#pragma once

#include "StandAlone/computed/VAK_CsaScene.h"
#include "StandAlone/sampled/VAK_AbstractSsaScene.h"

// A sampled scene that takes everything from a computed one, which must outlive it and stay as it is while it is
// exported. The loops are sampled too, so the interface plays the file once or for ever.
class VAK_SsaSceneCsaSceneBind : public VAK_AbstractSsaScene
{
public:
    VAK_SsaSceneCsaSceneBind(const VAK_SsaShow& show, VAK_CsaScene& computed);

    bool flag2() const { return computed.flag2(); }
    // Resizes the steps of the computed scene.
    void setChannelCount(unsigned count) { computed.setChannelCount(count); }

    // VAK_AbstractSsaScene
    std::uint32_t entryFadeTime() const override;

    // VAK_Scene
    std::uint8_t loopCount() const override { return computed.loopCount() != 0; }
    std::uint16_t nextScene() const override { return computed.nextScene(); }
    bool flag0() const override { return computed.flag0(); }
    bool flag1() const override { return computed.flag1(); }
    std::uint8_t port() const override { return computed.port(); }
    VAK_WString name() const override { return computed.name(); }
    std::istream* userData() const override { return computed.userData(); }
    std::size_t timeTriggerCount() const override { return computed.timeTriggerCount(); }
    VAK_TimeTrigger* timeTrigger(std::size_t index) const override { return computed.timeTrigger(index); }
    bool hasSteps() const override { return computed.hasSteps(); }
    std::size_t byteSize() const override;
    std::uint64_t duration() const override { return computed.playLength() * VAK_CsaStep::kTickMilliseconds; }
    std::uint8_t getValueAt(unsigned channel, std::uint64_t milliseconds) const override;
    unsigned getValuesAt(std::uint8_t* levels, std::uint64_t milliseconds) const override;

private:
    VAK_CsaScene& computed;
};
