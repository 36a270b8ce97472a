// One line of text that changes in every frame, such as the time of the playing scene. It is opaque and keeps its size,
// so a new text repaints and lays out nothing around it. The style sheet gives it the colour of its panel.
#pragma once

#include <QLabel>

class QControlStatusText : public QLabel
{
    Q_OBJECT

public:
    explicit QControlStatusText(const QString& text = {}, QWidget* parent = nullptr);

    QSize sizeHint() const override { return {0, fontMetrics().height()}; }
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent* event) override;
};
