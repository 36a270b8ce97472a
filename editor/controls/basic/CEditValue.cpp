#include "editor/controls/basic/CEditValue.h"

#include "editor/controls/basic/CBitmapSliderZeph.h"

#include <QKeyEvent>
#include <QRegularExpression>

#include <algorithm>

namespace zephora {

void CEditValue::commit()
{
    if (!isModified()) return;
    setModified(false);
    if (!slider) return;
    const auto number = readNumber(text());
    // The signal also makes the owner write a proper text again.
    slider->moveTo(number ? qRound(qMax(0.0, qMin<double>(*number, maxValue)) * step) + offset : slider->getPos());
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
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        commit();
    else
        QLineEdit::keyPressEvent(event);
}

void CEditValue::focusOutEvent(QFocusEvent* event)
{
    if (event->reason() != Qt::PopupFocusReason) commit();
    QLineEdit::focusOutEvent(event);
}

} // namespace zephora
