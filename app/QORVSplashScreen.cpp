/*
 * Keeps the lines of text in a list and draws them all again over the picture at each repaint.
 */
#include "app/QORVSplashScreen.h"

#include <QPainter>

QORVSplashScreen::QORVSplashScreen(const QPixmap& picture)
    : QSplashScreen(picture, Qt::SplashScreen | Qt::WindowStaysOnTopHint)
{
}

void QORVSplashScreen::addMessage(const QString& text, const QColor& color)
{
    messages_.push_back({text, color});
    repaint();
}

void QORVSplashScreen::drawContents(QPainter* painter)
{
    for (size_t i = 0; i < messages_.size(); ++i) {
        painter->setPen(messages_[i].color);
        painter->drawText(QRectF(messageRect(rect(), static_cast<int>(i))), messages_[i].text);
    }
}

QRect QORVSplashScreen::messageRect(const QRect& picture, int i)
{
    constexpr int kLeft = 40;
    constexpr int kTop = 150;
    constexpr int kLineHeight = 20;
    return {picture.x() + kLeft, picture.y() + kTop + kLineHeight * i, picture.width() - 10, picture.height() - 10};
}
