#include "support/TextClickFilter.h"

#include <QLineEdit>
#include <QMouseEvent>

namespace {

// How far a hand slips while it clicks. It is less than a letter, so that a single one can still be selected.
constexpr int kSlip = 3; // pixels

} // namespace

bool TextClickFilter::eventFilter(QObject* object, QEvent* event)
{
    if (!qobject_cast<QLineEdit*>(object)) return false;
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        isTrembling_ = true;
        pressedAt_ = static_cast<QMouseEvent*>(event)->x();
        return false;
    case QEvent::MouseButtonRelease:
        isTrembling_ = false;
        return false;
    case QEvent::MouseMove:
        isTrembling_ = isTrembling_ && qAbs(static_cast<QMouseEvent*>(event)->x() - pressedAt_) <= kSlip;
        return isTrembling_;
    default:
        return false;
    }
}
