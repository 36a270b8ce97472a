// A picture with lines of text over it: the splash window of the start-up, and the program's "About". GUI thread.
#pragma once

#include <QColor>
#include <QSplashScreen>

#include <vector>

class QORVSplashScreen : public QSplashScreen
{
    Q_OBJECT

public:
    explicit QORVSplashScreen(const QPixmap& picture = QPixmap());

    // Adds a line below the others and shows it at once.
    virtual void addMessage(const QString& text, const QColor& color);

protected:
    void drawContents(QPainter* painter) override;

    struct Message
    {
        QString text;
        QColor color;
    };
    const std::vector<Message>& messages() const { return messages_; }
    // The position of line i of the text on a picture.
    static QRect messageRect(const QRect& picture, int i);

private:
    std::vector<Message> messages_;
};
