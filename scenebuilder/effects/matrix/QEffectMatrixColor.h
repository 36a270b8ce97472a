// The effects that turn a tick into a picture, which is laid over an area of the plan. A frame is painted when it is
// first asked for and kept until a parameter, the period, the colours or the output size change. The plain class paints
// nothing.
#pragma once

#include "scenebuilder/effects/QEffect.h"

#include <QColor>
#include <QImage>
#include <QVector>

class QEffectMatrixColor : public QEffect
{
public:
    // Width and height of the frames that generators paint.
    static constexpr int kFrameSize = 100;

    QEffectMatrixColor() : QEffectMatrixColor({}, rainbow()) {}

    Type type() const override { return MatrixColor; }

    // Empty for a generator that brings its own.
    QVector<QColor> colors() const { return colors_; }
    // At least one.
    virtual void setColors(const QVector<QColor>& colors);
    // The output size, to which frames are stretched.
    void setRatio(double width, double height);
    QSizeF ratio() const { return output_; }
    // Where the output lies when it is centred on the target, relative to the target's corner.
    virtual QRect area(const QRect& target) const;

    // Makes the tick's frame the current one, and returns it unstretched.
    virtual const QImage& frame(int tick);
    // The same at the output size. That takes time for a large area; colorAt doesn't need it.
    const QImage& image(int tick);
    // A pixel of the current frame at the output size; transparent outside it.
    QColor colorAt(const QPoint& point) const;

    void clearFrames();
    void forgetFrame(int tick) { frames_[tick % periodTicks()] = QImage(); }

protected:
    static QVector<QColor> rainbow();
    explicit QEffectMatrixColor(std::vector<EffectParameter> parameters, QVector<QColor> colors = rainbow(),
                                int outputSize = kFrameSize);

    void parametersChanged() override;
    // The frame at an index within the period; called once for each.
    virtual QImage renderFrame(int index);
    static QImage blankFrame();

    int colorCount() const { return colors_.size(); }
    // Counts round the list.
    const QColor& color(int index) const { return colors_.at(index % colors_.size()); }
    // The index of the current frame.
    int frameIndex() const { return frameIndex_; }

private:
    QSize outputSize() const { return {static_cast<int>(output_.width()), static_cast<int>(output_.height())}; }

    QVector<QColor> colors_;
    QSizeF output_;
    std::vector<QImage> frames_; // one for each tick of the period, null until it is painted
    int frameIndex_ = 0;
    QImage frame_;
    QImage image_;
};
