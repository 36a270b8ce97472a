#pragma once

#include "StandAlone/computed/VAK_CsaStep.h"
#include "StandAlone/show/Slots.h"
#include "StandAlone/show/VAK_Scene.h"

// A scene of steps whose fades the interface computes while it plays. At time 0 the first step has
// reached its levels; after the last step the scene begins again.
class VAK_CsaScene : public VAK_Scene
{
public:
    // In a record: step count, loop count, parameter byte and next scene, before the steps.
    static constexpr std::size_t kHeadSize = 6;

    explicit VAK_CsaScene(const VAK_Show& show) : VAK_Scene("VAK_CsaScene", show) {}

    // Bit 2 of the parameter byte: the scene fades in from what was playing.
    bool flag2() const { return option2; }
    void setFlag2(bool value) { option2 = value; }

    // Null steps are ignored; a step that leaves the list goes back to the caller.
    std::size_t stepCount() const { return steps.size(); }
    VAK_CsaStep* step(std::size_t index) const { return steps[index].get(); }
    void addStep(std::unique_ptr<VAK_CsaStep> step);
    std::unique_ptr<VAK_CsaStep> setStep(std::size_t index, std::unique_ptr<VAK_CsaStep> step);
    std::unique_ptr<VAK_CsaStep> removeStep(std::size_t index) { return removeSlot(steps, index); }
    void setChannelCount(unsigned count);

    // Ticks of all loops together; of one pass when the scene loops for ever.
    std::uint64_t playLength() const;
    // The step that plays at a tick, and how far into it the tick lies.
    std::size_t locateStep(std::uint64_t tick, unsigned& offset) const;
    std::uint8_t getValueAtTick(unsigned channel, std::uint64_t tick) const;
    // As getValuesAt for a frame of any size; channels that the show lacks are 0.
    void render(std::uint8_t* frame, unsigned count, std::uint64_t milliseconds) const;

    // False for a scene without steps.
    bool exportToByteArray(VAK_ByteArray& image, int byteOrder) const;
    bool loadFromByteArray(const VAK_ByteArray& image, int byteOrder, std::size_t position);

    // VAK_Scene
    void clear() override;
    bool hasSteps() const override { return !steps.empty(); }
    std::size_t byteSize() const override;
    std::uint64_t duration() const override { return passTicks() * VAK_CsaStep::kTickMilliseconds; }
    std::uint8_t getValueAt(unsigned channel, std::uint64_t milliseconds) const override;
    unsigned getValuesAt(std::uint8_t* levels, std::uint64_t milliseconds) const override;

private:
    void checkStep(const VAK_CsaStep& step) const;
    std::uint64_t passTicks() const;
    const VAK_ByteArray& levelsBefore(std::size_t index) const;

    bool option2 = false;
    Slots<VAK_CsaStep> steps;
};
