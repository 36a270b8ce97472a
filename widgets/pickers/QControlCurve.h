// Draws one period of a level curve. GUI thread.
#pragma once

#include <QWidget>

class QEffectCurve;

class QControlCurve : public QWidget
{
    Q_OBJECT

public:
    explicit QControlCurve(QWidget* parent = nullptr);

    // The effect stays its owner's, who sets another or null before it goes.
    void setEffect(const QEffectCurve* effect);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    const QEffectCurve* effect_ = nullptr;
};
