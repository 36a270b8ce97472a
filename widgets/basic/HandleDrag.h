// A handle under the mouse. A press that trembles is a click: the handle moves only once the mouse has gone the
// system's drag distance. It then starts from where it is and catches up on the way, so that nothing jumps. Nor does it
// when the control moves under the hand, since its window becomes smaller.
#pragma once

#include <QApplication>
#include <QPointF>
#include <QWidget>

#include <optional>

class HandleDrag
{
public:
    // For small controls that are made for fine movements.
    static constexpr int kShortDistance = 3;

    // Whether a dialog or menu is open. It gets the release of what was being dragged. "Waiting command..." doesn't: it
    // would hold up only the window of its parent, and has none.
    static bool isReleaseLost()
    {
        const QWidget* dialog = QApplication::activeModalWidget();
        const bool holdsUp = dialog && (dialog->parentWidget() || dialog->windowModality() == Qt::ApplicationModal);
        return holdsUp || QApplication::activePopupWidget();
    }

    // With the control whose coordinates are used; without one they are the screen's.
    explicit HandleDrag(const QWidget* control = nullptr) : control_(control) {}

    void begin(const QPointF& mouse, const QPointF& handle, int distance = QApplication::startDragDistance());
    // Where the handle belongs now; nothing while the press is still a click.
    std::optional<QPointF> move(const QPointF& position);

private:
    QPoint controlOnScreen() const { return control_ ? control_->mapToGlobal({}) : QPoint(); }

    const QWidget* control_;
    QPoint controlAtPress_;
    QPointF mouse_;
    QPointF lag_; // from the handle to the mouse
    int distance_ = 0;
    bool isMoving_ = false;
};
