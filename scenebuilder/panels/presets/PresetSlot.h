// What the pen and the paint bucket put on beams with one mouse button: a colour, a dimmer and a position for all
// fixtures, and levels for each type of fixture. Throughout, a null type stands for all fixtures. GUI thread, with the
// playback mutex held.
#pragma once

#include <QColor>
#include <QHash>
#include <QPixmap>
#include <QPoint>
#include <QVector>

class CORVFixtureBeam;
class CZFLChannel;
class CZFLFixture;
class CZFLPreset;
class LevelGesture;

class PresetSlot
{
public:
    static constexpr short kNotSet = -1;

    // Black, a dimmer of 0 and the null point count as not set for all fixtures.
    void setColor(const CZFLFixture* type, const QColor& color);
    void setDimmer(const CZFLFixture* type, int dimmer);
    void setPanTilt(const CZFLFixture* type, const QPoint& position);
    // Without a preset, the channel is no longer set.
    void setPreset(const CZFLFixture* type, const CZFLChannel* channel, const CZFLPreset* preset, int level);
    void forgetTypes() { levels_.clear(); }

    void drawWithPen(const CZFLFixture* type, CORVFixtureBeam* beam, LevelGesture& gesture) const;
    // On all fixtures, a beam gets each of the slot's values where its own equals that of the clicked beam.
    void fill(const CZFLFixture* type, const QList<CORVFixtureBeam*>& beams, const CORVFixtureBeam& clicked,
              LevelGesture& gesture) const;

    QPixmap icon(const CZFLFixture* type) const;

private:
    void setLevel(const CZFLFixture* type, const CZFLChannel* channel, int level);
    QVector<short> levelsOf(const CZFLFixture& type) const;
    // With 0 for what is not set.
    QVector<uchar> knownLevelsOf(const CZFLFixture& type) const;
    void applyLevels(const CZFLFixture& type, const QList<CORVFixtureBeam*>& beams, LevelGesture& gesture) const;

    QColor color_ = Qt::black;
    int dimmer_ = kNotSet;
    QPoint position_;
    QHash<const CZFLFixture*, QVector<short>> levels_;
};
