// Draws one period of a level curve. GUI thread.
#pragma once

#include <QWidget>

class QEffectCurve;

class QControlCurve : public QWidget
{
    Q_OBJECT

public:
    explicit QControlCurve(QWidget* parent = nullptr);

    // The effect is not owned. Its owner sets another one, or null, before destroying it.
    void setEffect(const QEffectCurve* effect);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    const QEffectCurve* effect_ = nullptr;
};
