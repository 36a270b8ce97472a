// The open documents, each in a tab: creates, opens, activates and closes them, and keeps the recent files. It is the
// central widget of the main frame.
#pragma once

#include "editor/app/documents/RecentFiles.h"

#include <QTabWidget>

#include <memory>

namespace zephora {

class CChildFrame;
class CZephoraDoc;
class EditorContext;

class CMultiDocManager : public QTabWidget
{
    Q_OBJECT

public:
    static constexpr int kMostDocuments = 10;

    explicit CMultiDocManager(EditorContext& context, QWidget* parent = nullptr);
    ~CMultiDocManager() override;

    // These return null, after a message, if there is no document.
    CZephoraDoc* OnFileNew();
    // A file that is already open is only activated.
    CZephoraDoc* OpenDocumentFile(const QString& path);
    // Ends at the first for which there is no room.
    void openFiles(const QStringList& paths);
    // For a file that has new content. If it is open, it is read again, after a question about unsaved changes.
    void openReplacedFile(const QString& path);
    // The same for all open files that somebody has replaced.
    void openReplacedFiles();
    // Asks for the file.
    void onFileOpen();

    // These ask about unsaved changes, and return false if the user keeps a document open.
    bool closeWindow(CChildFrame& window);
    bool saveAllModified();

    // Null without a document.
    CChildFrame* activeWindow() const;
    QVector<CChildFrame*> windows() const;
    // Steps through the tabs, and around at their ends.
    void activateNext(int step);

    RecentFiles& recentFiles() { return recentFiles_; }

signals:
    // Another document is active, or the name or the modified flag of one has changed.
    void activeDocumentChanged();
    // A document was opened or saved.
    void fileUsed(zephora::CZephoraDoc* document);

private:
    CChildFrame* windowOfFile(const QString& path) const;
    bool hasRoom();
    CChildFrame& addWindow(std::unique_ptr<CZephoraDoc> document);
    void onCurrentChanged();
    void updateTab(CChildFrame& window);
    void noteFileUsed(CZephoraDoc& document);

    EditorContext& context_;
    RecentFiles recentFiles_;
    // The first new document is the empty one of the start: it asks for no properties.
    bool firstNewDocumentPending_ = true;
};

} // namespace zephora
