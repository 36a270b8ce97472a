// What the pickers report. Each value is a range from start to end, which the receiver spreads over the selected beams;
// a single value is reported as both. A receiver that needs one value takes the end.
#pragma once

#include "Core/patch/MovedPart.h"

#include <QMetaType>
#include <QPoint>

// An invalid start means no range: only the end is used.
struct RangeColor
{
    QColor start;
    QColor end;
};

// 16-bit positions: pan in x, tilt in y.
struct RangePoint
{
    QPoint start;
    QPoint end;
};

// DMX levels 0..255.
struct RangeValue
{
    int start = 0;
    int end = 0;
};

inline bool operator==(const RangeColor& a, const RangeColor& b)
{
    return a.start == b.start && a.end == b.end;
}

inline bool operator==(const RangePoint& a, const RangePoint& b)
{
    return a.start == b.start && a.end == b.end;
}

inline bool operator==(const RangeValue& a, const RangeValue& b)
{
    return a.start == b.start && a.end == b.end;
}

Q_DECLARE_METATYPE(ColorPart)
Q_DECLARE_METATYPE(PositionPart)
Q_DECLARE_METATYPE(RangeColor)
Q_DECLARE_METATYPE(RangePoint)
Q_DECLARE_METATYPE(RangeValue)
