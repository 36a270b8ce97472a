// One line of text that changes in every frame, such as the time of the playing scene. It is opaque and keeps its size,
// so a new text repaints and lays out nothing around it. The style sheet gives it the colour of its panel.
#pragma once

#include <QHash>
#include <QPixmap>
#include <QWidget>

class QControlStatusText : public QWidget
{
    Q_OBJECT

public:
    explicit QControlStatusText(const QString& text = {}, QWidget* parent = nullptr);

    // Repaints only the characters that have changed or moved.
    void setText(const QString& text);
    const QString& text() const { return text_; }

    QSize sizeHint() const override { return {0, fontMetrics().height()}; }
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent* event) override;
    void changeEvent(QEvent* event) override;

private:
    // Setting a text takes much longer than copying pictures of its characters, and kerning makes running digits jump.
    struct Character
    {
        QPixmap picture;
        int advance = 0;
    };
    const Character& character(QChar code);
    int widthOf(QStringView text);

    QString text_;
    QHash<QChar, Character> characters_;
    qreal density_ = 1; // of the pictures
};
