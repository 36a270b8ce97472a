#include "editor/controls/basic/CEditValue.h"

#include "editor/controls/basic/CBitmapSliderZeph.h"
#include "editor/dialogs/Refusals.h"

#include <QKeyEvent>
#include <QRegularExpression>

#include <algorithm>

namespace zephora {

void CEditValue::commit()
{
    if (!isModified() || !slider) return;
    const auto number = readNumber(text());
    const bool isPossible = number && *number >= 0 && *number <= maxValue;
    restoreText();
    // The signal also makes the owner write a proper text again.
    if (number) slider->moveTo(qRound(qBound<double>(0, *number, maxValue) * step) + offset);
    if (!isPossible) showLimits(*this, 0, maxValue);
}

void CEditValue::restoreText()
{
    while (isUndoAvailable())
        undo();
    setModified(false);
}

void CEditValue::commitAll(QWidget& parent)
{
    for (CEditValue* box : parent.findChildren<CEditValue*>())
        box->commit();
}

std::optional<double> CEditValue::readNumber(const QString& text)
{
    if (std::none_of(text.begin(), text.end(), [](QChar c) { return c.isDigit(); })) return {};
    static const QRegularExpression number(R"(^\s*[-+]?\d*[.,]?\d*)");
    return number.match(text).captured().replace(',', '.').toDouble();
}

void CEditValue::keyPressEvent(QKeyEvent* event)
{
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isEnter && isModified())
        commit();
    else if (event->key() == Qt::Key_Escape && isModified())
        restoreText();
    else
        QLineEdit::keyPressEvent(event);
}

void CEditValue::focusInEvent(QFocusEvent* event)
{
    QLineEdit::focusInEvent(event);
    if (event->reason() == Qt::ActiveWindowFocusReason && !isModified()) selectAll();
}

void CEditValue::focusOutEvent(QFocusEvent* event)
{
    if (event->reason() != Qt::PopupFocusReason) commit();
    QLineEdit::focusOutEvent(event);
}

} // namespace zephora
