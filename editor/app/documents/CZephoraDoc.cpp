/*
 * Moves a library between its files and the editor, and decides when the user must be asked.
 * Opening parses a file into the library; the view then edits the modes, and they return to the
 * library through exportModes before a save turns it into bytes. Two kinds of content marks steer
 * the questions: those in ownFiles_ tell whether a file still holds what this document read or
 * wrote, and unchangedMark_ tells whether the edits amount to a change. Saving needs a view, and
 * pending edits are committed before anything is compared or exported.
 */
#include "editor/app/documents/CZephoraDoc.h"

#include "editor/app/CZephoraView.h"
#include "editor/app/documents/CMyFileDialog.h"
#include "editor/app/documents/LibraryNames.h"
#include "editor/app/documents/LossQuestion.h"
#include "editor/app/documents/SaveChecks.h"
#include "editor/context/EditorContext.h"
#include "editor/controls/basic/WaitCursor.h"
#include "editor/formats/LibraryFile.h"
#include "editor/formats/ModeContent.h"
#include "editor/formats/TextLibraryFile.h"
#include "editor/support/WholeFile.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QCryptographicHash>

#include <algorithm>

namespace zephora {
namespace {

constexpr char kApplicationTitle[] = "Zephora";

QString stampOf(const QString& path)
{
    return formatTimestamp(QFileInfo(path).lastModified());
}

// The 20 bytes of the hash stand for the whole content, so a later comparison needs no copy of it.
QByteArray markOf(const QByteArray& content)
{
    return QCryptographicHash::hash(content, QCryptographicHash::Sha1);
}

// Explains why writeZfl2002 gave no content for a mode. The channel limit is looked at first; a
// mode within it is reported by its unfit names.
QString whyNoTextLibrary(const CLibZFL& library, int mode)
{
    const int channelCount = library.modeAt(mode)->channelCount();
    if (channelCount > kMostChannels2002)
        return QString("%1: %2 > %3").arg(getWordText(Word::NumberOfChannels)).arg(channelCount).arg(kMostChannels2002);
    return QtTralex::tr("This format lacks letters of these names:") + '\n' + unfitNames2002(library, mode).join('\n');
}

} // namespace

bool CZephoraDoc::OnOpenDocument(const QString& path, QWidget* parent)
{
    const QFileInfo file(path);
    const auto refuse = [parent](const QString& title, const QString& text) {
        Dialogs::warning(parent, title, text);
        return false;
    };
    if (!file.exists()) return refuse(kApplicationTitle, QtTralex::tr("%1 was not found.").arg(path));
    if (!file.isReadable()) return refuse(kApplicationTitle, QtTralex::tr("Access to %1 was denied.").arg(path));
    // Read into a local library, so a file that is refused leaves the document's present one
    // untouched.
    CLibZFL loaded;
    // A folder, or a file whose reading fails, is passed on as empty content for readZfl2 to
    // judge.
    const QByteArray content = file.isFile() ? readFileContent(path).value_or(QByteArray()) : QByteArray();
    if (!readZfl2(loaded, content))
        return refuse(getWordText(Word::Error), getWordText(Word::BadFormat) + '\n' + file.fileName());
    library = std::move(loaded);
    setPathName(file.absoluteFilePath());
    // Replaces all earlier marks: after opening, this is the one file that the document may
    // overwrite without a question.
    ownFiles_ = {{pathName(), markOf(content)}};
    readStamps(pathName());
    return true;
}

bool CZephoraDoc::DoSave(const QString& path)
{
    // Only once, since an impossible value stays open the first time.
    view_->commitPendingEdits();
    // A file that was opened is saved under its own name, whatever that is.
    QString name = path.isEmpty() ? promptForName() : path;
    // promptForName has already called mayWrite for the name it returns, so a given path alone is
    // checked here.
    if (name.isEmpty() || (!path.isEmpty() && !mayWrite(filesOf(name)))) return false;
    if (fileExtensionLower(name) == kZflExtension) {
        // The losses are looked for in the library, so it must hold the view's modes first. The
        // answer may turn the name into that of a ".zfl2" file, so the list of files is made after
        // it.
        view_->exportModes();
        if (!acceptsTextLosses(&name)) return false;
    }

    // Must be noted before the write. If a save under a newly chosen name fails, the files it
    // created are removed, while those that existed before stay.
    QStringList newFiles;
    for (const QString& file : filesOf(name))
        if (!QFileInfo::exists(file)) newFiles += file;
    if (!OnSaveDocument(name)) {
        // Half of a library under a new name is of no use.
        if (path.isEmpty())
            for (const QString& file : newFiles)
                QFile::remove(file);
        return false;
    }
    // The path is taken after success alone, and before the signal, whose receiver reads it from
    // the document.
    setPathName(name);
    emit saved();
    return true;
}

QStringList CZephoraDoc::filesOf(const QString& path) const
{
    // Counts the view's modes, since the library may not have taken them yet. A path without the
    // ".zfl" extension, or a document without a view, counts as one file.
    const bool hasModeFiles = view_ && fileExtensionLower(path) == kZflExtension;
    return modeFileNames(path, hasModeFiles ? view_->editedModes().size() : 1);
}

QString CZephoraDoc::promptForName()
{
    CMyFileDialog dialog(view_, context_.settings, QFileDialog::AcceptSave,
                         pathName().isEmpty() ? title() : pathName());
    // A refused name brings the same dialog back; an empty choice ends the loop and cancels the
    // save.
    for (;;) {
        const QString chosen = Dialogs::chooseFile(dialog);
        if (chosen.isEmpty()) return {};
        const QString name = completeName(chosen);
        if (!name.isEmpty() && mayWrite(filesOf(name), name)) return name;
    }
}

bool CZephoraDoc::mayWrite(const QStringList& files, const QString& agreed)
{
    // Stops at the first file that is refused. The check for other tabs comes first, so even an
    // agreed name can't pass it.
    return std::all_of(files.begin(), files.end(), [&](const QString& file) {
        if (!isOpenElsewhere(file)) return file == agreed || mayReplace(file);
        // Two documents of one file would overwrite each other.
        Dialogs::warning(view_, getWordText(Word::Warning),
                         QtTralex::tr("%1 is open in another tab.").arg(QFileInfo(file).fileName()));
        return false;
    });
}

bool CZephoraDoc::mayReplace(const QString& file)
{
    // For a file this document has read or written, the question comes only if the content has
    // changed since.
    if (!ownFiles_.contains(file)) return Dialogs::mayReplace(view_, getWordText(Word::Warning), file);
    return !hasNewContent(file) || Dialogs::mayReplaceChanged(view_, getWordText(Word::Warning), file);
}

bool CZephoraDoc::hasNewContent(const QString& file) const
{
    // A deleted file holds no new content. The path may have several marks, and a match with one
    // of them is enough.
    return QFileInfo::exists(file) && !ownFiles_.contains(file, markOf(readFileContent(file).value_or(QByteArray())));
}

// Empty if the name became that of another file, which the user wants to keep.
QString CZephoraDoc::completeName(const QString& path)
{
    // With "zfl" as the chosen type, "A&B" becomes "A_and_B" and then "A_and_B.zfl".
    QString name = withAuthorizedName(path);
    if (name != path)
        Dialogs::warning(view_, getWordText(Word::UnauthorizedCharacter),
                         getWordText(Word::FileNameCharactersReplaced));
    name = withLibraryExtension(name, context_.settings);
    // The condition covers both sides of the "or": an unaltered path is returned without a further
    // question here, an altered one after the user agrees to replace that file.
    return name == path || Dialogs::mayReplace(view_, getWordText(Word::Warning), name) ? name : QString();
}

bool CZephoraDoc::OnSaveDocument(const QString& path)
{
    if (!buildLibraryFromEditor() || !storeToFile(path)) return false;
    markUnchanged();
    return true;
}

QByteArray CZephoraDoc::markOfContent() const
{
    // The properties come from the library, the modes from the view, where the edits are. Each
    // mode adds a hash of fixed length, so content can't shift from one mode to the next
    // unnoticed, and their order counts too.
    QByteArray content = propertiesContent(library);
    for (const CZFLMode* mode : view_->editedModes())
        content += markOf(modeContent(*mode));
    return markOf(content);
}

void CZephoraDoc::markUnchanged()
{
    unchangedMark_ = markOfContent();
    SetModifiedFlag(false);
}

bool CZephoraDoc::SaveModified(bool underNewName)
{
    if (view_) view_->commitPendingEdits();
    // The hash is computed only if the flag is set. Edits that were taken back give the old mark
    // again and need no question.
    if (!IsModified() || markOfContent() == unchangedMark_) return true;
    const auto choice = Dialogs::question(view_, kApplicationTitle, QtTralex::tr("Save changes to %1?").arg(title()),
                                          QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, QMessageBox::Yes);
    // "No" lets the caller go on without saving. Cancel and a failed save both return false. An
    // empty path makes DoSave ask for a name.
    return choice == QMessageBox::No || (choice == QMessageBox::Yes && DoSave(underNewName ? QString() : pathName()));
}

bool CZephoraDoc::buildLibraryFromEditor()
{
    if (!view_) return false;
    const SaveObjections objections =
        findSaveObjections(library.fixtureType, view_->editedModes(), view_->beamsNeeded());
    // Unlike the questions below, this can't be overruled.
    if (objections.masterMissing) {
        showError(getWordText(Word::MasterMissing));
        return false;
    }
    // Asked one after another; an answer other than Yes ends the save before the modes are
    // exported.
    for (const Word::Id word : objections.questions) {
        const QString text = getWordText(word) + ". " + getWordText(Word::ContinueAnyway);
        if (Dialogs::question(view_, getWordText(Word::Warning), text, QMessageBox::Yes | QMessageBox::No,
                              QMessageBox::Yes) != QMessageBox::Yes)
            return false;
    }
    view_->exportModes();
    return true;
}

bool CZephoraDoc::storeToFile(const QString& path)
{
    // Set before the library is turned into bytes below.
    library.creator = context_.login.adminLogin.isEmpty() ? QStringLiteral("Unknown") : context_.login.adminLogin;
    if (!(fileExtensionLower(path) == kZflExtension ? storeAsZfl(path) : storeAsZfl2(path))) return false;
    readStamps(path);
    return true;
}

bool CZephoraDoc::storeAsZfl(const QString& path)
{
    // The modes are all converted before the first file is written, so one that doesn't fit the
    // format leaves the files on disk as they were. If the first file fails, the others aren't
    // tried.
    const QVector<OutputFile> files = modesAsZfl(modeFileNames(path, library.modeCount()));
    return !files.isEmpty() && writeMainFile(files.first()) && writeModeFiles(files.mid(1));
}

bool CZephoraDoc::acceptsTextLosses(QString* path)
{
    const TextLosses losses = findTextLosses(library);
    // Nothing is asked if the losses lie within those accepted last. Accepting new ones replaces
    // that set.
    if (losses.isPartOf(acceptedLosses_)) return true;
    // Without a path this stays empty, and the question then offers no other format, so the path
    // is never null where it is assigned below. "Spot.zfl" would become "Spot.zfl2".
    const QString zfl2Path = path ? withoutExtension(*path) + '.' + kZfl2Extension : QString();
    const LossAnswer answer = askAboutLosses(view_, losses, QFileInfo(zfl2Path).fileName());
    if (answer == LossAnswer::Cancel) return false;
    if (answer == LossAnswer::SaveAnyway) {
        acceptedLosses_ = losses;
        return true;
    }
    *path = zfl2Path;
    // The new name hasn't been checked yet, unlike the one it replaces.
    return mayWrite({zfl2Path});
}

bool CZephoraDoc::storeAsZfl2(const QString& path)
{
    const bool isAdministrator = context_.login.isLoggedIn();
    // An incomplete library is still saved; the administrator is merely told.
    if (isAdministrator && !view_->checkAllModes())
        Dialogs::warning(view_, getWordText(Word::Warning), getWordText(Word::ProfileIncomplete));
    if (!writeMainFile({path, writeZfl2(library)})) return false;
    // The library itself is safe whatever happens to these.
    if (isAdministrator) writeTextCopies(path, "\n");
    return true;
}

bool CZephoraDoc::writeTextCopies(const QString& path, const char* lineEnd)
{
    // The names derive from the library's own: "Spot.zfl2" gives "Spot.zfl" as the base for the
    // files of the modes.
    QVector<OutputFile> files =
        modesAsZfl(modeFileNames(withoutExtension(path) + '.' + kZflExtension, library.modeCount()));
    for (OutputFile& file : files)
        file.content.replace('\n', lineEnd);
    return !files.isEmpty() && writeModeFiles(files);
}

bool CZephoraDoc::saveForUpload()
{
    view_->commitPendingEdits();
    // Without changes the main file isn't written again, but the text copies are.
    if (IsModified()) {
        if (!mayWrite({pathName()}) || !buildLibraryFromEditor() || !writeMainFile({pathName(), writeZfl2(library)}))
            return false;
        markUnchanged();
    }
    // Refused losses mean that no copies are written and the result is false, though the library
    // itself may have been saved above.
    const bool areWritten = acceptsTextLosses() && writeTextCopies(pathName(), "\r\n");
    readStamps(pathName());
    return areWritten;
}

QVector<CZephoraDoc::OutputFile> CZephoraDoc::modesAsZfl(const QStringList& paths)
{
    QVector<OutputFile> files;
    for (const QString& path : paths) {
        // The number of files so far is also the index of the mode: the first path gets mode 0,
        // and each append moves on to the next. One failure drops the whole list.
        const auto content = writeZfl2002(library, files.size(), ColorExport::RgbValues);
        if (!content) {
            showError(getWordText(Word::CannotSaveLibrary) + '\n' + path + "\n\n" +
                      whyNoTextLibrary(library, files.size()));
            return {};
        }
        files.append({path, *content});
    }
    return files;
}

bool CZephoraDoc::write(const OutputFile& file)
{
    const WaitCursor wait;
    const bool isWritten = replaceFileContent(file.path, file.content);
    // If the file had mark A and content B is written, success leaves B alone and failure leaves
    // both, so neither outcome looks like somebody else's change.
    if (isWritten) ownFiles_.remove(file.path);
    ownFiles_.insert(file.path, markOf(file.content));
    return isWritten;
}

bool CZephoraDoc::writeMainFile(const OutputFile& file)
{
    if (write(file)) return true;
    showError(getWordText(Word::CannotSaveLibrary) + '\n' + file.path);
    return false;
}

bool CZephoraDoc::writeModeFiles(const QVector<OutputFile>& files)
{
    // Goes on after a failure, so that one message can name all the files that failed.
    QStringList failed;
    for (const OutputFile& file : files)
        if (!write(file)) failed += file.path;
    if (!failed.isEmpty()) showError(getWordText(Word::ErrorInMultipleFiles) + '\n' + failed.join('\n'));
    return failed.isEmpty();
}

void CZephoraDoc::readStamps(const QString& path)
{
    // The given path is used as it is for its own format, which keeps an extension such as ".ZFL2"
    // in its letter case. An extension other than zfl2 counts as the text format.
    const bool isZfl2 = fileExtensionLower(path) == kZfl2Extension;
    zfl2Stamp = stampOf(isZfl2 ? path : withoutExtension(path) + ".zfl2");
    zflStamp = stampOf(isZfl2 ? withoutExtension(path) + ".zfl" : path);
}

void CZephoraDoc::showError(const QString& text)
{
    Dialogs::critical(view_, getWordText(Word::Error), text);
}

} // namespace zephora
