/*
 * Plays a looping list of steps and converts it to and from a binary record. For levels, a time in
 * milliseconds becomes a tick, locateStep() finds the step and the offset into it, and the step
 * computes its fade from the levels of the step before. A record is a six-byte head followed by
 * the steps in playing order. Channel counts are passed on to the steps, which hold the levels.
 */
#include "StandAlone/computed/VAK_CsaScene.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"

#include <algorithm>

void VAK_CsaScene::checkStep(const VAK_CsaStep& step) const
{
    // A foreign owner is only logged; the step is taken all the same.
    if (&step.show() != &show()) logError("[VAK_CsaScene::checkStep]Step should have the same show owner as scene");
}

void VAK_CsaScene::addStep(std::unique_ptr<VAK_CsaStep> step)
{
    // Aims at the place just past the last step, so the null and owner checks of setStep() apply
    // here as well.
    setStep(steps.size(), std::move(step));
}

std::unique_ptr<VAK_CsaStep> VAK_CsaScene::setStep(std::size_t index, std::unique_ptr<VAK_CsaStep> step)
{
    if (!step) return nullptr;
    checkStep(*step);
    return replaceSlot(steps, index, std::move(step));
}

void VAK_CsaScene::setChannelCount(unsigned count)
{
    for (const auto& step : steps)
        step->setChannelCount(count);
}

void VAK_CsaScene::clear()
{
    steps.clear();
    VAK_Scene::clear();
}

std::size_t VAK_CsaScene::byteSize() const
{
    std::size_t size = kHeadSize;
    for (const auto& step : steps)
        size += step->byteSize();
    return size;
}

std::uint64_t VAK_CsaScene::passTicks() const
{
    std::uint64_t ticks = 0;
    for (const auto& step : steps)
        ticks += step->durationTicks();
    return ticks;
}

std::uint64_t VAK_CsaScene::playLength() const
{
    // Playing starts with the first step's arrival already done, so that part is missing once: two
    // steps of 100 ticks, an arrival at 20 and 3 loops give 600 - 20 = 580. A loop count of 0
    // means for ever.
    return loopCount() == 0 || steps.empty() ? passTicks() : passTicks() * loopCount() - steps.front()->arrivalTick();
}

std::size_t VAK_CsaScene::locateStep(std::uint64_t tick, unsigned& offset) const
{
    if (steps.empty()) return 0;
    // Shifts time so that tick 0 falls on the first step's arrival. With two steps of 100 ticks
    // and an arrival at 20, tick 85 gives 105: step 1, offset 5. The pass must last at least one
    // tick, as it is the divisor. For an empty scene `offset` stays untouched.
    std::uint64_t rest = (tick + steps.front()->arrivalTick()) % passTicks();
    std::size_t index = 0;
    while (rest >= steps[index]->durationTicks())
        rest -= steps[index++]->durationTicks();
    offset = unsigned(rest);
    return index;
}

const VAK_ByteArray& VAK_CsaScene::levelsBefore(std::size_t index) const
{
    // The first step fades from the last one because the scene loops. Needs at least one step.
    return (index == 0 ? steps.back() : steps[index - 1])->values();
}

std::uint8_t VAK_CsaScene::getValueAtTick(unsigned channel, std::uint64_t tick) const
{
    if (steps.empty()) return 0;
    unsigned offset = 0;
    const std::size_t index = locateStep(tick, offset);
    return steps[index]->fadedValueAt(channel, offset, levelsBefore(index));
}

std::uint8_t VAK_CsaScene::getValueAt(unsigned channel, std::uint64_t milliseconds) const
{
    return getValueAtTick(channel, milliseconds / VAK_CsaStep::kTickMilliseconds);
}

void VAK_CsaScene::render(std::uint8_t* frame, unsigned count, std::uint64_t milliseconds) const
{
    if (steps.empty()) {
        std::fill_n(frame, count, 0);
        return;
    }
    unsigned offset = 0;
    const std::size_t index = locateStep(milliseconds / VAK_CsaStep::kTickMilliseconds, offset);
    steps[index]->fadedValuesAt(frame, count, offset, levelsBefore(index));
}

unsigned VAK_CsaScene::getValuesAt(std::uint8_t* levels, std::uint64_t milliseconds) const
{
    // `levels` must have room for channelCount() bytes.
    render(levels, channelCount(), milliseconds);
    return channelCount();
}

bool VAK_CsaScene::exportToByteArray(VAK_ByteArray& image, int byteOrder) const
{
    if (steps.empty()) {
        logError("[VAK_CsaScene::exportToByteArray] Try to Exporting an epmty scene, export nothing");
        return false;
    }
    appendWord(image, steps.size(), byteOrder);
    image.push_back(loopCount());
    // One bit for each flag: the first and the third together give 1 + 4 = 5.
    image.push_back(flag0() | flag1() << 1 | flag2() << 2);
    // Stored one lower than the number in use; loadFromByteArray() adds the 1 again.
    appendWord(image, nextScene() - 1, byteOrder);
    // Stops at the first step that fails, leaving what was appended before it in the image.
    return std::all_of(steps.begin(), steps.end(),
                       [&](const auto& step) { return step->exportToByteArray(image, byteOrder); });
}

bool VAK_CsaScene::loadFromByteArray(const VAK_ByteArray& image, int byteOrder, std::size_t position)
{
    if (!hasBytes(image, position, kHeadSize)) {
        logError(formatString("[VAK_CsaScene::loadFromByteArray] parse error index:%zu ,data.size:%zu", position,
                              image.size()));
        createError(VAK_ShowLoadFailed);
        return false;
    }
    const unsigned count = wordAt(image, position, byteOrder);
    setLoopCount(image[position + 2]);
    const std::uint8_t parameters = image[position + 3];
    setFlag0(parameters & 1);
    setFlag1(parameters & 2);
    setFlag2(parameters & 4);
    setNextScene(wordAt(image, position + 4, byteOrder) + 1);
    position += kHeadSize;

    steps.clear();
    while (steps.size() < count) {
        auto step = std::make_unique<VAK_CsaStep>(show());
        // The step has to move `position` on to the next record, since nothing else in this loop
        // does. After a failure the scene keeps the head and the steps read so far.
        if (!step->loadFromByteArray(image, byteOrder, position)) return false;
        steps.push_back(std::move(step));
    }
    return true;
}
