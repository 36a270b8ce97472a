#include "app/input/ControlInbox.h"

#include <algorithm>
#include <utility>

namespace {

// As many as a person can operate while the window stands still. Beyond them, presses and releases count as levels.
constexpr std::size_t kMaximum = 1000;

qint64 controlOf(const CControlMessage& message)
{
    return qint64(message.getSource()) << 32 | quint32(message.getKey());
}

// Whether the second message takes the first one's place. A MIDI key is pressed and released by levels alone.
bool replaces(const CControlMessage& first, const CControlMessage& second)
{
    return second.hasLevel() && first.getEvent() == second.getEvent() && first.isPress() == second.isPress();
}

} // namespace

bool ControlInbox::put(const CControlMessage& message)
{
    const QMutexLocker locker(&mutex_);
    const bool wasEmpty = waiting_.empty();
    const bool isFull = waiting_.size() >= kMaximum;
    const auto newest = newest_.constFind(controlOf(message));
    if (newest != newest_.constEnd() && (isFull || replaces(**newest, message)))
        waiting_.erase(*newest);
    else if (isFull && !dropOutdated())
        return false;
    // At the end, since what other controls did in between may decide what the level does.
    newest_.insert(controlOf(message), waiting_.insert(waiting_.end(), message));
    return wasEmpty;
}

bool ControlInbox::dropOutdated()
{
    const auto isOutdated = [this](const CControlMessage& message) {
        return &*newest_.value(controlOf(message)) != &message;
    };
    const auto found = std::find_if(waiting_.begin(), waiting_.end(), isOutdated);
    if (found == waiting_.end()) return false;
    waiting_.erase(found);
    return true;
}

std::list<CControlMessage> ControlInbox::takeAll()
{
    const QMutexLocker locker(&mutex_);
    newest_.clear();
    return std::exchange(waiting_, {});
}
