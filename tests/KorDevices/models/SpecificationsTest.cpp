/*
 * Pins which product types have a specification for computed or sampled shows, and one limit of
 * each.
 */
#include "KorDevices/models/Specifications.h"

#include "StandAlone/transfer/VAK_SsaSpecification.h"

#include <gtest/gtest.h>

#include <map>

TEST(Specifications, TellTheLimitsOfAProductType)
{
    std::map<int, unsigned> scenes;
    std::map<int, int> fileSetVersions;
    // Types without a specification give null and leave no entry. As whole maps are compared, a
    // type that gains a specification fails the test just like one that loses it.
    for (int type = 0; type < 50; ++type) {
        if (const auto computed = createCsaSpecification(type)) scenes[type] = computed->getMaxScenes();
        if (const auto sampled = createSsaSpecification(type)) fileSetVersions[type] = sampled->getFileSetVersion();
    }
    EXPECT_EQ(scenes, (std::map<int, unsigned>{{12, 495},
                                               {14, 250},
                                               {18, 99},
                                               {21, 20},
                                               {23, 255},
                                               {29, 40},
                                               {31, 200},
                                               {33, 200},
                                               {35, 24},
                                               {37, 99},
                                               {41, 500}}));
    // These six types take sampled shows as well as computed ones. The other five above, such as
    // 18, must give null here.
    EXPECT_EQ(fileSetVersions, (std::map<int, int>{{12, 1}, {14, 1}, {29, 0}, {31, 1}, {33, 1}, {41, 2}}));
}
