/*
 * Moves shows between the disk and the running program and settles first what would be lost.
 * Opening and loading both go through replaceShow, which swaps the show only after reading has
 * succeeded, then resets the file name and the modified flag. Saving goes through saveFile, which
 * writes a snapshot and compares SHA-1 marks in fileMarks_ to notice that the file on disk has
 * changed since. The modified flag and the undo stack's clean state are kept in step by
 * markChanged and the end of saveFile.
 */
#include "window/ShowDocument.h"

#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/QORVGlobalIni.h"
#include "app/UserOptions.h"
#include "support/QtTralex.h"
#include "support/TerminationSignals.h"
#include "support/dialogs/BusyDialog.h"
#include "support/dialogs/Dialogs.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFileInfo>
#include <QUndoStack>

namespace {

constexpr char kRecentFilesKey[] = "files/recentFileList";
constexpr char kUntitled[] = "show.kwm";
constexpr char kSuffix[] = "kwm";

QString fileFilter()
{
    return QtTralex::tr("kwm Files (*.kwm)");
}

// The list is ordered newest first, so trimming from the end drops the oldest: a sixth file pushes
// out the one opened longest ago.
void storeRecentFiles(QStringList files)
{
    while (files.size() > ShowDocument::kRecentFiles)
        files.removeLast();
    QORVGlobalIni().setValue(kRecentFilesKey, files);
}

// The lock covers only the copying; turning the snapshot into bytes and writing them happens
// later, without it.
ShowSnapshot takeSnapshot()
{
    const QORVTimerLocker locker("ShowDocument::saveFile ");
    return theApp()->currentShow()->TakeSnapshot();
}

// A fingerprint to compare contents by, so that the whole file need not be kept in memory.
QByteArray markOf(const QByteArray& content)
{
    return QCryptographicHash::hash(content, QCryptographicHash::Sha1);
}

// Empty if the file can't be read.
QByteArray markOfFile(const QString& fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? markOf(file.readAll()) : QByteArray();
}

// Override cursors form a stack, so each one set must be restored once; the destructor does this
// on every way out of the scope.
class WaitCursor
{
public:
    WaitCursor() { QApplication::setOverrideCursor(Qt::WaitCursor); }
    ~WaitCursor() { QApplication::restoreOverrideCursor(); }
};

} // namespace

ShowDocument::ShowDocument(QWidget* window) : QObject(window), window_(window) {}

void ShowDocument::newFile()
{
    if (!maybeSave()) return;
    theApp()->replaceShow(ShowFile::createNew());
    setCurrentFile({});
    emit replaced();
}

void ShowDocument::open()
{
    if (!maybeSave()) return;
    const QString fileName =
        Dialogs::openFileName(window_, QtTralex::tr("Open kwm file"), QDir::homePath(), fileFilter());
    if (!fileName.isEmpty()) openAndRemember(fileName);
}

void ShowDocument::openRecent(const QString& fileName)
{
    if (maybeSave()) openAndRemember(fileName);
}

void ShowDocument::openAndRemember(const QString& fileName)
{
    if (loadFile(fileName))
        rememberFile(fileName);
    else
        forgetFile(fileName);
}

// Asks nothing as long as the file loads. When it fails, the start option is switched off, and
// newFile does ask about the present show.
void ShowDocument::openLastShow()
{
    const QStringList files = recentFiles();
    if (!files.isEmpty() && loadFile(files.first())) return;
    UserOptions::current().StartWithLastShow = false;
    newFile();
}

bool ShowDocument::loadFile(const QString& fileName)
{
    QByteArray mark;
    const auto read = [&] {
        // Marked before it is read: if the file changes between the two steps, the mark is the
        // older one and the next save asks instead of overwriting.
        mark = markOfFile(fileName);
        return ShowFile::read(fileName);
    };
    if (!replaceShow(read, fileName)) {
        reportUnreadable(fileName);
        return false;
    }
    fileMarks_ = {mark};
    return true;
}

bool ShowDocument::loadShowData(const QByteArray& data)
{
    return replaceShow([&] { return ShowFile::load(data); }, {});
}

bool ShowDocument::replaceShow(const std::function<ShowFile::Loaded()>& load, const QString& fileName)
{
    ShowFile::Loaded loaded;
    BusyDialog(QtTralex::tr("Loading file ..."), window_).run([&] { loaded = load(); });
    if (!loaded.show) return false;

    // Done before the swap, so the show already has a current scene when it becomes the present
    // one.
    if (CORVScene* first = loaded.show->GetScene(0)) loaded.show->SetCurrentScene(first);
    theApp()->replaceShow(std::move(loaded.show));
    // What is left of a damaged show must not take the place of a file that somebody may still mend.
    setCurrentFile(loaded.damaged ? QString() : fileName);
    // Must follow setCurrentFile, which clears the modified flag.
    if (loaded.damaged) markChanged();
    emit replaced();
    if (loaded.damaged)
        theApp()->tell([this] {
            Dialogs::warning(
                window_, QtTralex::tr("Warning"),
                QtTralex::tr("The file is damaged. The show holds what could be read; save it under another name."));
        });
    return true;
}

void ShowDocument::reportUnreadable(const QString& fileName)
{
    theApp()->tell([this, fileName] {
        Dialogs::critical(
            window_, QtTralex::tr("Could not open file"),
            QtTralex::tr("Could not open file %1.\nYou probably have no permissions to read this file or the file is "
                         "corrupted.\n Please make sure to have at least read permissions to the file and try again.")
                .arg(fileName));
    });
}

bool ShowDocument::save()
{
    return currentFile_.isEmpty() ? saveAs() : saveFile(currentFile_, false);
}

bool ShowDocument::saveAs()
{
    const QString path = currentFile_.isEmpty() ? QDir::home().filePath(kUntitled) : currentFile_;
    const QString fileName = Dialogs::saveFileName(window_, QtTralex::tr("Save kwm file"), path, fileFilter(), kSuffix);
    return !fileName.isEmpty() && saveFile(fileName, true);
}

// Returns true only once the file is written. The user's pending entries are applied before the
// snapshot, so they get into the file and don't count as changes made during saving.
bool ShowDocument::saveFile(const QString& fileName, bool isChosen)
{
    emit entriesNeeded();
    bool saved = false;
    bool changed = false;
    bool isForeign = false;
    QByteArray mark;
    {
        const WaitCursor cursor;
        const ShowSnapshot snapshot = takeSnapshot();
        // A MIDI device, say, goes on setting levels, which the file doesn't have.
        QObject saving;
        const auto noteChange = [&changed] { changed = true; };
        connect(theApp()->undoStack(), &QUndoStack::indexChanged, &saving, noteChange);
        connect(this, &ShowDocument::modifiedChanged, &saving, noteChange);
        BusyDialog("Saving file ...", window_).run([&] {
            // A chosen file gets an empty mark and is never foreign. Neither is a missing or
            // unreadable one, so the write is simply tried.
            const QByteArray present = isChosen ? QByteArray() : markOfFile(fileName);
            isForeign = !present.isEmpty() && !fileMarks_.contains(present);
            QByteArray text;
            if (isForeign || !snapshot.Write(text)) return;
            const QByteArray data = ShowFile::scramble(std::move(text));
            mark = markOf(data);
            saved = ShowFile::write(fileName, data);
        });
    }
    if (isForeign) {
        const QString title = QCoreApplication::applicationName();
        // The second call passes true and therefore can't come back here, so the question is asked
        // at most once.
        return Dialogs::mayReplaceChanged(window_, title, fileName) && saveFile(fileName, true);
    }
    if (!saved) {
        // The failed write may have put the new bytes there after all; with their mark added, the
        // next try doesn't take them for somebody else's.
        if (fileName == currentFile_) fileMarks_ += mark;
        Dialogs::warning(window_, QtTralex::tr("An error occurred"), QtTralex::tr("Save File error"));
        return false;
    }
    setCurrentFile(fileName);
    fileMarks_ = {mark};
    rememberFile(fileName);
    // setCurrentFile has just cleared the flag. A change that came after the snapshot isn't in the
    // file, so the show has to count as modified again.
    if (changed)
        markChanged();
    else
        theApp()->undoStack()->setClean();
    return true;
}

bool ShowDocument::maybeSave()
{
    // The further question comes only after the first has been settled, so by then the show may
    // already have been saved.
    return mayLoseChanges() && furtherQuestion_();
}

bool ShowDocument::mayLoseChanges()
{
    emit entriesNeeded();
    if (!modified_) return mayStopPlaying();
    // While a scene plays, Cancel is the default, so a stray Enter doesn't end it. This question
    // then stands for the one in mayStopPlaying as well.
    const QMessageBox::StandardButton answer = Dialogs::question(
        window_, QCoreApplication::applicationName(),
        QtTralex::tr("The document has been modified.\n") + QtTralex::tr("Do you wish to save changes ?"),
        QMessageBox::Save | QMessageBox::No | QMessageBox::Cancel,
        isPlaying() ? QMessageBox::Cancel : QMessageBox::Save);
    if (answer == QMessageBox::Save) return save();
    // With No the show goes on being modified until another one really takes its place.
    return answer == QMessageBox::No;
}

bool ShowDocument::isPlaying()
{
    const CORVShow* show = theApp()->currentShow();
    return show && show->IsPlaying() && show->GetMode() == LiveTab;
}

// In Live, Ctrl is also held for other reasons than Ctrl+N or Ctrl+Q.
bool ShowDocument::mayStopPlaying()
{
    if (!isPlaying() || TerminationSignals::isEnding()) return true;
    // In a new show nothing is seen on the stage.
    if (currentFile_.isEmpty() && theApp()->currentShow()->GetNbUsedChannel() == 0) return true;
    const QString text = QtTralex::tr("The scene that is playing will stop.") + '\n' + QtTralex::tr("Continue anyway?");
    return Dialogs::question(window_, QCoreApplication::applicationName(), text, QMessageBox::Yes | QMessageBox::No,
                             QMessageBox::No) == QMessageBox::Yes;
}

// Leaves fileMarks_ alone: loadFile and saveFile set the new mark after this call.
void ShowDocument::setCurrentFile(const QString& fileName)
{
    currentFile_ = fileName;
    setModified(false);
    emit titleChanged();
}

QString ShowDocument::displayName() const
{
    return currentFile_.isEmpty() ? QString(kUntitled) : QFileInfo(currentFile_).fileName();
}

// Emits even if the value stays the same; saveFile relies on that to notice a further change of a
// show already modified.
void ShowDocument::setModified(bool modified)
{
    modified_ = modified;
    emit modifiedChanged(modified);
}

// Without resetClean, undoing back to the last saved step would make the stack report a clean
// state again.
void ShowDocument::markChanged()
{
    theApp()->undoStack()->resetClean();
    setModified(true);
}

QStringList ShowDocument::recentFiles()
{
    return QORVGlobalIni().value(kRecentFilesKey).toStringList();
}

// Removing before prepending keeps each name once: with A, B, C in the list, opening C gives C, A,
// B.
void ShowDocument::rememberFile(const QString& fileName)
{
    QStringList files = recentFiles();
    files.removeAll(fileName);
    files.prepend(fileName);
    storeRecentFiles(files);
    emit recentFilesChanged();
}

void ShowDocument::forgetFile(const QString& fileName)
{
    QStringList files = recentFiles();
    files.removeAll(fileName);
    storeRecentFiles(files);
    emit recentFilesChanged();
}
