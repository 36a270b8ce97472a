#include "support/dialogs/KeyboardReturn.h"

#include <QApplication>
#include <QTimer>
#include <QWindow>

namespace {

// What is asked for before the window manager has decided is lost, and on a busy computer it takes its time.
constexpr int kInterval = 100; // milliseconds
constexpr int kLooks = 10;

// Looks for a while after a dialog whether the main window has the keyboard in place of its tool window.
class Watch : public QObject
{
public:
    explicit Watch(QWidget& toolWindow)
        : QObject(&toolWindow), toolWindow_(toolWindow), mainWindow_(toolWindow.parentWidget()->window())
    {
        mainWindow_->windowHandle()->installEventFilter(this);
        connect(&timer_, &QTimer::timeout, this, &Watch::look);
        timer_.start(kInterval);
    }

    bool eventFilter(QObject*, QEvent* event) override
    {
        // The user has chosen the main window.
        if (event->type() == QEvent::MouseButtonPress) mainWindow_ = nullptr;
        return false;
    }

    // The tool window, as long as it waits for the keyboard.
    QWidget* windowInUse() const
    {
        QWidget* const active = QApplication::activeWindow();
        return !active || active == mainWindow_ ? &toolWindow_ : active;
    }

private:
    void look()
    {
        const QWidget* const active = QApplication::activeWindow();
        if (active && active == mainWindow_ && toolWindow_.isVisible()) toolWindow_.activateWindow();
        if (++looks_ == kLooks || windowInUse() != &toolWindow_) deleteLater();
    }

    QWidget& toolWindow_;
    QWidget* mainWindow_;
    QTimer timer_;
    int looks_ = 0;
};

QPointer<Watch> watch;

} // namespace

// One dialog may follow another.
KeyboardReturn::KeyboardReturn() : window_(watch ? watch->windowInUse() : QApplication::activeWindow())
{
    delete watch;
}

KeyboardReturn::~KeyboardReturn()
{
    delete watch;
    if (window_ && window_->windowType() == Qt::Tool && window_->parentWidget()) watch = new Watch(*window_);
}
