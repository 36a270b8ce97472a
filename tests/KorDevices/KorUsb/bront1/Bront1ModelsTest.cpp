#include "tests/KorDevices/EveryUsbModel.h"

namespace {

const UsbModelCase kModels[] = {
    {"Bront1A", "KOR:BRONT1:1000", {1, 4, 8, 15}, 2, 512, 46, UsbModelCase::ChangesOnly, 113972},
    {"Bront1A1K", "KOR:BRONT1:999", {1, 4, 8, 15}, 1, 512, 0, UsbModelCase::ChangesWithoutRestart, 0},
    {"Bront1B", "KOR:BRONT1B:20123", {1, 4, 8, 15}, 2, 512, 45, UsbModelCase::ChangesOnly, 86032},
};
INSTANTIATE_TEST_SUITE_P(Bront1, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

} // namespace
