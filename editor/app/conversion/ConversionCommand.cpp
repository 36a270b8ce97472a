/*
 * Runs a folder conversion from the first question to the closing message. Cancelling any dialog
 * before the work starts returns without converting anything. The choices pick one of two tree
 * conversions, whose report of skipped and incomplete files becomes the text of the message.
 */
#include "editor/app/conversion/ConversionCommand.h"

#include "editor/app/CSplashScreenEx.h"
#include "editor/app/conversion/ChoiceDialogs.h"
#include "editor/app/conversion/FolderConversion.h"
#include "editor/controls/basic/WaitCursor.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/Words.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

namespace zephora {
namespace {

bool chooseConversionFolders(QWidget* parent, QString& source, QString& destination)
{
    source = Dialogs::existingFolder(parent, getWordText(Word::SelectSourceFolder), applicationFolder());
    if (source.isEmpty()) return false;
    // An unusable destination brings a warning and the same question again; only a usable folder
    // or a cancelled dialog ends the loop.
    for (;;) {
        destination = Dialogs::existingFolder(parent, getWordText(Word::SelectDestinationFolder), applicationFolder());
        if (destination.isEmpty()) return false;
        if (isUsableDestination(source, destination)) return true;
        Dialogs::warning(parent, getWordText(Word::Warning), getWordText(Word::ChooseDifferentFolder));
    }
}

QString listed(const QString& heading, const QStringList& files)
{
    constexpr int kMostNames = 10; // two lists fit a screen
    if (files.isEmpty()) return {};
    // With 12 files the heading says 12, ten names follow, and "..." stands for the other two. An
    // empty list gives no text at all, so its heading is missing too.
    const QString text = "\n\n" + heading.arg(files.size()) + '\n' + files.mid(0, kMostNames).join('\n');
    return files.size() > kMostNames ? text + "\n..." : text;
}

} // namespace

void runFolderConversion(QWidget* parent, const CLivery& oem)
{
    CConvertDlg choice(parent);
    QString source;
    QString destination;
    if (Dialogs::exec(choice) != QDialog::Accepted || !chooseConversionFolders(parent, source, destination)) return;
    const bool toZfl2 = choice.direction() == CConvertDlg::Direction::ToZfl2;
    CSaveAsModeDlg options(parent);
    // Colours are a question only on the way to the older format; in the other direction the
    // dialog is never shown and its answer never read.
    if (!toZfl2 && Dialogs::exec(options) != QDialog::Accepted) return;

    ConversionReport report;
    {
        // The block ends the wait cursor and the splash screen before the message opens, so
        // neither lies over a dialog that waits for the user.
        const WaitCursor wait;
        CSplashScreenEx splash(oem);
        splash.showSplashAtOnce();
        report = toZfl2 ? convertTreeToZfl2(source, destination)
                        : convertTreeToZfl(source, destination, options.colorExport());
    }
    Dialogs::information(parent, getWordText(Word::FoldersConversion),
                         getWordText(Word::ConversionTerminated) +
                             listed(QtTralex::tr("Files that could not be converted: %1"), report.skipped) +
                             listed(QtTralex::tr("Files of which only a part was converted: %1"), report.incomplete));
}

} // namespace zephora
