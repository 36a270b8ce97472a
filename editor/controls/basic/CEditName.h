// The box in which a name or a number is typed in place, over a tile. It refuses characters that the library formats
// can't hold, with a warning.
#pragma once

#include <QLineEdit>
#include <QTimer>

namespace zephora {

class CEditName : public QLineEdit
{
    Q_OBJECT

public:
    explicit CEditName(QWidget* parent = nullptr);

    // In place of setFont, which the program's style sheet overrules.
    void useFont(const QFont& font);
    // Shows the box over a rectangle of its parent, with the text selected and the focus in it.
    void open(const QRect& place, const QString& text);
    // Whether another text stands there than the one it was opened with. If not, its owner changes nothing.
    bool isChanged() const { return text() != openedText_; }

    static bool isAuthorized(QChar character);

signals:
    // The owner ends the edit. Tab sends this, too, and so does Escape, after it has put the former text back. Losing
    // the focus sends nothing, so an edit can't end twice.
    void enterPressed();

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    bool focusNextPrevChild(bool next) override;

private:
    void warn();

    QString openedText_;
    QTimer refusal_; // of a composed letter
};

} // namespace zephora
