// Balls that bounce off the walls and off each other, over the first colour. They move on with every frame painted.
#pragma once

#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

class QEffectBalls : public QEffectMatrixColor
{
public:
    static constexpr char kName[] = "Balls";
    enum Parameter { NumberOfBalls, SizeOfBalls, Speed };

    QEffectBalls();
    QString name() const override { return kName; }
    void setParameter(int number, int value) override;
    QRect area(const QRect&) const override { return {0, 0, kFrameSize, kFrameSize}; }

private:
    QImage renderFrame(int index) override;
    void seed();
    void move();
    void collide();

    struct Ball
    {
        QPointF corner;
        QPointF velocity;
    };
    std::vector<Ball> balls_;
};
