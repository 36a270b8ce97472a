// Works with the interface that gets the light, on a thread of its own: sends the newest frame, reads the input ports,
// and opens an interface that has failed again. One that hangs holds up neither the ticks nor the window. Owned by
// DmxInterface; the thread starts with the first frame.
#pragma once

#include "runtime/VAK_DmxSecurisedBuffer.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

class CORVShow;
class VAK_Device;

class OutputThread
{
public:
    // Gets what the input ports read, once for each frame.
    using InputHandler = std::function<void(int input)>;

    explicit OutputThread(InputHandler onInput) : onInput_(std::move(onInput)) {}
    // Waits for what the interface is doing. All of that has a time-out.
    ~OutputThread();
    OutputThread(const OutputThread&) = delete;
    OutputThread& operator=(const OutputThread&) = delete;

    // Hands over the frame of a tick, with the playback mutex held. Never waits: a frame that hasn't gone out yet is
    // replaced.
    void send(VAK_Device& device, const CORVShow& show);
    // While paused, frames are dropped. The last one may still be on its way.
    void setPaused(bool paused);
    bool isPaused();
    bool isIdle();
    void waitUntilIdle();

    static bool canBeReopened(const VAK_Device& device);
    // For tests, as if the computer had slept for so long.
    static void pretendSleep(int milliseconds);

private:
    void run();
    void serve(VAK_Device& device);
    // Milliseconds that the computer has slept since it was switched on.
    static std::int64_t sleptTime();
    void closeAfterSleep(VAK_Device& device);
    void reopen(VAK_Device& device);
    void sendFrame(VAK_Device& device);
    void readInputPorts(VAK_Device& device);

    const InputHandler onInput_;
    std::thread thread_;

    std::mutex mutex_; // guards what follows; held only for moments
    std::condition_variable changed_;
    VAK_Device* waiting_ = nullptr; // the device for which the next frame waits
    // One buffer for each universe. Never gets shorter: universes that the present show lacks stay dark, since an
    // interface would repeat their last frame for ever.
    std::vector<VAK_DmxSecurisedBuffer> next_;
    bool busy_ = false;
    bool paused_ = false;
    bool end_ = false;

    // Only this thread's.
    std::vector<VAK_DmxSecurisedBuffer> frame_;
    int framesSinceOpening_ = 0; // that a failed interface has waited for its next opening
    std::int64_t sleptBefore_ = sleptTime();
};
