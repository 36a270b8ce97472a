// Operations on plain arrays of DMX levels.
#pragma once

#include <QVector>
#include <QtGlobal>

// Whether both rows are as long and no level differs by more than the tolerance.
bool isSimilarLevels(const QVector<uchar>& a, const QVector<uchar>& b, uchar tolerance);
bool isSimilarLevels(const uchar* a, const uchar* b, int count, uchar tolerance);

enum class RampShape { Rising = 0, Falling = 1, UpAndDown = 2, DownAndUp = 3 };

// Values spread from start to end, as the editor lays them over a run of steps or fixtures. An unknown shape gives
// zeros.
QVector<short> generateRamp(ushort start, ushort end, int count, RampShape shape);
