// Tells open windows their new size when the scale of their screen changes, for example with a projector. Qt doesn't,
// and a click would count far from the pointer. One exists per process, in main; GUI thread.
#pragma once

#include <QObject>

class QScreen;

class ScaleFollower : public QObject
{
public:
    ScaleFollower();

private:
    void follow(QScreen* screen);
    void update();

    qreal scale_; // the same on all screens
};
