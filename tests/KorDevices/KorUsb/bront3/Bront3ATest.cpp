#include "tests/KorDevices/EveryUsbModel.h"

namespace {

const UsbModelCase kModels[] = {
    {"Bront3A", "KOR:BRONT3:650123", {1, 4, 8, 15}, 2, 512, 12, UsbModelCase::ChangesOnly, 470152},
};
INSTANTIATE_TEST_SUITE_P(Bront3, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

} // namespace
