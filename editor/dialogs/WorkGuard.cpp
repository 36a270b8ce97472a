/*
 * Filters the dialog's events and holds back Escape and closing until the user has agreed to lose
 * the changes. Without changes nothing is asked.
 */
#include "editor/dialogs/WorkGuard.h"

#include "editor/support/Words.h"
#include "support/dialogs/Dialogs.h"

#include <QDialog>
#include <QKeyEvent>

#include <utility>

namespace zephora {

WorkGuard::WorkGuard(QDialog& dialog, std::function<bool()> hasChanges, const QString& dropQuestion)
    : QObject(&dialog), dialog_(dialog), hasChanges_(std::move(hasChanges)), dropQuestion_(dropQuestion)
{
    dialog.installEventFilter(this);
}

bool WorkGuard::eventFilter(QObject*, QEvent* event)
{
    const bool isEscape = event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape;
    // mayDrop() comes last because it can open a question: other events and a dialog that is
    // already hidden must pass without one.
    if ((!isEscape && event->type() != QEvent::Close) || !dialog_.isVisible() || mayDrop()) return false;
    event->ignore();
    return true;
}

bool WorkGuard::mayDrop()
{
    if (!hasChanges_()) return true;
    if (!dropQuestion_.isEmpty())
        return Dialogs::question(&dialog_, getWordText(Word::Warning), dropQuestion_,
                                 QMessageBox::Yes | QMessageBox::No, QMessageBox::No) == QMessageBox::Yes;
    const auto answer = Dialogs::question(&dialog_, getWordText(Word::Warning), getWordText(Word::SaveChangesQuestion),
                                          QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, QMessageBox::Yes);
    // Yes confirms the dialog here, and the result is then false, so that the event that led to
    // the question is swallowed and doesn't reject the dialog as well.
    if (answer == QMessageBox::Yes) dialog_.accept();
    return answer == QMessageBox::No;
}

} // namespace zephora
