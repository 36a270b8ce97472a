// Gives the texts that Qt itself shows (buttons of message boxes, the file dialog, the menu of a text field) in the
// language of the program's own. A program installs one before its first window. Any thread may ask it.
#pragma once

#include <QTranslator>

class FrameworkTexts : public QTranslator
{
public:
    FrameworkTexts();

    bool isEmpty() const override { return false; }
    QString translate(const char* context, const char* text, const char* disambiguation, int number) const override;

protected:
    bool eventFilter(QObject* object, QEvent* event) override;
};
