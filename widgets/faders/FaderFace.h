// Where the parts of a channel fader lie, and how they are painted. Everything that doesn't move is kept as one opaque
// picture, so a new level repaints neither the rest of the fader nor the widgets behind it. Owned by its fader.
#pragma once

#include <QColor>
#include <QPixmap>
#include <QRect>

class QPainter;
class QRegion;
class QWidget;

class FaderFace
{
public:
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
        QColor swatchColor;
        QPixmap swatchIcon;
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

    void setLabels(const Labels& labels);
    // Call it when the colours, the font or the style have changed.
    void invalidate() { background_ = QPixmap(); }
    void paint(QPainter& painter, const QRegion& region, const State& state, const Colors& colors);

private:
    void drawBackground(const Colors& colors);
    void paintFrame(QPainter& painter) const;
    void paintBoxes(QPainter& painter, const Colors& colors) const;
    void paintTrack(QPainter& painter, const Colors& colors) const;
    void paintMergeMode(QPainter& painter, const QRegion& region, int mergeMode) const;
    void paintLevel(QPainter& painter, uchar level, const QColor& color) const;

    const QWidget& fader_;
    Labels labels_;
    QPixmap background_;
    QPixmap handle_;
    QRect trackZone_;
    QRect groove_;
    QRect modeButton_;
    bool forLive_ = false;
};
