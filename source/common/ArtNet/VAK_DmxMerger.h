#pragma once

#include "runtime/VAK_DmxSecurisedBuffer.h"
#include "runtime/VAK_Object.h"

#include <map>

class VAK_Device;
class VAK_DmxInEvent;

// Makes one frame out of those that several senders send to a universe. Keeps each sender's last frame until it is
// cleared. Has no lock: its universe guards it.
template <class Sender>
class VAK_DmxMerger : public VAK_Object
{
public:
    VAK_DmxMerger() : VAK_Object("VAK_DmxMerger") {}

    // Tells the merger which universe it serves; null detaches it.
    virtual void attach(VAK_DmxInEvent* input, VAK_Device* device, unsigned index)
    {
        attached = {input, device, index};
    }

    void input(const Sender& sender, const VAK_DmxSecurisedBuffer& frame)
    {
        // Anybody can send, under any address.
        if (frames.size() >= kMostSenders && frames.count(sender) == 0) frames.erase(frames.begin());
        frames[sender] = frame;
        setLastSender(sender);
    }

    virtual const VAK_DmxSecurisedBuffer& getMergedFrame() = 0;
    virtual void clear() = 0;
    virtual void setLastSender(const Sender& sender) = 0;

protected:
    static constexpr std::size_t kMostSenders = 64;

    struct Universe
    {
        VAK_DmxInEvent* input = nullptr;
        VAK_Device* device = nullptr;
        unsigned index = 0;
    };

    Universe attached;
    std::map<Sender, VAK_DmxSecurisedBuffer> frames;
};

// Latest takes precedence: the result is the whole frame of whoever sent last.
template <class Sender>
class VAK_DmxLtpMerger : public VAK_DmxMerger<Sender>
{
public:
    const VAK_DmxSecurisedBuffer& getMergedFrame() override
    {
        const auto found = this->frames.find(lastSender);
        return found == this->frames.end() ? VAK_DmxSecurisedBuffer::emptyUniverse() : found->second;
    }
    void clear() override { this->frames.clear(); }
    void setLastSender(const Sender& sender) override { lastSender = sender; }

private:
    Sender lastSender;
};
