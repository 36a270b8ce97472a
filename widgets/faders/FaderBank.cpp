/*
 * Creates its faders as children, sets them side by side one pitch apart, and paints their faces
 * itself with a single painter for each strip of the region to repaint.
 */
#include "widgets/faders/FaderBank.h"

#include "widgets/faders/QControlChannel.h"

#include <QPaintEvent>
#include <QPainter>

namespace {
constexpr int kPitch = QControlChannel::kPitch;
}

FaderBank::FaderBank(int count, QWidget* parent) : QWidget(parent)
{
    // Qt no longer clears the background first, so the faces have to cover what they are asked to
    // repaint.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    while (faders_.size() < count) {
        faders_.append(new QControlChannel(this));
        faders_.last()->leavePaintingToParent();
    }
}

QSize FaderBank::sizeHint() const
{
    return {faders_.size() * kPitch, 0};
}

void FaderBank::resizeEvent(QResizeEvent*)
{
    for (int i = 0; i < faders_.size(); ++i)
        faders_[i]->setGeometry(i * kPitch, 0, QControlChannel::kWidth, height());
}

void FaderBank::paintEvent(QPaintEvent* event)
{
    QPainter painter(this);
    for (const QRect& strip : event->region()) {
        // Within a plain rectangle Qt copies pictures row by row; within a region it takes a much slower way.
        painter.setClipRect(strip);
        // Just the faders that the strip touches. The limit matters when the strip reaches past
        // the last fader.
        const int last = qMin(strip.right() / kPitch, faders_.size() - 1);
        for (int i = strip.left() / kPitch; i <= last; ++i)
            faders_.at(i)->paintFace(painter, {i * kPitch, 0}, strip);
    }
}
