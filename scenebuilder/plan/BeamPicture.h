// What a beam's live values look like: colour, dimmer, shutter, strobe, gobos and iris. It keeps the clock and the
// angles of animated presets, which move on with each update. Used with the playback mutex held.
#pragma once

#include "Core/patch/CFixtureDmx.h"

#include <QImage>
#include <QMap>

class CORVFixtureBeam;
class CZFLPreset;

struct DisplayOptions
{
    bool showColor = true;
    bool showGobo = true;
    bool showIris = true;
    bool antiAliasing = true;
};

class BeamPicture
{
public:
    explicit BeamPicture(const CORVFixtureBeam& beam) : beam_(beam) {}

    // Returns false, at the cost of one comparison, if the levels are the same and nothing is animated.
    bool update(const DisplayOptions& options);

    // The dimmed colour.
    const SplitColor& color() const { return color_; }
    // 45 x 45 pixels; null while the beam is a plain disc of its colour.
    const QImage& image() const { return image_; }

private:
    struct Gobo
    {
        QImage picture;
        bool turns;
        bool shakes;
    };
    struct Shake
    {
        int angle = 0;
        int direction = 1;
    };
    // What the channels have said so far; percentages. Gobos, like the angles, go by their channel's index.
    struct Light
    {
        SplitColor color;
        int dimmer = 100;
        int pulse = 100;
        int iris = 100;
        bool shutterClosed = false;
        bool animated = false;
        QMap<int, Gobo> gobos;
    };

    void applyPreset(const CZFLPreset& preset, int level);
    void applyAnimatedPreset(const CZFLPreset& preset, int level);
    void applyGoboPreset(const CZFLPreset& preset, int level, int channel);
    QColor dimmed(const QColor& color) const;
    QImage turned(const Gobo& gobo, int channel) const;
    void drawImage(int iris);

    const CORVFixtureBeam& beam_;
    CFixtureDmx values_;
    unsigned updates_ = 0;
    Light light_;
    QMap<int, int> rotations_;
    QMap<int, Shake> shakes_;
    SplitColor color_ = Qt::black;
    QImage image_;
};
