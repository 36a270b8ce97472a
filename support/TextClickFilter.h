// The application-wide rule for a click into a text field: a hand that trembles selects nothing, and takes nothing away
// from the word or number that its double-click has selected. Both programs install it.
#pragma once

#include <QObject>

class TextClickFilter : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    bool isTrembling_ = false;
    int pressedAt_ = 0;
};
