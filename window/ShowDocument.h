// The show as a document: new, open, save, the question before something is lost, the title's file name and the recent
// files. It belongs to the main window. A file is read into a show that nobody sees and takes its place only when it is
// whole; the document counts as saved when the bytes are on the disk, and not before. GUI thread only.
#pragma once

#include "Core/file/ShowFile.h"

#include <QObject>
#include <QString>
#include <QStringList>

#include <functional>

class QWidget;

class ShowDocument : public QObject
{
    Q_OBJECT

public:
    static constexpr int kRecentFiles = 5;

    // The window is the parent of the dialogs.
    explicit ShowDocument(QWidget* window);

    void newFile();
    void open();
    // Asks about the present show, then opens the file.
    void openRecent(const QString& fileName);
    // The newest of the recent files, without a question; a new show when there is none or it doesn't open.
    void openLastShow();
    bool save();
    bool saveAs();
    // Whether the audience would notice its end: it plays in the Live tab.
    static bool isPlaying();
    // False when the user wants to stay with the present show, or when saving it failed.
    bool maybeSave();
    // What else would be lost with the present show: the question returns false if the user wants to keep it.
    void setFurtherQuestion(std::function<bool()> question) { furtherQuestion_ = std::move(question); }
    // Reads the bytes of a show that has no file here, as an interface keeps them. False leaves the present show.
    bool loadShowData(const QByteArray& data);

    // Empty for a show without a file.
    QString currentFile() const { return currentFile_; }
    void setCurrentFile(const QString& fileName);
    // What the title names: the file, or the name that every new show has.
    QString displayName() const;
    bool isModified() const { return modified_; }
    void setModified(bool modified);
    // After a change that no undo takes back: the show is to be saved, wherever the undo stack stands.
    void markChanged();

    static QStringList recentFiles();

signals:
    // The show is about to be written or given up: what the user is still entering belongs to it.
    void entriesNeeded();
    void titleChanged();
    // Also after a further change of a modified show, which a file that is being written may not have.
    void modifiedChanged(bool modified);
    void recentFilesChanged();
    // Another show has taken the old one's place.
    void replaced();

private:
    bool mayLoseChanges();
    bool mayStopPlaying();
    bool loadFile(const QString& fileName);
    // The file is empty for a show that comes from elsewhere.
    bool replaceShow(const std::function<ShowFile::Loaded()>& load, const QString& fileName);
    // Asks before it replaces what somebody else has saved there, unless the user has just chosen the file.
    bool saveFile(const QString& fileName, bool isChosen);
    void openAndRemember(const QString& fileName);
    void rememberFile(const QString& fileName);
    void forgetFile(const QString& fileName);
    void reportUnreadable(const QString& fileName);

    QWidget* window_;
    std::function<bool()> furtherQuestion_ = [] { return true; };
    QString currentFile_;
    // Of what was read from it or written to it last. A write that fails may leave the old content or the new one.
    QList<QByteArray> fileMarks_;
    bool modified_ = false;
};
