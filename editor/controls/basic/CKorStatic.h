// A caption. It shows plain text, wraps it unless an elide mode is set, and paints no background.
#pragma once

#include <QLabel>

namespace zephora {

class CKorStatic : public QLabel
{
    Q_OBJECT

public:
    explicit CKorStatic(const QString& text = {}, QWidget* parent = nullptr);

    // Keeps the text on one line and shortens it there. The whole text then shows as a tool tip.
    void setElideMode(Qt::TextElideMode mode);

    QSize minimumSizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;
    void paintText(QPainter& painter, const QColor& color);

private:
    Qt::TextElideMode elideMode_ = Qt::ElideNone;
};

} // namespace zephora
