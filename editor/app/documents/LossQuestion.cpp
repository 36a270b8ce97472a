/*
 * Turns the losses of a text export into one message and the pressed button into a LossAnswer.
 * Saving in the newer format is offered, and made the default, only if the caller passes a name
 * for that file; otherwise Cancel is the default.
 */
#include "editor/app/documents/LossQuestion.h"

#include "editor/formats/TextLosses.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QPushButton>

namespace zephora {
namespace {

QString shortened(const QStringList& names, const QString& separator = ", ")
{
    constexpr int kMostNames = 9;
    const QString text = names.mid(0, kMostNames).join(separator);
    // The number is the total: of 12 names, nine are shown, followed by " ... (12)".
    return names.size() <= kMostNames ? text : text + QString(" ... (%1)").arg(names.size());
}

QString describe(const TextLosses& losses)
{
    QStringList lines;
    QStringList properties;
    for (const TextLosses::Loss& loss : losses.losses) {
        // Losses without names are gathered into a single line after the others.
        if (loss.names.isEmpty())
            properties += getWordText(loss.what);
        else
            lines += getWordText(loss.what) + ": " + shortened(loss.names);
    }
    if (!properties.isEmpty()) lines += properties.join(", ");

    QStringList paragraphs;
    if (!lines.isEmpty())
        paragraphs += QtTralex::tr("In this format the library would lose:") + "\n- " + lines.join("\n- ");
    if (!losses.changedNames.isEmpty())
        paragraphs += QtTralex::tr("This format replaces commas and square brackets in these names:") + '\n' +
                      shortened(losses.changedNames, "\n");
    return paragraphs.join("\n\n");
}

} // namespace

LossAnswer askAboutLosses(QWidget* parent, const TextLosses& losses, const QString& zfl2Name)
{
    QMessageBox box(QMessageBox::Warning, getWordText(Word::Warning), describe(losses),
                    QMessageBox::No | QMessageBox::Cancel, parent);
    // Keeps names from the library from being read as markup.
    box.setTextFormat(Qt::PlainText);
    box.button(QMessageBox::No)->setText(QtTralex::tr("Save all the same"));
    box.setDefaultButton(QMessageBox::Cancel);
    if (!zfl2Name.isEmpty()) {
        box.addButton(QMessageBox::Yes)->setText(QtTralex::tr("Save as %1").arg(zfl2Name).replace('&', "&&"));
        box.setDefaultButton(QMessageBox::Yes);
    }
    const int answer = Dialogs::exec(box);
    if (answer == QMessageBox::Yes) return LossAnswer::SaveAsZfl2;
    // An answer other than the two buttons for saving counts as Cancel.
    return answer == QMessageBox::No ? LossAnswer::SaveAnyway : LossAnswer::Cancel;
}

} // namespace zephora
