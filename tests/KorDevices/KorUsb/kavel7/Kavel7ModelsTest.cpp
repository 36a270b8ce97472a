/*
 * Runs the shared USB model tests once for each of the three Kavel7 models, with the values
 * expected of each in a table; the tests themselves are in EveryUsbModel.
 */
#include "tests/KorDevices/EveryUsbModel.h"

namespace {

const UsbModelCase kModels[] = {
    {"Kavel7A", "KOR:KAVEL7A:100123", {4, 5, 6, 8, 15, 16}, 3, 512, 20, UsbModelCase::ChangesOnly, 79116},
    {"Kavel7B", "KOR:KAVEL7B:107123", {1, 4, 5, 6, 8, 15, 16}, 3, 512, 25, UsbModelCase::ChangesOnly, 78092},
    {"Kavel7C",
     "KOR:KAVEL7C:107124",
     {1, 4, 5, 6, 8, 15, 16},
     3,
     512,
     11,
     UsbModelCase::ChangesAndAlwaysRestart,
     429900},
};
INSTANTIATE_TEST_SUITE_P(Kavel7, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

} // namespace
