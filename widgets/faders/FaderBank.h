// A row of faders that are painted together, with one painter and in a few wide strips. That is much faster than
// letting Qt repaint many small widgets. The faders still handle the mouse and the keys themselves.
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
