/*
 * Checks what happens between a show and the memory of a device: limits, structure, erasing and
 * extra entries. The two fakes at the top replace the device, one keeping the written image as
 * bytes, the other only the address of an entry. The tests spoil a good show in one way at a time
 * and compare lastError with the expected code. Where a show breaks several rules at once, the
 * expected code also fixes the order of the checks.
 */
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "StandAlone/transfer/VAK_CsaForCsaDevices.h"
#include "StandAlone/transfer/VAK_DmxSampledStandAloneInterface.h"
#include "runtime/VAK_Error.h"
#include "tests/StandAlone/SampleShows.h"

#include <gtest/gtest.h>

#include <functional>

using namespace SampleShows;

namespace {

template <class Interface>
struct Memory : Interface
{
    // VAK_Object is a virtual base, so the most derived class constructs it: the name given here
    // is not used when ImageMemory or FileMemory is built, and each of them has to pass its own.
    explicit Memory(const StandAloneLimits& limits) : VAK_Object("Memory"), limits(limits) {}
    const StandAloneLimits& getStandAloneLimits() const override { return limits; }
    std::uint64_t readMemorySize() override { return limits.nominalMemorySize; }
    bool startTest() override { return false; }
    bool stopTest() override { return false; }

    StandAloneLimits limits;
};

struct ImageMemory : Memory<VAK_CsaForCsaDevices>
{
    explicit ImageMemory(VAK_ByteOrder order = HighByteFirst)
        : VAK_Object("ImageMemory"), Memory(StandAloneLimits::image(3, 2, 8, 255, 4096, order))
    {
    }
    // The comma operator stores the image and then reports success.
    bool writeShowImage(const VAK_ByteArray& image) override { return stored = image, true; }
    bool readShowImage(VAK_ByteArray& image) override { return image = stored, true; }

    VAK_ByteArray stored;
};

struct FileMemory : Memory<VAK_DmxSampledStandAloneInterface>
{
    FileMemory() : VAK_Object("FileMemory"), Memory(StandAloneLimits::files(3, 2, 8, {2, 3, 2, 1, {25, 30}, false, 99}))
    {
    }
    bool writeSampledShow(VAK_SsaShow& show, const std::string&, bool) override
    {
        // Keeps the address, not a copy, so that a test can tell which array was handed over. A
        // show without this entry makes at() throw.
        entry = show.entries().at("entry").bytes;
        return true;
    }
    bool writeShow(VAK_CsaShow&, const std::string&, bool) override { return false; }
    bool readShowFile(const std::string&, VAK_ByteArray&, const std::string&) override { return false; }
    bool eraseShow() override { return false; }

    const VAK_ByteArray* entry = nullptr;
};

TEST(ComputedStandAlone, RefusedShowLeavesTheMemoryAlone)
{
    // The second case adds the same scenes 3 and 4 as the third, plus a trigger, and expects the
    // trigger error: triggers are checked before scenes. Of the three cases for VAK_EmptyScene
    // only the last adds a scene without a step.
    const std::pair<int, std::function<void(VAK_CsaShow&)>> cases[] = {
        {VAK_ShowEmpty, [](auto& show) { show.clear(); }},
        {VAK_TooManyTimeTriggers, [](auto& show) { addScene(show, 3), addTrigger(addScene(show, 4), "42 00 00"); }},
        {VAK_TooManyScenes, [](auto& show) { addScene(show, 3), addScene(show, 4); }},
        {VAK_TooManyChannels, [](auto& show) { show.setChannelCount(9); }},
        {VAK_EmptyScene, [](auto& show) { addStep(addScene(show, 0), 0, 1); }},
        {VAK_EmptyScene, [](auto& show) { addStep(addScene(show, 4), 0, 1); }},
        {VAK_EmptyScene, [](auto& show) { addScene(show, 3); }},
    };
    ImageMemory memory;
    for (const auto& [error, spoil] : cases) {
        // Every case spoils a new show, but all share one memory, so nothing may have been stored
        // by any earlier case either.
        const auto show = introAndHold();
        spoil(*show);
        EXPECT_FALSE(memory.writeShow(*show, "Show1", true));
        EXPECT_EQ(lastError(), error);
        EXPECT_TRUE(memory.stored.empty());
    }
}

TEST(ComputedStandAlone, ErasedMemoryHoldsOneDarkSceneInTheModelsByteOrder)
{
    for (const VAK_ByteOrder order : {HighByteFirst, LowByteFirst}) {
        ImageMemory memory(order);
        // 512 differs from the 8 channels of the model, so the count below can only come from the
        // image read back.
        VAK_CsaShow show(512, 1);
        ASSERT_TRUE(memory.eraseShow() && memory.readShow(show));
        EXPECT_EQ(show.channelCount(), 8u);
        ASSERT_EQ(show.sceneCount(), 1u);
        EXPECT_EQ(show.scene(1)->duration(), 2000u);
        // The expected bytes are written high byte first. For the other order the reading back
        // above is the whole check.
        if (order == LowByteFirst) continue;
        const std::string step = "00 00 00 19 00 00 00 00 00 00 00 00 ";
        EXPECT_EQ(memory.stored, bytes("02 05 00 03 01 00 00 01 00 00 00 00 80 80 80 80 80 80 80 80 00 0B "
                                       "00 02 00 00 00 00 " +
                                       step + step));
    }
}

TEST(SampledStandAlone, ChecksLimitsAndStructure)
{
    // Holds the zone that a case below takes out of its show. Dropping the returned pointer would
    // destroy the zone before checkShow runs.
    std::unique_ptr<VAK_SsaZone> foreignZone;
    const auto computed = introAndHold();
    VAK_CsaScene plainScene(*computed);
    // The unchanged show comes first and must pass, so the later errors stem from the changes. An
    // empty show with frequency 0 reports the frequency, and two surplus scenes without a page
    // report the number of scenes: these checks come before those for emptiness and for pages.
    const std::pair<int, std::function<void(VAK_SsaShow&)>> cases[] = {
        {VAK_NoError, [](auto&) {}},
        {VAK_ShowFrequencyNotSupported, [](auto& show) { show.clear(), show.setFrequency(0); }},
        {VAK_ShowEmpty, [](auto& show) { show.clear(); }},
        {VAK_TooManyScenes, [&](auto& show) { show.addScene(3, plainScene, {}), show.addScene(4, plainScene, {}); }},
        {VAK_TooManyZones, [](auto& show) { show.setZone(2, nullptr); }},
        {VAK_TooManyPages, [](auto& show) { show.setPage(3, nullptr); }},
        {VAK_TooManyTimeTriggers, [&](auto& show) { show.addScene(3, *computed->scene(1), show.page(0)); }},
        {VAK_UsageError, [&](auto& show) { show.addScene(3, plainScene, nullptr); }},
        {VAK_UsageError, [&](auto& show) { show.addScene(100, plainScene, show.page(0)); }},
        {VAK_UsageError, [](auto& show) { show.page(0)->setZone(nullptr); }},
        {VAK_UsageError, [&](auto& show) { foreignZone = show.removeZone(0); }},
        {VAK_UsageError, [](auto& show) { show.addPage(nullptr); }},
    };
    FileMemory memory;
    for (const auto& each : cases) {
        VAK_SsaShow show(*computed, *memory.createSceneIndex(), 30);
        each.second(show);
        // lastError is asked only after a refusal, as it may still hold the code of an earlier
        // case. The number printed on failure is the index of the case.
        EXPECT_EQ(memory.checkShow(show) ? VAK_NoError : lastError(), each.first) << &each - cases;
    }
}

TEST(StandAloneEntries, DoNotOutlastTheWrite)
{
    const VAK_ByteArray given{1};
    const auto computed = introAndHold();
    EXPECT_TRUE(ImageMemory().writeShowWithEntry(*computed, "entry", given, "Show1"));
    EXPECT_EQ(computed->entryCount(), 0u);

    FileMemory memory;
    VAK_SsaShow sampled(25, 4, 1);
    EXPECT_TRUE(memory.writeShowWithEntry(sampled, "entry", given, "Show1", true));
    // Compares addresses: the entry was there during the write, as the very array given, and is
    // gone afterwards.
    EXPECT_EQ(memory.entry, &given);
    EXPECT_EQ(sampled.entryCount(), 0u);

    const VAK_ByteArray own{2};
    // An entry that the show already has wins over the given one and stays after the write.
    sampled.setEntry("entry", &own);
    EXPECT_TRUE(memory.writeShowWithEntry(sampled, "entry", given, "Show1", true));
    EXPECT_EQ(memory.entry, &own);
    EXPECT_TRUE(sampled.hasEntry("entry"));
}

} // namespace
