#pragma once

#include <cstddef>
#include <string>

class VAK_UsbRequests;
class VAK_Object;

// The key agreement's vendor request 33, the same for every kind of key. Belongs to a session cipher over USB, in whose
// name it logs; the device must outlive it.
class KeyRequests
{
public:
    KeyRequests(VAK_UsbRequests& device, const VAK_Object& owner, std::string logName);

    // Receives the device's public value, then sends ours of the same size.
    bool exchange(void* deviceValue, const void* ownValue, std::size_t size);
    int readState();
    bool confirm();

private:
    VAK_UsbRequests& device;
    const VAK_Object& owner;
    const std::string logName;
};
