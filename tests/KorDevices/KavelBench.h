#pragma once

#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_Thread.h"
#include "tests/KorDevices/UsbBench.h"

#include <gmock/gmock.h>

// An open Kavel7A, for the tests of what all USB models have in common.
class KavelBench : public UsbBench
{
protected:
    explicit KavelBench(int clockSpeed = 1) : UsbBench(clockSpeed) {}

    void SetUp() override
    {
        ASSERT_TRUE(plugAndOpen("Kavel7A"));
        device = dynamic_cast<VAK_Kavel7A*>(UsbBench::device);
    }

    VAK_Kavel7A* device = nullptr;
};

// The same where the hardware restarts or doesn't answer: nobody waits for that as long as it takes.
class FastKavelBench : public KavelBench
{
protected:
    FastKavelBench() : KavelBench(20) {}
};
