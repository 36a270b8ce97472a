/*
 * Simulates the balls one step for each frame that is rendered, whatever its index: move() shifts
 * and reflects them, collide() exchanges velocities, and then they are drawn. The base class keeps
 * the finished frames, so a later period replays them without moving the balls. The simulation
 * goes on from the current positions when frames have to be painted again.
 */
#include "scenebuilder/effects/matrix/QEffectBalls.h"

#include <QPainter>

namespace {

constexpr int kTopVelocity = 20;

// Turns only a velocity that points outwards. A ball that is still beyond the wall on the next
// step is thus not sent back out.
void bounce(double position, double& velocity, double limit)
{
    if (position <= 0 && velocity < 0) velocity = -velocity;
    if (position > limit && velocity > 0) velocity = -velocity;
}

} // namespace

QEffectBalls::QEffectBalls()
    : QEffectMatrixColor({{"Number of balls", 1, 20, 6}, {"Size of balls", 10, 100, 10}, {"Speed", 0, 200, 100}},
                         {Qt::black, Qt::red, Qt::yellow, Qt::green, Qt::cyan, Qt::blue, Qt::magenta})
{
    seed();
}

void QEffectBalls::setParameter(int number, int value)
{
    QEffectMatrixColor::setParameter(number, value);
    // The base class has stored the value by now, which seed() needs for the number of balls. A
    // new speed leaves the balls where they are.
    if (number != Speed) seed();
}

void QEffectBalls::seed()
{
    const auto randomPoint = [](int limit) { return QPointF(randomNumber() % limit, randomNumber() % limit); };
    balls_.resize(whole(NumberOfBalls));
    for (Ball& ball : balls_)
        ball = {randomPoint(kFrameSize), randomPoint(kTopVelocity)};
}

void QEffectBalls::move()
{
    const int limit = kFrameSize - whole(SizeOfBalls);
    for (Ball& ball : balls_) {
        // At Speed 100 a velocity of 10 moves a ball by 10 * 100 / 500 = 2 pixels.
        ball.corner += ball.velocity * whole(Speed) / 500;
        bounce(ball.corner.x(), ball.velocity.rx(), limit);
        bounce(ball.corner.y(), ball.velocity.ry(), limit);
    }
}

// Balls that touch and approach each other exchange their velocities along the line between their centres.
void QEffectBalls::collide()
{
    const int size = whole(SizeOfBalls);
    for (auto a = balls_.begin(); a != balls_.end(); ++a) {
        for (auto b = a + 1; b != balls_.end(); ++b) {
            const QPointF apart = a->corner - b->corner;
            const double squared = QPointF::dotProduct(apart, apart);
            const double parting = QPointF::dotProduct(a->velocity - b->velocity, apart);
            // Coinciding balls have no line between them and would cause a division by zero. Balls
            // that already part are skipped, or the exchange would drive them together again.
            if (squared == 0 || squared > size * size || parting > 0) continue;
            a->velocity -= apart * (parting / squared);
            b->velocity += apart * (parting / squared);
        }
    }
}

QImage QEffectBalls::renderFrame(int)
{
    move();
    collide();

    QImage frame = blankFrame();
    QPainter painter(&frame);
    painter.fillRect(frame.rect(), color(0));
    painter.setPen(Qt::NoPen);
    const int size = whole(SizeOfBalls);
    int number = 0;
    for (const Ball& ball : balls_) {
        // Colour 0 is the background, so balls cycle through the rest: with seven colours the
        // seventh ball gets colour 1 again. A single colour is used for both, which avoids a
        // remainder by zero.
        painter.setBrush(color(colorCount() > 1 ? number++ % (colorCount() - 1) + 1 : 0));
        painter.drawEllipse(static_cast<int>(ball.corner.x()), static_cast<int>(ball.corner.y()), size, size);
    }
    return frame;
}
