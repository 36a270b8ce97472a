// One effect and what it plays on: all that the playback thread knows of an effect's panel, which owns it. Guarded by
// effectMutex.
#pragma once

#include "scenebuilder/effects/QEffect.h"

#include <QImage>
#include <QList>
#include <QPointF>

class CORVFixtureBeam;
class CZFLChannel;

struct EffectLayer
{
    // Writes the effect's values of a tick into the live values.
    void apply(int tick);
    // A preview shows the frames of a colour matrix again and again; those of the longest period take 120 MB.
    void forgetFrame(int tick);

    std::unique_ptr<QEffect> effect;
    // In the order in which they are phased.
    QList<CORVFixtureBeam*> beams;

    // Of a curve.
    QList<const CZFLChannel*> channels;

    // Of a colour matrix: the beams under its box, each with its place as shares of the box's width and height, so that
    // zooming the plan doesn't move them; and the frame that was previewed last.
    struct Spot
    {
        CORVFixtureBeam* beam;
        QPointF place;
    };
    std::vector<Spot> spots;
    QImage frame;
};
