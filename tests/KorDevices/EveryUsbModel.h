#pragma once

#include "tests/KorDevices/UsbBench.h"

#include <ostream>
#include <set>

// What is expected of one model. Each family lists its rows in its own test file:
//
//     INSTANTIATE_TEST_SUITE_P(Kavel7, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());
struct UsbModelCase
{
    enum Commit {
        NoSettings,
        ChangesOnly, // an untouched device is left alone; one that was written restarts
        ChangesWithoutRestart,
        ChangesAndAlwaysRestart,
        AlwaysWithoutRestart,
        AlwaysWithRestart
    };

    const char* model; // in simulatedModels
    const char* uniqueId;
    std::set<int> interfaces; // of the open device, beside USB, DMX and firmware
    unsigned outputCount;     // the first universes
    unsigned channelCount;    // that reach the line
    std::size_t settingCount;
    Commit commit;
    std::uint32_t firmwareSize; // of the stable image; 0 where the library doesn't update the model
};

inline std::ostream& operator<<(std::ostream& stream, const UsbModelCase& row)
{
    return stream << row.model;
}

// The same steps for each model, from plugging it in to the update of its firmware.
class EveryUsbModel : public UsbBench, public testing::WithParamInterface<UsbModelCase>
{
protected:
    void SetUp() override { ASSERT_TRUE(plugAndOpen(GetParam().model)); }

    void startOutputs();
    // Sends a new frame on each output, as the playback does, until the hardware has read it.
    testing::AssertionResult playFrame();

private:
    int frameNumber = 0;
};
