// Where the parts of a channel fader lie, and how they are painted. Everything that doesn't move is kept in opaque
// pictures, so a new level repaints neither the rest of the fader nor the widgets behind it. Owned by its fader.
#pragma once

#include "Core/library/SplitColor.h"

#include <QPixmap>
#include <QRect>

class QPainter;
class QWidget;

class FaderFace
{
public:
    static constexpr int kWidth = 32;
    static constexpr int kPitch = kWidth + 1; // the gap to the next fader is painted, too
    static constexpr QRect kValueBox{2, 20, 27, 16};
    static constexpr QRect kNameArea{2, 40, 27, 54};
    static constexpr QRect kSwatch{3, 67, 26, 27};

    // What a theme can change.
    struct Colors
    {
        QColor box{40, 40, 40};
        QColor boxEdge{81, 81, 81};
        QColor text{147, 147, 147};
        QColor groove{56, 55, 56};
        QColor scale{100, 100, 100};
    };
    // What stays the same while the fader shows one channel.
    struct Labels
    {
        int address = 0; // 0: no channel
        QString fixture;
        QString channel;
        QColor fixtureColor; // invalid for a free channel
    };
    // What changes from frame to frame.
    struct State
    {
        uchar level;
        int mergeMode;
        bool isMarked;
        const SplitColor& swatchColor;
        const QPixmap& swatchIcon;
    };

    explicit FaderFace(const QWidget& fader) : fader_(fader) {}

    // Only the Live tab has the merge mode button.
    void layOut(bool forLive);
    bool isLaidOutForLive() const { return forLive_; }
    // These are empty in a fader that is too short for them.
    const QRect& trackZone() const { return trackZone_; }
    const QRect& groove() const { return groove_; }
    const QRect& modeButton() const { return modeButton_; }
    QRect handleRect(int level) const;
    // The rows to repaint when the handle moves, widened to a coarse grid that all faders share.
    QRect handleStrip(int from, int to) const;

    void setLabels(const Labels& labels);
    // Call it when the colours, the font or the style have changed.
    void invalidate() { isPrepared_ = false; }
    // Paints what lies in the area; the fader's top left corner is at the origin.
    void paint(QPainter& painter, const QPoint& origin, const QRect& area, const State& state, const Colors& colors);

private:
    void preparePictures(const Colors& colors, qreal density);
    QPixmap drawBackground(const Colors& colors) const;
    QPixmap drawHeading(const Colors& colors) const;
    void paintFrame(QPainter& painter) const;
    void paintTrack(QPainter& painter, const Colors& colors) const;
    void paintMergeMode(QPainter& painter, const QPoint& origin, const QRect& part, int mergeMode) const;
    void paintLevel(QPainter& painter, const QPoint& origin, uchar level, const QColor& color) const;

    const QWidget& fader_;
    Labels labels_;
    bool isPrepared_ = false;
    QPixmap background_; // shared by the faders of one colour
    QPixmap heading_;    // its top, with the address and the names
    QPixmap handle_;
    qreal density_ = 1; // of the pictures
    QRect trackZone_;
    QRect groove_;
    QRect modeButton_;
    bool forLive_ = false;
};
