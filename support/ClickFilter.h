// The application-wide rules for a hand that trembles, or clicks twice where once is enough. Both programs install it.
//
// - What a press opens, such as a menu, ignores its release, unless the pointer has clearly been moved meanwhile: drawn
//   to an entry, for example.
// - The second press of a double-click does nothing in a window that the first one has opened or uncovered: it would
//   hit what lies there now, such as a fader. Beside an open menu, the first press only closes it, and the second one
//   counts as the first.
// - A double-click on a button that deletes something deletes it once, and not what takes its place; on one that opens
//   and closes a window, it does one of both. Everywhere else each press counts, however quick they follow each other.
// - A list selects and drags only when the pointer has clearly been moved, not when a press slips into the next row.
// - In a text field, a hand that trembles selects nothing, and takes nothing away from the word or number that its
//   double-click has selected. It moves no slider and no splitter either.
// - A slider that is held when its window becomes smaller, and moves away under the hand, stands still.
// - What is held when the scale or the arrangement of the screens changes stands still until the next press.
// - While one button is held, another one opens no menu, which would take the release of what is being dragged, and
//   drops nothing.
#pragma once

#include <QEvent>
#include <QObject>
#include <QPoint>
#include <QPointer>
#include <QWidget>

class QMouseEvent;

class ClickFilter : public QObject
{
public:
    using QObject::QObject;

    // Makes a double-click on this button count as one click.
    static void countOnce(QWidget* button);

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    // Events reach a window first, then the widget in it.
    bool filterWindow(QObject* window, const QMouseEvent& event);
    bool filterWidget(QWidget& widget, const QMouseEvent& event);

    QPointer<QObject> pressedWindow_; // under the pointer
    QPointer<QWidget> openedWindow_;  // the last one that opened since the press
    QPoint pressPoint_;
    QRect windowAtPress_;
    QRect screensAtPress_;
    bool isTaken_ = false;     // the last press went to an open menu
    bool isFirstHere_ = false; // the press before only closed a menu, so this one counts as the first
    bool isStray_ = false;     // the press that is held hit what the first one opened or uncovered
    bool isTrembling_ = false; // the pointer has not clearly been moved since
    bool isCarrying_ = false;  // something is dragged out of a widget
    bool isSlipping_ = false;  // it is still within a few pixels of the press
};
