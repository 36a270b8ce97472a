/*
 * Checks that the memory estimate shown to the user agrees with what a device accepts. Random
 * shows are filled with steps until the estimate reports an obstacle. Then writing the converted
 * show must fail, and succeed again with one step less.
 */
#include "views/standalone/MemoryUse.h"

#include "KorDevices/models/ModelDescription.h"
#include "KorDevices/models/bront2/Bront2Models.h"
#include "KorDevices/models/kavel5/Kavel5Models.h"
#include "KorDevices/models/kavel6/Kavel6Models.h"
#include "KorDevices/models/kavel8/Kavel8Models.h"
#include "KorDevices/models/kavel9/Kavel9Models.h"
#include "KorDevices/models/mokki1/MokkiModels.h"
#include "StandAlone/computed/VAK_CsaShow.h"
#include "StandAlone/transfer/VAK_CsaForCsaDevices.h"
#include "tests/Core/ShowBuilder.h"
#include "views/standalone/ShowConversion.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

using namespace ShowBuilder;

// A model's memory for an image, without the model.
class ImageMemory : public VAK_CsaForCsaDevices
{
public:
    // VAK_Object is a virtual base, so this class has to construct it itself.
    explicit ImageMemory(const StandAloneLimits& limits) : VAK_Object("ImageMemory"), limits(limits) {}

    const StandAloneLimits& getStandAloneLimits() const override { return limits; }
    std::uint64_t readMemorySize() override { return limits.nominalMemorySize; }
    bool startTest() override { return true; }
    bool stopTest() override { return true; }

protected:
    // Takes any image, so a refusal can only come from the checks in writeShow().
    bool writeShowImage(const VAK_ByteArray&) override { return true; }
    bool readShowImage(VAK_ByteArray&) override { return false; }

private:
    const StandAloneLimits limits;
};

TEST(MemoryUse, FitsExactlyWhatTheInterfaceTakes)
{
    // The fixed seed makes every run build the same shows.
    std::mt19937 random(41);
    // Includes the last value: upTo(1) is 0 or 1.
    const auto upTo = [&](unsigned last) { return int(random() % (last + 1)); };
    for (const ModelDescription* model :
         {&Models::kKavel5A, &Models::kKavel6A, &Models::kKavel8A, &Models::kKavel9A, &Models::kKavel9B,
          &Models::kBront2A, &Models::kBront2B, &Models::kBront2C, &Models::kMokki1A})
        for (int round = 0; round < 8; ++round) {
            ImageMemory memory(model->standAlone);
            // A multiple of four, from 4 up to the maximum of the model.
            const int channels = 4 * (1 + upTo(memory.getMaxChannels() / 4 - 1));
            CORVShow show;
            for (unsigned scenes = 1 + upTo(memory.getMaxScenes() - 1); scenes > 0; --scenes) {
                CORVScene* scene = show.InsertScene();
                addStep(scene, 0, 1);
                // The count runs down, so only the last scenes can get a trigger and their limit
                // is kept.
                scene->SetTimeTriggerOn(scenes <= memory.getMaxTimeTriggers() && upTo(1));
                scene->GetTimeTrigger().SetKinds(CTimeTrigger::RepeatedSlot, 1 << upTo(2));
            }
            SCOPED_TRACE(testing::Message() << "product type " << model->productType << ", " << channels
                                            << " channels, " << show.GetNumberofScene() << " scenes");
            const MemoryLimits limits = MemoryLimits::of(&memory, memory.getMemorySize(), show);
            const auto isTaken = [&] {
                return memory.writeShow(*ShowConversion::toComputedShow(show, channels, memory), {}, true);
            };
            CORVScene* last = nullptr;
            // Adds as many steps as the estimate leaves room for, at least one, and estimates
            // again, since steps spread over random scenes may cost more than expected.
            for (MemoryUse use(show, limits, channels); !use.obstacle(); use = {show, limits, channels})
                for (int steps = std::max(1, use.steps.maximum - use.steps.used); steps > 0; --steps) {
                    last = show.GetScene(upTo(show.GetNumberofScene() - 1));
                    addStep(last, 0, 1);
                }
            EXPECT_FALSE(isTaken());
            if (!last) continue; // too much from the start
            // This is the step added last, so the show goes back to just below the limit.
            last->DeleteStep(last->GetSteps().last());
            EXPECT_TRUE(isTaken());
        }
}

} // namespace
