#include "editor/controls/basic/CEditName.h"

#include "editor/support/Words.h"
#include "support/dialogs/Dialogs.h"

#include <QKeyEvent>

#include <algorithm>

namespace zephora {
namespace {

bool isControl(QChar character)
{
    return character.category() == QChar::Other_Control;
}

bool isRefused(const QString& typed)
{
    return std::any_of(typed.begin(), typed.end(),
                       [](QChar c) { return !isControl(c) && !CEditName::isAuthorized(c); });
}

} // namespace

CEditName::CEditName(QWidget* parent) : QLineEdit(parent)
{
    // A name that is pasted from a manual often brings a line break or a tab along.
    connect(this, &QLineEdit::textEdited, this, [this](const QString& text) {
        if (std::any_of(text.begin(), text.end(), isControl)) setText(text.simplified());
    });
    refusal_.setSingleShot(true);
    connect(&refusal_, &QTimer::timeout, this, [this] {
        // Half an accent also arrives when the box is left, where it does no harm.
        if (hasFocus()) warn();
    });
}

void CEditName::useFont(const QFont& font)
{
    setStyleSheet(QString("zephora--CEditName { font: %1 %2px \"%3\"; }")
                      .arg(font.bold() ? "bold" : "normal", QString::number(font.pixelSize()), font.family()));
}

void CEditName::open(const QRect& place, const QString& text)
{
    setGeometry(place);
    setText(text);
    openedText_ = this->text();
    selectAll();
    show();
    raise();
    setFocus();
}

bool CEditName::isAuthorized(QChar character)
{
    // The two signs are the bytes 135 and 137 of the files' code page.
    static const QString kSigns = QStringLiteral("-_ .\u2021\u2030");
    return (character.unicode() < 128 && character.isLetterOrNumber()) || kSigns.contains(character);
}

void CEditName::keyPressEvent(QKeyEvent* event)
{
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    const bool ctrlHeld = event->modifiers().testFlag(Qt::ControlModifier);
    if (event->key() == Qt::Key_Escape) {
        setText(openedText_);
        emit enterPressed();
    } else if (isEnter) {
        if (!ctrlHeld) emit enterPressed();
    } else if (!ctrlHeld && isRefused(event->text())) {
        warn();
    } else {
        QLineEdit::keyPressEvent(event);
    }
}

// Letters composed with a dead key arrive here.
void CEditName::inputMethodEvent(QInputMethodEvent* event)
{
    if (isRefused(event->commitString())) {
        event->setCommitString({});
        // Not now: when the focus goes to the warning during this event, ibus sends the letter again, without end.
        refusal_.start();
    }
    QLineEdit::inputMethodEvent(event);
}

bool CEditName::focusNextPrevChild(bool)
{
    emit enterPressed();
    return true;
}

void CEditName::warn()
{
    Dialogs::warning(this, getWordText(Word::AuthorizedCharacter), getWordText(Word::AuthorizedCharactersText));
}

} // namespace zephora
