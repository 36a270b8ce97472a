/*
 * Keeps one slot for each tick of the period and has the subclass paint a slot through
 * renderFrame() when it is empty. frame() also makes the picture the current one, which image()
 * stretches and colorAt() samples. Changes of parameters, period or colours arrive at
 * parametersChanged(), which empties the slots.
 */
#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

#include "scenebuilder/effects/EffectLocker.h"

QVector<QColor> QEffectMatrixColor::rainbow()
{
    return {Qt::red, QColor(255, 127, 0), Qt::yellow, Qt::green, Qt::cyan, Qt::blue, QColor(139, 0, 255), Qt::magenta};
}

QEffectMatrixColor::QEffectMatrixColor(std::vector<EffectParameter> parameters, QVector<QColor> colors, int outputSize)
    : QEffect(std::move(parameters)), colors_(std::move(colors)), output_(outputSize, outputSize),
      frames_(periodTicks())
{
}

void QEffectMatrixColor::setColors(const QVector<QColor>& colors)
{
    colors_ = colors;
    parametersChanged();
}

void QEffectMatrixColor::setRatio(double width, double height)
{
    clearFrames();
    output_ = {width, height};
}

QRect QEffectMatrixColor::area(const QRect& target) const
{
    // An output larger than the target gives negative margins: 900 on 100 starts at -400.
    const QSizeF margins = (QSizeF(target.size()) - output_) / 2;
    return {QPoint(static_cast<int>(margins.width()), static_cast<int>(margins.height())), outputSize()};
}

const QImage& QEffectMatrixColor::frame(int tick)
{
    const std::lock_guard lock(effectMutex);
    const int index = tick % periodTicks();
    if (frames_[index].isNull()) frames_[index] = renderFrame(index);
    // Set only after rendering, so that renderFrame() still finds the previous frame's index in
    // frameIndex(). QEffectFire tells from it how far to simulate.
    frameIndex_ = index;
    frame_ = frames_[index];
    return frame_;
}

const QImage& QEffectMatrixColor::image(int tick)
{
    // frame() locks the same mutex again, which works because it is recursive.
    const std::lock_guard lock(effectMutex);
    image_ = frame(tick).isNull() ? QImage() : frame_.scaled(outputSize());
    return image_;
}

// With an output 900 pixels wide, x = 8 reads column 17 * 100 / 1800 = 0 of the frame and x = 9
// reads column 1.
QColor QEffectMatrixColor::colorAt(const QPoint& point) const
{
    const QSize size = outputSize();
    if (frame_.isNull() || !QRect(QPoint(), size).contains(point)) return Qt::transparent;
    // The pixel of the frame under the centre of the output pixel.
    return QColor::fromRgba(frame_.pixel((2 * point.x() + 1) * frame_.width() / (2 * size.width()),
                                         (2 * point.y() + 1) * frame_.height() / (2 * size.height())));
}

void QEffectMatrixColor::clearFrames()
{
    const std::lock_guard lock(effectMutex);
    // Also resizes the list: slots are indexed by tick modulo the period, so their number must
    // follow it.
    frames_.assign(periodTicks(), QImage());
}

void QEffectMatrixColor::parametersChanged()
{
    frameIndex_ = 0;
    clearFrames();
}

QImage QEffectMatrixColor::renderFrame(int)
{
    return {};
}

QImage QEffectMatrixColor::blankFrame()
{
    QImage frame(kFrameSize, kFrameSize, QImage::Format_ARGB32_Premultiplied);
    frame.fill(Qt::transparent);
    return frame;
}
