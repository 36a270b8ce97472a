/*
 * Builds small channels from texts such as "0-127 128-255", lets free functions insert, remove,
 * resize, swap or flag presets, and compares the resulting ranges, defaults and names, again as
 * text. A range and its default belong together: an edit that moves a boundary may also have to
 * replace a default. The tables build a fresh channel for each row, so no row depends on the one
 * before. The last tests turn to the pixel layout of the tiles, the flags in names and the labels
 * of groups.
 */
#include "editor/controls/presets/PresetRanges.h"

#include "editor/controls/presets/PresetEditing.h"
#include "editor/controls/presets/PresetLayout.h"
#include "tests/editor/ChannelTexts.h"

#include <gtest/gtest.h>

#include <functional>

namespace zephora {
namespace {

// From "0-127 128-255"; the presets are called A, B ...
CChannel channelWith(const char* text)
{
    // An empty text gives a channel without presets, because empty parts are skipped. The default
    // is reset after both ends are set, since it depends on them: 0-99 gives 49.
    CChannel channel;
    for (const QString& range : QString(text).split(' ', Qt::SkipEmptyParts)) {
        auto preset = std::make_unique<CPreset>();
        preset->name = QChar('A' + channel.presetCount());
        preset->dmxStart = range.section('-', 0, 0).toInt();
        preset->dmxEnd = range.section('-', 1).toInt();
        preset->resetDefaultValue();
        channel.presets.push_back(std::move(preset));
    }
    return channel;
}

// New presets take values from the preset behind the insertion point, or from the last one at the
// end, which -1 also means. Each preset needs two values: 252-255 can be split once, 253-255
// cannot, and 128 presets just fill the 256 values.
TEST(PresetRanges, NewPresetsShareTheRangeOfTheirNeighbour)
{
    const struct
    {
        const char* before;
        int after;
        int count;
        // Distance from start to end of a new preset, -1 for equal shares. With 10 the new ones
        // get 128-138 and 139-149. With 42 they would take 86 of 128 values and leave fewer to the
        // old preset than to themselves, so equal shares are expected.
        int lastSpan;
        const char* expected; // null without room
    } cases[] = {
        {"", -1, 5, -1, "0-51 52-102 103-153 154-204 205-255"},
        {"", -1, 129, -1, nullptr},
        {"0-127 128-255", 0, 2, -1, "0-127 128-169 170-212 213-255"},
        {"0-127 128-255", 0, 2, 10, "0-127 128-138 139-149 150-255"},
        {"0-127 128-255", 0, 2, 42, "0-127 128-169 170-212 213-255"},
        {"0-127 128-255", 1, 2, 10, "0-127 128-169 170-212 213-255"},
        {"0-251 252-255", -1, 1, -1, "0-251 252-253 254-255"},
        {"0-252 253-255", -1, 1, -1, nullptr},
        {"0-9 200-100", 0, 1, -1, nullptr},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.before);
        CChannel channel = channelWith(c.before);
        channel.lastSpan = c.lastSpan;
        ASSERT_EQ(hasRoomFor(channel, c.after, c.count), c.expected != nullptr);
        if (!c.expected) continue;
        NewPresets presets(c.count);
        std::generate(presets.begin(), presets.end(), std::make_unique<CPreset>);
        insertPresets(channel, c.after, std::move(presets));
        EXPECT_EQ(ranges(channel), c.expected);
    }
    EXPECT_TRUE(hasRoomFor(CChannel(), -1, 128));
}

TEST(PresetRanges, ACopyTakesHalfARange)
{
    const struct
    {
        const char* before;
        int after;
        const char* expected;
    } cases[] = {
        {"", -1, "0-255"},
        {"0-99 100-103 104-255", 0, "0-99 100-101 102-103 104-255"},
        {"0-99 100-102 103-255", 0, "0-99 100-102 103-255"},
        {"0-199 200-255", 1, "0-199 200-227 228-255"},
    };
    for (const auto& c : cases) {
        CChannel channel = channelWith(c.before);
        // A null result must mean that nothing changed, so it is expected just where the ranges
        // stay: 100-102 has too few values for two presets.
        EXPECT_EQ(insertPresetCopy(channel, c.after, CPreset()) != nullptr, std::string(c.before) != c.expected);
        EXPECT_EQ(ranges(channel), c.expected);
    }
}

// The ranges of a colour wheel, as its manual has them.
constexpr char kWheel[] = "0-4 5-14 15-69 70-79 80-199 200-255";

TEST(PresetRanges, WhatIsInsertedAndDeletedAgainLeavesTheRanges)
{
    // For places 0 to 4 the values come from the preset behind the new one, for -1 and 5 from the
    // last one, and removePreset must return them to that same neighbour. Place 0 splits 5-14, and
    // removing index 1 has to restore it.
    for (const bool asCopy : {false, true})
        for (int after = -1; after < 6; ++after) {
            SCOPED_TRACE(after);
            CChannel channel = channelWith(kWheel);
            if (asCopy) {
                ASSERT_TRUE(insertPresetCopy(channel, after, CPreset()));
            } else {
                NewPresets preset(1);
                preset[0] = std::make_unique<CPreset>();
                insertPresets(channel, after, std::move(preset));
            }
            EXPECT_NE(ranges(channel), kWheel);
            removePreset(channel, after < 0 ? 6 : after + 1);
            EXPECT_EQ(ranges(channel), kWheel);
            for (const auto& preset : channel.presets)
                EXPECT_TRUE(preset->dmxDefault >= preset->dmxStart && preset->dmxDefault <= preset->dmxEnd);
        }
}

// The heir keeps its value although its range grows: 123 stays in 100-255, where the midpoint
// would be 177. A dimmer that sends its end is the exception and goes from 199 to 255.
TEST(PresetRanges, WhoInheritsARangeGoesOnSendingTheSame)
{
    const struct
    {
        const char* before;
        int removed;
        int sent; // by the heir
        PresetFunction function;
        const char* ranges;
        const char* defaults;
    } cases[] = {
        {"0-99 100-147 148-255", 2, 123, PresetFunction::Color, "0-99 100-255", "49 123"},
        {"0-99 100-147 148-255", 0, 120, PresetFunction::Color, "0-147 148-255", "120 201"},
        {"0-99 100-147 148-255", 2, 147, PresetFunction::Color, "0-99 100-255", "49 147"},
        {"0-99 100-199 200-255", 2, 199, PresetFunction::Dimmer, "0-99 100-255", "49 255"},
        {"0-99 100-100 101-255", 2, 100, PresetFunction::Color, "0-99 100-255", "49 100"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.ranges);
        CChannel channel = channelWith(c.before);
        channel.preset(1).function = c.function;
        channel.preset(1).dmxDefault = c.sent;
        removePreset(channel, c.removed);
        EXPECT_EQ(ranges(channel), c.ranges);
        EXPECT_EQ(defaults(channel), c.defaults);
    }
    // Nor does a value come back that only the program has chosen.
    CChannel channel = channelWith("0-127 128-255");
    // These midpoints, 63 and 191, do not pass through setTypedDefault. The second preset keeps
    // 191 while it owns 0-255, drops to 63 when the copy takes 128-255, and stays at 63 when it
    // gets everything back.
    for (const auto& preset : channel.presets)
        preset->dmxDefault = (preset->dmxStart + preset->dmxEnd) / 2;
    removePreset(channel, 0);
    insertPresetCopy(channel, 0, CPreset());
    EXPECT_EQ(defaults(channel), "63 191");
    removePreset(channel, 1);
    EXPECT_EQ(defaults(channel), "63");
}

TEST(PresetRanges, ADimmerSendsItsEndHoweverItIsSized)
{
    CChannel channel = channelWith("0-127 128-255");
    channel.preset(0).function = PresetFunction::Dimmer;
    channel.preset(0).resetDefaultValue();
    const auto expectAtEnd = [&](int end) {
        EXPECT_EQ(channel.preset(0).dmxEnd, end);
        EXPECT_EQ(channel.preset(0).dmxDefault, end);
    };
    setTypedEnd(channel, 0, 99);
    expectAtEnd(99);
    // Typing the start of the second preset moves the end of the first to the value before it, so
    // the dimmer has to follow to 200.
    setTypedStart(channel, 1, 201);
    expectAtEnd(200);
    moveBoundary(channel, 0, 150);
    expectAtEnd(150);
    shareRangesEqually(channel);
    expectAtEnd(127);
}

// A value that was set stays with the slot: the 20 in 0-99 goes to the colour that moves there. A
// dimmer that sent its end sends the new end instead, 255, even if the slot held 200. Between two
// presets that are no dimmers the 200 stays in the second slot.
TEST(PresetRanges, PresetsThatTradePlacesSendWhatIsUsualThereOrWhatWasSet)
{
    const struct
    {
        int dimmer; // what the presets send before; -1 for the usual
        int color;
        const char* defaults; // of the colour and then the dimmer
    } cases[] = {{-1, -1, "49 255"}, {20, -1, "20 255"}, {-1, 200, "49 255"}, {20, 200, "20 200"}};
    for (const auto& c : cases) {
        CChannel channel = channelWith("0-99 100-255");
        channel.preset(0).function = PresetFunction::Dimmer;
        channel.preset(0).resetDefaultValue();
        if (c.dimmer >= 0) channel.preset(0).dmxDefault = c.dimmer;
        if (c.color >= 0) channel.preset(1).dmxDefault = c.color;
        swapPresetSlots(channel, 0, 1);
        EXPECT_EQ(names(channel), "B A");
        EXPECT_EQ(defaults(channel), c.defaults);
    }
    CChannel colors = channelWith("0-99 100-255");
    colors.preset(1).dmxDefault = 200;
    swapPresetSlots(colors, 0, 1);
    EXPECT_EQ(defaults(colors), "49 200");
}

// An entry that would leave a preset without values is ignored: start 0 would empty the first,
// start 201 or end 200 the second. The 10 that was set stays in 0-49 and gives way to 3 in 0-5,
// whereas the usual 150 follows its range to 125.
TEST(PresetRanges, TypedBoundariesKeepEveryRangeAndDefaultValid)
{
    const struct
    {
        void (*set)(CChannel&, int, int);
        int index;
        int value;
        const char* ranges;
        const char* defaults;
    } cases[] = {
        {setTypedStart, 1, 50, "0-49 50-200", "10 125"},  {setTypedStart, 1, 6, "0-5 6-200", "3 103"},
        {setTypedStart, 1, 0, "0-99 100-200", "10 150"},  {setTypedStart, 1, 201, "0-99 100-200", "10 150"},
        {setTypedEnd, 0, 199, "0-199 200-200", "10 200"}, {setTypedEnd, 0, 200, "0-99 100-200", "10 150"},
        {setTypedEnd, 0, 300, "0-99 100-200", "10 150"},
    };
    for (const auto& c : cases) {
        CChannel channel = channelWith("0-99 100-200");
        channel.preset(0).dmxDefault = 10;
        c.set(channel, c.index, c.value);
        EXPECT_EQ(ranges(channel), c.ranges) << c.value;
        EXPECT_EQ(defaults(channel), c.defaults) << c.value;
    }
}

// However the boundary gets to another place and back: in one step, or through every place between.
TEST(PresetRanges, TheAuthorsOwnValueComesBackWithItsRange)
{
    const auto drag = [](CChannel& channel, int, int end) {
        const int step = end > channel.preset(0).dmxEnd ? 1 : -1;
        while (channel.preset(0).dmxEnd != end)
            moveBoundary(channel, 0, channel.preset(0).dmxEnd + step);
    };
    const auto typeStart = [](CChannel& channel, int, int end) { setTypedStart(channel, 1, end + 1); };
    // Ignores the place and alternates between inserting and removing. Three rounds leave one
    // insertion over, which the extra call after the loop takes back.
    const auto paste = [](CChannel& channel, int, int) {
        if (channel.presetCount() == 2)
            insertPresetCopy(channel, 0, CPreset());
        else
            removePreset(channel, 1);
    };
    using Move = std::function<void(CChannel&, int, int)>;
    for (const auto function : {PresetFunction::Color, PresetFunction::Dimmer})
        for (const Move& move : {Move(setTypedEnd), Move(drag), Move(typeStart), Move(paste)})
            for (int own = 0; own < 256; ++own) {
                CChannel channel = channelWith("0-130 131-255");
                // Picks the preset whose range holds the value, the second from 131 on. The
                // reference outlives insertions, because the channel holds pointers to its
                // presets.
                CPreset& preset = channel.preset(own > 130);
                preset.function = function;
                preset.resetDefaultValue();
                if (preset.dmxDefault == own) continue;
                setTypedDefault(preset, own);
                // When the boundary is moved, an own value of 100 falls out of 0-13 and one of 200
                // out of 241-255, before 130 restores both ranges.
                for (const int end : {13, 240, 130})
                    move(channel, 0, end);
                if (channel.presetCount() > 2) move(channel, 0, 0);
                ASSERT_EQ(ranges(channel), "0-130 131-255");
                EXPECT_EQ(preset.dmxDefault, own);
            }
}

// A tile is 60 pixels high plus one for each value, and the last one has a pixel more: 128 values
// give 188 and 189. The boundary moves at the same scale, so 10 pixels below 215 turn the end 127
// into 137.
TEST(PresetLayout, ATileIsItsFixedHeightAndOnePixelForEachValue)
{
    CChannel channel = channelWith("0-127 128-255");
    EXPECT_EQ(layoutPresets(channel), (QVector<QRect>{{8, 27, 156, 215 - 27}, {8, 215, 156, 404 - 215}}));
    EXPECT_EQ(boundaryValueAt(channel, 0, 225), 137);
    for (const char* ranges : {"0-0 1-255", "0-127 128-255", "0-254 255-255"}) {
        const CChannel split = channelWith(ranges);
        EXPECT_EQ(boundaryValueAt(split, 0, layoutPresets(split)[1].top()), split.preset(0).dmxEnd);
    }
    // However far the mouse goes, each of the two presets keeps at least one value.
    EXPECT_EQ(boundaryValueAt(channel, 0, -500), 0);
    EXPECT_EQ(boundaryValueAt(channel, 0, 5000), 254);

    channel.preset(0).targetChannel = &channel;
    EXPECT_EQ(layoutPresets(channel)[1].top(), 235);
    // Ranges that overlap, as a file may have them, stay within reach.
    EXPECT_EQ(layoutPresets(channelWith("0-255 0-255"))[1].height(), 60 + 256 + 1);
}

// The flags form a prefix that is replaced, not piled up, and the dash in Gobo-1 belongs to the
// name. Toggling a marked preset here changes both marked ones and clears the marks; {true, true}
// reaches B and C without marks.
TEST(PresetEditing, EffectFlagsShowInTheName)
{
    CChannel channel = channelWith("0-99 100-199 200-255");
    channel.preset(0).name = "Gobo-1";
    toggleRotary(channel, 0, {});
    toggleShake(channel, 0, {});
    EXPECT_EQ(names(channel), "RS-Gobo-1 B C");
    toggleProportional(channel, 0, {});
    toggleIndex(channel, 0, {true, true});
    EXPECT_EQ(names(channel), "I-Gobo-1 I-B I-C");

    channel.preset(1).marked = channel.preset(2).marked = true;
    toggleRotary(channel, 1, {});
    EXPECT_EQ(names(channel), "I-Gobo-1 RI-B RI-C");
    EXPECT_EQ(selectedCount(channel), 0);
}

// The label in id decides who belongs together, so a new group needs one that is free in its
// channel: GRP0 is taken, hence GRP1. In the other channel GRP1 already names a different group,
// and the copy has to lose its label.
TEST(PresetEditing, ANewGroupDoesNotJoinOneThatHasItsLabel)
{
    CChannel channel = channelWith("0-99 100-199 200-255");
    channel.preset(0).id = "GRP0";
    channel.preset(1).marked = channel.preset(2).marked = true;
    setSimilarPresets(channel);
    EXPECT_EQ(channel.preset(2).id, "GRP1");

    insertPresetCopy(channel, 2, channel.preset(1));
    EXPECT_EQ(channel.preset(3).name, "B2");
    EXPECT_EQ(channel.preset(3).paletteColor, channel.preset(1).paletteColor);

    CChannel other = channelWith("0-127 128-255");
    other.preset(0).id = "GRP1";
    insertPresetCopy(other, 1, channel.preset(1));
    EXPECT_EQ(other.preset(2).id, "");
}

} // namespace
} // namespace zephora
