// Some faders side by side, painted together. Qt's cost for each widget and for each rectangle that it repaints is
// higher than that of the pixels, so the bank paints all its faders with one painter, in a few wide strips. The faders
// still take the mouse and the keys themselves.
#pragma once

#include <QVector>
#include <QWidget>

class QControlChannel;

class FaderBank : public QWidget
{
    Q_OBJECT

public:
    explicit FaderBank(int count, QWidget* parent = nullptr);

    const QVector<QControlChannel*>& faders() const { return faders_; }

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    QVector<QControlChannel*> faders_;
};
