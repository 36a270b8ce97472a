// Stand-alone shows for tests and benchmarks.
#pragma once

#include "StandAlone/computed/VAK_CsaShow.h"

#include <sstream>

namespace SampleShows {

// "02 05 FF"
inline VAK_ByteArray bytes(const std::string& text)
{
    // Reading stops without an error at the first word that isn't hexadecimal, so a typing mistake
    // shortens the result.
    VAK_ByteArray result;
    std::istringstream in(text);
    for (unsigned byte; in >> std::hex >> byte;)
        result.push_back(byte);
    return result;
}

// A range that doesn't fit gives an empty array, so a comparison with expected bytes fails instead
// of reading past the end.
inline VAK_ByteArray slice(const VAK_ByteArray& all, std::size_t from, std::size_t count)
{
    return hasBytes(all, from, count) ? VAK_ByteArray(all.begin() + from, all.begin() + from + count) : VAK_ByteArray();
}

inline VAK_CsaScene& addScene(VAK_CsaShow& show, unsigned number, const char* name = "")
{
    show.setScene(number, std::make_unique<VAK_CsaScene>(show));
    show.scene(number)->setName(name);
    return *show.scene(number);
}

// The times are in ticks. A tick is 40 ms, so 10 ticks become 400. Channels without an entry in
// `levels` stay dark.
inline void addStep(VAK_CsaScene& scene, unsigned fadeTicks, unsigned waitTicks, const VAK_ByteArray& levels = {})
{
    auto step = std::make_unique<VAK_CsaStep>(scene.show());
    step->setFadeTime(fadeTicks * VAK_CsaStep::kTickMilliseconds);
    step->setWaitTime(waitTicks * VAK_CsaStep::kTickMilliseconds);
    for (unsigned channel = 0; channel < levels.size(); ++channel)
        step->setValue(channel, levels[channel]);
    scene.addStep(std::move(step));
}

// The record is the trigger alone, such as "42 04 56". The number of its scene isn't part of it
// and is added at export: "42 04 56 01" in the image of scene 1.
inline void addTrigger(VAK_Scene& scene, const std::string& record)
{
    std::size_t position = 0;
    scene.addTimeTrigger(VAK_TimeTrigger::createFromByteArray(bytes(record), position, VAK_TimeTrigger::NoSceneNumber));
}

// The scenes 1 to `scenes`, each of dark steps.
inline std::unique_ptr<VAK_CsaShow> plain(unsigned channels, unsigned scenes, unsigned steps = 1)
{
    auto show = std::make_unique<VAK_CsaShow>(channels, 1);
    for (unsigned number = 1; number <= scenes; ++number) {
        VAK_CsaScene& scene = addScene(*show, number);
        for (unsigned step = 0; step < steps; ++step)
            addStep(scene, 0, 1);
    }
    return show;
}

// Four channels and two scenes, with a little of everything.
inline std::unique_ptr<VAK_CsaShow> introAndHold()
{
    // Tests compare sizes, bytes and checksums of this show, so a change here changes their
    // expected values too.
    auto show = std::make_unique<VAK_CsaShow>(4, 1);
    // Channel 2 is left out on purpose: without the flag it jumps to its new level at the
    // beginning of a fade, where the others move gradually.
    for (const unsigned channel : {0, 1, 3})
        show->channelSetting(channel).setFlag7(true);
    show->channelSetting(0).setFlag6(true);
    show->channelSetting(1).setChannelType(VAK_ChannelSetting::Red);

    VAK_CsaScene& intro = addScene(*show, 1, "Intro");
    intro.setLoopCount(2);
    intro.setFlag0(true);
    intro.setNextScene(2);
    intro.setPort(5);
    addTrigger(intro, "42 04 56");
    addStep(intro, 10, 10, bytes("FF 00 80 0A"));
    addStep(intro, 0, 5, bytes("00 FF 40 14"));

    VAK_CsaScene& hold = addScene(*show, 2, "Hold");
    addTrigger(hold, "44 12 B2");
    addStep(hold, 0, 25, bytes("10 20 30 40"));
    return show;
}

} // namespace SampleShows
