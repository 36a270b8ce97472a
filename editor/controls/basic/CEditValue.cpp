#include "editor/controls/basic/CEditValue.h"

#include "editor/controls/basic/CBitmapSliderZeph.h"
#include "editor/dialogs/Refusals.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPushButton>
#include <QRegularExpression>
#include <QTimer>

namespace zephora {

bool CEditValue::commit()
{
    if (!isModified() || !slider) return true;
    const auto number = readNumber(text());
    restoreText();
    if (!number) {
        // After the press that has taken the focus away: the message would keep its release.
        const auto refuse = [this] { refuseNumber(window(), 0, maxValue); };
        QMetaObject::invokeMethod(this, refuse, Qt::QueuedConnection);
        return false;
    }
    // The signal also makes the owner write a proper text again.
    slider->moveTo(qRound(qBound<double>(0, *number, maxValue) * step) + offset);
    if (*number >= 0 && *number <= maxValue) return true;
    QTimer::singleShot(0, this, [this, highest = maxValue] { tellLimits(highest); });
    return false;
}

void CEditValue::tellLimits(int highest)
{
    constexpr int kReleaseCheck = 50; // milliseconds
    if (QApplication::mouseButtons())
        // The press that has left the box counts, and its release would close the hint.
        QTimer::singleShot(kReleaseCheck, this, [=] { tellLimits(highest); });
    else if (qobject_cast<QPushButton*>(QApplication::focusWidget()))
        refuseNumber(window(), 0, highest); // OK was clicked, and a hint would go with the next movement of the mouse
    else
        showLimits(*this, 0, highest);
}

void CEditValue::restoreText()
{
    while (isUndoAvailable())
        undo();
    setModified(false);
}

bool CEditValue::commitAll(QWidget& parent)
{
    bool areNumbers = true;
    for (CEditValue* box : parent.findChildren<CEditValue*>())
        areNumbers = box->commit() && areNumbers;
    return areNumbers;
}

std::optional<double> CEditValue::readNumber(const QString& text)
{
    // What follows is the unit, which may be "k (x1K)" but holds no second number.
    static const QRegularExpression number(R"(^\s*([-+]?\d*[.,]?\d+)[.,]?(?!.*(?<![a-zA-Z])\d))");
    const QRegularExpressionMatch match = number.match(text);
    if (!match.hasMatch()) return {};
    return match.captured(1).replace(',', '.').toDouble();
}

// Without the unit, which Qt would take for a word of its own.
void CEditValue::mouseDoubleClickEvent(QMouseEvent* event)
{
    QLineEdit::mouseDoubleClickEvent(event);
    static const QRegularExpression number(R"([-+]?\d+([.,]\d+)?)");
    const QRegularExpressionMatch match = number.match(text());
    if (match.hasMatch()) setSelection(match.capturedStart(), match.capturedLength());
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
    // Whoever looks something up in another window finds the entry as it was left.
    const bool comesBack = event->reason() == Qt::PopupFocusReason || event->reason() == Qt::ActiveWindowFocusReason;
    // OK takes the entry, and Cancel drops it.
    const bool isLeftForButton = qobject_cast<QPushButton*>(QApplication::focusWidget());
    if (!comesBack && !isLeftForButton) commit();
    QLineEdit::focusOutEvent(event);
}

} // namespace zephora
