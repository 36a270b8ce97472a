// The playback tick must not allocate: the memory allocator may make it wait for other threads.
#include "tests/Core/ShowBuilder.h"

#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
// Of the sanitizer's run time; GCC ships no header for it.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, size_t),
                                                         void (*)(const volatile void*));

namespace {

thread_local bool counts = false;
thread_local int allocations = 0;

void onAllocation(const volatile void*, size_t)
{
    if (counts) ++allocations;
}
void onFree(const volatile void*) {}

template <typename Work>
int allocationsOf(Work work)
{
    allocations = 0;
    counts = true;
    work();
    counts = false;
    return allocations;
}

} // namespace

TEST(CORVShowMemoryTest, playingAllocatesNothing)
{
    using namespace ShowBuilder;
    ASSERT_GT(__sanitizer_install_malloc_and_free_hooks(onAllocation, onFree), 0);
    ASSERT_GT(allocationsOf([] { QByteArray(100, 'x').detach(); }), 0) << "the hooks don't see Qt's allocations";

    CORVShow show;
    CZFLFixture* wash = show.Keep(dimmedRgb());
    CORVScene* scene = show.InsertScene();
    addStep(scene, 3, 1);
    addStep(scene, 3, 1);
    for (int i = 0; i < 20; ++i) {
        CORVFixture* fixture = patchFixture(show, wash, CDmxAddr(4 * i + 1));
        setOutModeColor(*fixture->GetFirstBeam(), Qt::magenta);
        setLevels(scene->GetStep(i % 2), fixture, {200, 100, 50, 0});
    }
    show.SetCurrentScene(scene);
    show.Play();
    for (const int mode : {CORVShow::Setup, CORVShow::Editor, CORVShow::Live}) {
        show.SetMode(mode);
        // The fixtures share their levels with the selected step until the first tick changes them.
        show.Process();
        const auto playTicks = [&show] {
            for (int tick = 0; tick < 20; ++tick)
                show.Process();
        };
        EXPECT_EQ(allocationsOf(playTicks), 0) << "mode " << mode;
    }
}
#endif
