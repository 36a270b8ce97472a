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
    for (;;) {
        destination = Dialogs::existingFolder(parent, getWordText(Word::SelectDestinationFolder), applicationFolder());
        if (destination.isEmpty()) return false;
        if (isUsableDestination(source, destination)) return true;
        Dialogs::warning(parent, getWordText(Word::Warning), getWordText(Word::ChooseDifferentFolder));
    }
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
    if (!toZfl2 && Dialogs::exec(options) != QDialog::Accepted) return;

    QStringList skipped;
    {
        const WaitCursor wait;
        CSplashScreenEx splash(oem);
        splash.showSplashAtOnce();
        skipped = toZfl2 ? convertTreeToZfl2(source, destination)
                         : convertTreeToZfl(source, destination, options.colorExport());
    }
    QString text = getWordText(Word::ConversionTerminated);
    if (!skipped.isEmpty()) {
        constexpr int kMostNames = 20; // that fit a screen
        text += '\n' + QtTralex::tr("Files that could not be converted: %1").arg(skipped.size()) + '\n' +
                skipped.mid(0, kMostNames).join('\n');
        if (skipped.size() > kMostNames) text += "\n...";
    }
    Dialogs::information(parent, getWordText(Word::FoldersConversion), text);
}

} // namespace zephora
