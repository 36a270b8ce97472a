// A user's hand on a real pointer and keyboard. QTest sends a release to the widget that was pressed, and presses and
// releases in the same instant; here the window system decides who gets what, the button is held for a tenth of a
// second, and the pointer slips meanwhile.
//
// What the hand does is written down as a script. It runs on a thread of its own, so that it goes on while the program
// waits in a menu or a dialog. All it wants to know about widgets it asks through `see`.
#pragma once

#include <QPoint>
#include <QStringList>
#include <QWidget>

#include <functional>

class Hand
{
public:
    // The way that the pointer moves while a button is held for a click.
    static constexpr QPoint kSlip{1, 2};

    // Handles events until the script has ended. Menus and dialogs that are still open then are closed.
    static void run(const std::function<void(Hand&)>& script);

    // Runs `question` in the GUI thread and returns its answer.
    template <class Question>
    auto see(Question question)
    {
        decltype(question()) answer{};
        callInGui([&] { answer = question(); });
        return answer;
    }
    // Returns whether the condition comes true within a few seconds.
    bool waitUntil(const std::function<bool()>& condition);
    // Waits until the window system and the program have done what the hand has caused.
    void pause(int milliseconds = 200);

    QPoint at(const QWidget& widget, const QPoint& point);
    QPoint at(const QWidget& widget);

    // Points are those of the screen.
    void moveTo(const QPoint& point);
    void press(Qt::MouseButton button = Qt::LeftButton);
    void release(Qt::MouseButton button = Qt::LeftButton);
    void click(const QPoint& point, Qt::MouseButton button = Qt::LeftButton, const QPoint& slip = kSlip);
    void doubleClick(const QPoint& point, const QPoint& slip = kSlip);
    // A double-click that still holds the button.
    void doublePress(const QPoint& point);
    void drag(const QPoint& from, const QPoint& to);
    // Two short pulls, one right after the other, as one aims finely. Qt calls the second press a double-click.
    void pullTwice(const QPoint& from, const QPoint& way);

    // Over what is under the pointer; positive is away from the user.
    void turnWheel(int notches);

    void type(const QString& text);
    // A key by its X name, with modifiers before it: "Escape", "ctrl+a".
    void key(const QString& name);
    // Long enough for the key to repeat itself.
    void holdKey(const QString& name);
    void pressKey(const QString& name);
    void releaseKey(const QString& name);

private:
    Hand() = default;

    static void callInGui(const std::function<void()>& function);
    static void act(const QStringList& actions);
};
