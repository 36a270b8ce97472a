// Plays the show from the computer's keyboard: a key fires a scene, opens a pan/tilt pad for its fixtures, or holds
// channels whose levels the mouse then moves. The main window forwards its key and mouse events; GUI thread.
#pragma once

#include "Core/commands/steps/LevelGesture.h"
#include "widgets/pickers/PickerRanges.h"
#include "widgets/pickers/RelativeDrag.h"

#include <QHash>
#include <QList>
#include <QObject>
#include <QPointer>

class CORVFixture;
class QControlPanTilt;
class QKeyEvent;
class QWidget;

class KeyboardControl : public QObject
{
    Q_OBJECT

public:
    explicit KeyboardControl(QWidget* window);

    void onKeyPressed(const QKeyEvent* event);
    void onKeyReleased(const QKeyEvent* event);
    // True while held keys have the mouse.
    bool isDragging() const { return !heldKeys_.isEmpty(); }
    void mouseMoved(const QPoint& globalPosition);

    bool eventFilter(QObject* object, QEvent* event) override;

signals:
    // Before each movement of the pad, and with false before the finished one is recorded.
    void channelsChanged(bool changing);

private slots:
    void OnPanTiltChanging(const RangePoint& position, PositionPart part);
    void OnPanTiltChanged(const RangePoint& position);

private:
    // What a key stands for.
    enum class Target { Message, Fixtures, Channels };

    // Selects what is assigned to the key; `fixture` is one of the selected ones.
    Target select(const QString& keyText, CORVFixture*& fixture) const;
    void openPad(const CORVFixture& fixture);
    void closePad();
    void holdChannels(int key);
    // False when no channel is selected, or the scene is not to be overridden.
    bool overrideSelectedChannels(int change) const;
    void release(int key);
    void releaseAll();
    void endDrag();

    QWidget* window_;
    QPointer<QControlPanTilt> pad_;
    LevelGesture& gesture_ = LevelGesture::current();
    // Every physical key that is down, with the text it was pressed as: with Shift in between, it is released as
    // another one.
    QHash<int, QString> pressedKeys_;
    // Those of them that hold channels, in the order pressed.
    QList<int> heldKeys_;
    RelativeDrag drag_;
};
