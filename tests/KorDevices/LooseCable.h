#pragma once

#include "devices/kor/VAK_KorDmxDevice.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

// What a user does with an interface whose cable is loose, on any transport. Each operation runs again and again, and
// the cable falls out at each of its requests in turn. It is plugged in again in the same place or in another one, at
// once or when the program has noticed. Then the interface plays, without anybody's doing but the playback's, and its
// memory and its settings are whole, or the operation has failed and told so.
class LooseCable
{
protected:
    using Bytes = std::vector<std::uint8_t>;
    // What the interface keeps while it has no power.
    struct Storage
    {
        std::string name;
        std::map<std::string, Bytes> files;
        Bytes image;
    };

    virtual ~LooseCable() = default;

    // The cable falls out instead of the request after so many more.
    virtual void pullAtRequest(int number) = 0;
    virtual bool isPulled() = 0;
    // It won't fall out any more. Whether it has.
    virtual bool holdCable() = 0;
    virtual void plugIn(bool elsewhere) = 0;
    // Opens a failed device and sends frames as the playback does, until one is out or the time is.
    virtual bool playsAgain() = 0;
    virtual Storage readStorage() = 0;

    // The operations, on an open device.
    void reconnect(VAK_KorDmxDevice& device);
    void writeShows(VAK_KorDmxDevice& device);
    void testMemory(VAK_KorDmxDevice& device);
    void commitSettings(VAK_KorDmxDevice& device);

private:
    // `check` gets the result of the operation. The last time, the cable stays in.
    void pullAtEachRequestOf(const std::function<bool()>& operation, const std::function<void(bool)>& check,
                             const std::function<void()>& prepare = {});
};
