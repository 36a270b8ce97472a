// The box beside a slider in which its value is typed. The owner writes the text when the slider moves; the box moves
// the slider on Enter and when it is left, but only if the user has changed the text; Escape takes that back. Of an
// unchanged text, both keys are the dialog's.
#pragma once

#include <QLineEdit>

#include <optional>

namespace zephora {

class CBitmapSliderZeph;

class CEditValue : public QLineEdit
{
    Q_OBJECT

public:
    explicit CEditValue(QWidget* parent = nullptr) : QLineEdit(parent) {}

    // Moves the slider to round(number x step) + offset. A number that is out of range becomes the nearest possible
    // one, and a text that is no number leaves the slider where it is: the user is told of both, and false is returned.
    bool commit();
    // Commits every value box below a widget. A dialog calls it before it reads its sliders, and stays open for false.
    static bool commitAll(QWidget& parent);

    // The number of a text such as "4.90 Hz" or "2,5"; none of "22 30 %".
    static std::optional<double> readNumber(const QString& text);

    CBitmapSliderZeph* slider = nullptr;
    int maxValue = 0; // larger numbers count as this one
    int step = 1;     // slider positions for each unit
    int offset = 1;   // the slider position of the number 0

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    void tellLimits(int highest);
    void restoreText();
};

} // namespace zephora
