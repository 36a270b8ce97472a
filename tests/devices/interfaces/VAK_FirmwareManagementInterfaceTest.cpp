#include "devices/interfaces/VAK_FirmwareManagementInterface.h"

#include <gtest/gtest.h>

namespace {

TEST(VAK_FirmwareManagementInterface, VersionTexts)
{
    const std::pair<int, const char*> cases[] = {{0x0120, "1.20"}, {0x0105, "1.05"},  {0x010A, "1.0a"},
                                                 {0x00FF, "0.ff"}, {0x1234, "12.34"}, {0, "0.00"}};
    for (const auto& [version, text] : cases)
        EXPECT_EQ(VAK_FirmwareManagementInterface::versionToText(version), text);
}

} // namespace
