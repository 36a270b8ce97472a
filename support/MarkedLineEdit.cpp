#include "support/MarkedLineEdit.h"

#include <QFocusEvent>

#include <utility>

void MarkedLineEdit::setValue(const QString& text)
{
    setText(text);
    if (hasFocus()) selectAll();
    isFirstClick_ = true;
}

void MarkedLineEdit::focusInEvent(QFocusEvent* event)
{
    QLineEdit::focusInEvent(event);
    if (event->reason() != Qt::MouseFocusReason) return;
    isFirstClick_ = true;
    selectAll();
}

void MarkedLineEdit::mouseReleaseEvent(QMouseEvent* event)
{
    QLineEdit::mouseReleaseEvent(event);
    // The press has set the cursor. What was dragged over stays marked, and what is being typed may be corrected.
    if (std::exchange(isFirstClick_, false) && !hasSelectedText() && !isModified()) selectAll();
}
