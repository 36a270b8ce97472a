// Moves the faders of the channel view as a user does.
#pragma once

#include "widgets/faders/QControlChannel.h"

#include <QApplication>
#include <QMouseEvent>
#include <QTest>
#include <gtest/gtest.h>

// Makes the window so high that its faders have a groove of 255 pixels: a pixel is a level.
inline void fitFaders(QWidget& window)
{
    constexpr int kHeight = 390;
    const auto* fader = window.findChild<QControlChannel*>();
    window.resize(window.width(), window.height() + kHeight - fader->height());
    QCoreApplication::processEvents();
    ASSERT_EQ(fader->height(), kHeight);
}

// Where the handle stands on such a fader.
inline QPoint handleAt(int level)
{
    return {16, 370 - level};
}

inline void dragFader(QControlChannel& fader, int level, Qt::KeyboardModifiers modifiers = {})
{
    const QPoint target = handleAt(level);
    QTest::mousePress(&fader, Qt::LeftButton, modifiers, handleAt(fader.value()));
    QMouseEvent move(QEvent::MouseMove, target, fader.mapToGlobal(target), Qt::NoButton, Qt::LeftButton, modifiers);
    QApplication::sendEvent(&fader, &move);
    QTest::mouseRelease(&fader, Qt::LeftButton, modifiers, target);
}
