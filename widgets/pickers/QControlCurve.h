// Draws one period of a level curve. GUI thread.
#pragma once

#include "Core/show/ORVTime.h"

#include <QWidget>

// What can be drawn as a curve; the level-curve effects are.
class LevelCurve
{
public:
    virtual ~LevelCurve() = default;
    virtual ORVTime period() const = 0;
    // The level at a playback tick, 0 to 100 %.
    virtual uchar value(int tick) const = 0;
};

class QControlCurve : public QWidget
{
    Q_OBJECT

public:
    explicit QControlCurve(QWidget* parent = nullptr);

    // The effect stays its owner's, who sets another or null before it goes.
    void setEffect(const LevelCurve* effect);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    const LevelCurve* effect_ = nullptr;
};
