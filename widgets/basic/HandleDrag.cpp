#include "widgets/basic/HandleDrag.h"

#include <algorithm>
#include <cmath>

namespace {

// How much of each movement the handle uses to catch up.
constexpr double kCatchUp = 0.5;

double length(const QPointF& way)
{
    return std::hypot(way.x(), way.y());
}

} // namespace

void HandleDrag::begin(const QPointF& mouse, const QPointF& handle, int distance)
{
    controlAtPress_ = controlOnScreen();
    distance_ = distance;
    mouse_ = mouse;
    lag_ = mouse - handle;
    isMoving_ = false;
}

std::optional<QPointF> HandleDrag::move(const QPointF& position)
{
    const QPointF mouse = position + controlOnScreen() - controlAtPress_;
    double way = length(mouse - mouse_);
    if (!isMoving_) {
        if (way < distance_ || way == 0) return {};
        isMoving_ = true;
        // Only what goes beyond the distance moves the handle.
        lag_ += (mouse - mouse_) * (distance_ / way);
        way -= distance_;
    }
    mouse_ = mouse;
    if (const double lag = length(lag_); lag > 0) lag_ *= std::max(0.0, 1 - way * kCatchUp / lag);
    return mouse - lag_;
}
