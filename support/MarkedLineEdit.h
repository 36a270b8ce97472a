// A line edit of which the first click marks the whole text, so that what is typed takes its place.
#pragma once

#include <QLineEdit>

class MarkedLineEdit : public QLineEdit
{
public:
    using QLineEdit::QLineEdit;

protected:
    void focusInEvent(QFocusEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    bool isFirstClick_ = false;
};
