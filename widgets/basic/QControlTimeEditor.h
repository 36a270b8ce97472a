// The entry of a duration: typed in a short form ("75", "5.4", "1:05:4") or stepped by minutes, seconds and playback
// ticks with small buttons that repeat faster and faster while held. GUI thread.
#pragma once

#include "Core/show/ORVTime.h"
#include "support/MarkedLineEdit.h"

#include <QTimer>
#include <QWidget>

class QButtonGroup;

// The line edit of the time editor. The application's key filter knows the class by its name and leaves it the keys.
class QControlTimeEditorText : public MarkedLineEdit
{
    Q_OBJECT

public:
    using MarkedLineEdit::MarkedLineEdit;

signals:
    // Before the line edit itself handles the event and reports that editing is finished.
    void focusOut(QFocusEvent* event);

protected:
    void focusOutEvent(QFocusEvent* event) override;
};

class QControlTimeEditor : public QWidget
{
    Q_OBJECT

public:
    QControlTimeEditor(QWidget* parent, const ORVTime& min, const ORVTime& max);
    ~QControlTimeEditor() override;

    // Takes the time, kept between the minimum and the maximum, and shows it.
    void setTime(const QTime& time);
    // What is entered, whether the user has confirmed it or not.
    QTime time();
    // Whether the user has entered a time, be it the one that was there.
    bool wasEdited();
    void setFocusAndSelectAll();

signals:
    void timeChanged(QTime time);
    // The user confirms the entry: by Return, or by leaving an editor whose entry was changed.
    void validate();

protected:
    bool event(QEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private slots:
    void buttonGroupPressed(int id);
    void buttonGroupReleased(int id);
    void onTextChanged();
    void onValidate();
    void timerSpinButtons();
    void timeEditTextFocusOut(QFocusEvent* event);

private:
    void parseText();
    void confirm();
    void step(int id);

    QTimer repeatTimer_;
    int repeats_ = 0;
    int heldButton_ = -1;
    bool wasEdited_ = false;
    // The entry was changed by the user and not confirmed since.
    bool unconfirmed_ = false;
    ORVTime time_;
    ORVTime min_;
    ORVTime max_;
    QControlTimeEditorText* text_;
    QButtonGroup* buttons_;
};
