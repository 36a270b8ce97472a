// A line edit for a value that is rather typed anew than corrected: the first click marks all of it, so that what is
// typed takes its place. The next click sets the cursor.
#pragma once

#include <QLineEdit>

class MarkedLineEdit : public QLineEdit
{
public:
    using QLineEdit::QLineEdit;

    // Shows a value. It is new to the user, who may be here already.
    void setValue(const QString& text);

protected:
    void focusInEvent(QFocusEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    bool isFirstClick_ = false;
};
