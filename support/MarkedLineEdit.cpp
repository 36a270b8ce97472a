#include "support/MarkedLineEdit.h"

#include <QFocusEvent>

#include <utility>

void MarkedLineEdit::focusInEvent(QFocusEvent* event)
{
    QLineEdit::focusInEvent(event);
    isFirstClick_ = event->reason() == Qt::MouseFocusReason;
    if (isFirstClick_) selectAll();
}

void MarkedLineEdit::mouseReleaseEvent(QMouseEvent* event)
{
    QLineEdit::mouseReleaseEvent(event);
    // The press has set the cursor. What was dragged over stays marked.
    if (std::exchange(isFirstClick_, false) && !hasSelectedText()) selectAll();
}
