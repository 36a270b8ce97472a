// The application-wide rule for a number that is typed in the list of a combo box: it finds its own entry. Both
// programs install it.
#pragma once

#include <QElapsedTimer>
#include <QObject>

class NumberFilter : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    QString typed_;
    QElapsedTimer sinceLastKey_;
    const QObject* searched_ = nullptr; // only to be compared
    int rowBefore_ = -1;                // current when the search began
};
