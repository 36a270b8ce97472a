#pragma once

#include "simulators/SimulatedUsbDevice.h"

#include <list>
#include <memory>
#include <string>

struct _UMockdevTestbed;

// The kernel's side of USB, as far as libusb uses it: devices in /sys, their nodes in /dev, the requests to those nodes
// and the notices of plugging and unplugging. Each transfer goes to a simulated device. It works in a process that was
// started with umockdev's library in LD_PRELOAD; make it before libusb is used.
class MockedKernel
{
public:
    MockedKernel();
    ~MockedKernel();
    MockedKernel(const MockedKernel&) = delete;
    MockedKernel& operator=(const MockedKernel&) = delete;

    // Into the one socket, "1-1", with bulk endpoints 2 and 5 in both directions.
    void plug(std::shared_ptr<SimulatedUsbDevice> hardware);
    void unplug();

private:
    struct Node;

    _UMockdevTestbed* const testbed;
    std::list<Node> nodes; // one for each plug; the program may have the old ones still open
    bool isPlugged = false;
};
