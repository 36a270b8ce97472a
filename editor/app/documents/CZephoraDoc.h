// One open library: reads it in either format, checks it and saves it. It tells the user what goes wrong. Owned by
// its CChildFrame.
#pragma once

#include "editor/context/DocumentBase.h"
#include "editor/formats/TextLosses.h"

#include <QHash>

#include <functional>

namespace zephora {

class CZephoraView;
class EditorContext;

class CZephoraDoc : public DocumentBase
{
    Q_OBJECT

public:
    explicit CZephoraDoc(EditorContext& context) : context_(context) {}

    // The view holds the modes that are saved.
    void setView(CZephoraView* view) { view_ = view; }

    // Reads the file and takes its path. `parent` is the window over which a message stands.
    bool OnOpenDocument(const QString& path, QWidget* parent);

    // Saves under the document's path, and asks for one if it has none.
    bool DoFileSave() { return DoSave(pathName()); }
    // Saves to the path and takes it. If it is empty, asks for a name and makes that fit for a library.
    bool DoSave(const QString& path);
    // Checks the library and writes it to exactly that path, and to one more file for each further mode of a ".zfl".
    bool OnSaveDocument(const QString& path);
    // What the view shows now is what the file holds.
    void markUnchanged();
    // Offers to save unsaved changes, unless they were taken back; under another name if the file has got a new content
    // that must stay. Returns false if the document has to stay open.
    bool SaveModified(bool underNewName = false);

    // Asks the user about what the library lacks, then takes the view's modes into it. False cancels the save.
    bool buildLibraryFromEditor();

    bool saveForUpload() override;

    // Whether somebody else has put another content into the document's file.
    bool isFileReplaced() const { return hasNewContent(pathName()); }

    // Whether another document has the file; set by the owner of the documents.
    std::function<bool(const QString& path)> isOpenElsewhere = [](const QString&) { return false; };

    // The properties dialog of a new library opens when its window is first activated.
    bool showPropertiesOnActivate = false;

signals:
    // The library was saved under its path.
    void saved();

private:
    struct OutputFile
    {
        QString path;
        QByteArray content;
    };

    // Of all that a save would write.
    QByteArray markOfContent() const;
    // The files that a save under that path writes.
    QStringList filesOf(const QString& path) const;
    // Asks before it replaces what this document hasn't written. About `agreed` the user was asked already.
    bool mayWrite(const QStringList& files, const QString& agreed = {});
    bool mayReplace(const QString& file);
    bool hasNewContent(const QString& file) const;
    QString promptForName();
    QString completeName(const QString& path);
    bool storeToFile(const QString& path);
    bool storeAsZfl(const QString& path);
    // Asks about what the modes lose as text, about each loss once. With a path that is about to be saved, the user can
    // choose the newer format instead, and the path becomes that of the other file.
    bool acceptsTextLosses(QString* path = nullptr);
    bool storeAsZfl2(const QString& path);
    // The server keeps both formats.
    bool writeTextCopies(const QString& path, const char* lineEnd);
    // One text file for each mode; none, after a message, if a mode doesn't fit the format.
    QVector<OutputFile> modesAsZfl(const QStringList& paths);
    bool write(const OutputFile& file);
    bool writeMainFile(const OutputFile& file);
    bool writeModeFiles(const QVector<OutputFile>& files);
    void readStamps(const QString& path);
    void showError(const QString& text);

    EditorContext& context_;
    CZephoraView* view_ = nullptr;
    // Paths, and marks of the contents that were read or written last. A write that fails may leave the old content or
    // the new one.
    QMultiHash<QString, QByteArray> ownFiles_;
    QByteArray unchangedMark_; // of the content without unsaved changes
    TextLosses acceptedLosses_;
};

} // namespace zephora
