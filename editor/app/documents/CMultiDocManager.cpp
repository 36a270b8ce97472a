/*
 * Holds the open documents as tab pages and keeps one tab per file. A document is read before it
 * gets a window, so a failed open leaves the tabs as they were; addWindow then connects it, shows
 * it and fills its view from the library. Each change of the current tab commits the open edit and
 * moves the context's active view. Looking up a window by file serves both opening, where it finds
 * the tab to activate, and saving, where it tells a document that another one has its target.
 */
#include "editor/app/documents/CMultiDocManager.h"

#include "editor/app/CZephoraView.h"
#include "editor/app/documents/CChildFrame.h"
#include "editor/app/documents/CMyFileDialog.h"
#include "editor/app/documents/CZephoraDoc.h"
#include "editor/context/EditorContext.h"
#include "editor/support/Words.h"
#include "support/dialogs/Dialogs.h"

#include <QDir>
#include <QTabBar>

#include <filesystem>
#include <utility>

namespace zephora {
namespace {

// A file can have several paths: through links, or in another letter case on a memory stick.
bool isSameFile(const QString& first, const QString& second)
{
    const auto native = [](const QString& path) {
        return std::filesystem::path(QFile::encodeName(path).toStdString());
    };
    // With an error code, equivalent returns false for a path that doesn't exist instead of
    // throwing, and the comparison of the path texts below decides.
    std::error_code notFound;
    if (std::filesystem::equivalent(native(first), native(second), notFound)) return true;
    // One that was deleted meanwhile still belongs to its document.
    const auto clean = [](const QString& path) { return QDir::cleanPath(QFileInfo(path).absoluteFilePath()); };
    return clean(first) == clean(second);
}

} // namespace

CMultiDocManager::CMultiDocManager(EditorContext& context, QWidget* parent) : QTabWidget(parent), context_(context)
{
    setDocumentMode(true);
    setTabsClosable(true);
    setMovable(true);
    tabBar()->setObjectName("documents");
    tabBar()->setExpanding(false);
    tabBar()->setFocusPolicy(Qt::NoFocus);
    connect(this, &QTabWidget::currentChanged, this, &CMultiDocManager::onCurrentChanged);
    // windows() lists the pages in tab order, also after the user has moved tabs, so the index of
    // the tab fits the list.
    connect(this, &QTabWidget::tabCloseRequested, this, [this](int index) { closeWindow(*windows()[index]); });
}

// By then the members of this class are gone, and onCurrentChanged would still use them.
CMultiDocManager::~CMultiDocManager()
{
    // The pages are removed one by one as the base class deletes them.
    disconnect();
}

CZephoraDoc* CMultiDocManager::OnFileNew()
{
    if (!hasRoom()) return nullptr;
    CChildFrame& window = addWindow(std::make_unique<CZephoraDoc>(context_));
    // The exchange yields true for the first document, so its flag becomes false, and false for
    // later ones, so theirs becomes true. The flag must be set before OnMDIActivate reads it.
    window.document().showPropertiesOnActivate = !std::exchange(firstNewDocumentPending_, false);
    window.OnMDIActivate();
    return &window.document();
}

CZephoraDoc* CMultiDocManager::OpenDocumentFile(const QString& path)
{
    // Comes before the check for room, so an open file can still be activated when all ten tabs
    // are taken.
    if (CChildFrame* window = windowOfFile(path)) {
        setCurrentWidget(window);
        return &window->document();
    }

    auto document = std::make_unique<CZephoraDoc>(context_);
    if (!hasRoom() || !document->OnOpenDocument(path, this)) return nullptr;
    CZephoraDoc& opened = addWindow(std::move(document)).document();
    noteFileUsed(opened);
    return &opened;
}

void CMultiDocManager::openFiles(const QStringList& paths)
{
    // A file that can't be read is skipped while there is room. With nine tabs open and three new
    // files, the first fills the tenth tab, the second brings the warning and ends the loop, and
    // the third isn't tried.
    for (const QString& path : paths)
        if (!OpenDocumentFile(path) && count() == kMostDocuments) return;
}

void CMultiDocManager::openReplacedFile(const QString& path)
{
    // Looked up before the file is opened, since afterwards a window would be found in either
    // case. Null means that OpenDocumentFile has just read the new content, or has failed and
    // returned null; the check of the window then ends the method before the document is used.
    CChildFrame* const window = windowOfFile(path);
    CZephoraDoc* const document = OpenDocumentFile(path);
    // Read in place: the dialog that has replaced the file may be bound to the document.
    if (!window || !document->SaveModified(true) || !document->OnOpenDocument(path, this)) return;
    // The view must show the new library before markUnchanged, which computes its mark from the
    // view's modes.
    window->view().reloadDocument();
    document->markUnchanged();
    noteFileUsed(*document);
}

void CMultiDocManager::openReplacedFiles()
{
    QWidget* const active = currentWidget();
    // Each file that is read again becomes the current tab, so the earlier one is restored at the
    // end. A document without a path never counts as replaced, because an empty path names no
    // existing file.
    for (CChildFrame* window : windows())
        if (window->document().isFileReplaced()) openReplacedFile(window->document().pathName());
    setCurrentWidget(active);
}

void CMultiDocManager::onFileOpen()
{
    CMyFileDialog dialog(this, context_.settings, QFileDialog::AcceptOpen);
    const QString path = Dialogs::chooseFile(dialog);
    if (!path.isEmpty()) OpenDocumentFile(path);
}

bool CMultiDocManager::closeWindow(CChildFrame& window)
{
    if (window.document().IsModified()) setCurrentWidget(&window);
    if (!window.document().SaveModified()) return false;
    // removeTab doesn't delete the page. It comes first so that onCurrentChanged can leave the
    // view while that still exists.
    removeTab(indexOf(&window));
    delete &window;
    return true;
}

bool CMultiDocManager::saveAllModified()
{
    // Comes before the loop so that IsModified can take an edit into account that was still open.
    context_.commitPendingEdits();
    for (CChildFrame* window : windows()) {
        if (!window->document().IsModified()) continue;
        setCurrentWidget(window);
        if (!window->document().SaveModified()) return false;
    }
    return true;
}

CChildFrame* CMultiDocManager::activeWindow() const
{
    // The cast holds because addWindow, which adds the pages, adds nothing but CChildFrame.
    return static_cast<CChildFrame*>(currentWidget());
}

QVector<CChildFrame*> CMultiDocManager::windows() const
{
    QVector<CChildFrame*> pages;
    for (int i = 0; i < count(); ++i)
        pages += static_cast<CChildFrame*>(widget(i));
    return pages;
}

void CMultiDocManager::activateNext(int step)
{
    // Adding the count keeps the sum from going negative: with three tabs, a step of -1 from the
    // first gives (0 - 1 + 3) % 3 = 2, the last.
    if (count() > 0) setCurrentIndex((currentIndex() + step + count()) % count());
}

CChildFrame* CMultiDocManager::windowOfFile(const QString& path) const
{
    for (CChildFrame* window : windows()) {
        const QString& opened = window->document().pathName();
        if (!opened.isEmpty() && isSameFile(opened, path)) return window;
    }
    return nullptr;
}

bool CMultiDocManager::hasRoom()
{
    if (count() < kMostDocuments) return true;
    Dialogs::warning(this, getWordText(Word::Warning), QString("Nb profiles max = %1").arg(kMostDocuments));
    return false;
}

CChildFrame& CMultiDocManager::addWindow(std::unique_ptr<CZephoraDoc> document)
{
    auto* window = new CChildFrame(context_, std::move(document));
    CZephoraDoc& shown = window->document();
    connect(&shown, &CZephoraDoc::stateChanged, this, [this, window] { updateTab(*window); });
    // The document's own window is left out, or saving under its present name would be refused.
    shown.isOpenElsewhere = [this, window](const QString& path) {
        const CChildFrame* const other = windowOfFile(path);
        return other && other != window;
    };
    connect(&shown, &CZephoraDoc::saved, this, [this, &shown] { noteFileUsed(shown); });
    // Its controls reach the document through the active view.
    setCurrentIndex(addTab(window, {}));
    window->view().reloadDocument();
    shown.markUnchanged();
    // The tab was added without a text, so it gets its title here.
    updateTab(*window);
    return *window;
}

void CMultiDocManager::onCurrentChanged()
{
    // An open edit belongs to the document that is being left.
    context_.commitPendingEdits();
    CChildFrame* window = activeWindow();
    // Null after the last tab has closed, so the context keeps no pointer to a deleted view.
    context_.setActiveView(window ? &window->view() : nullptr);
    if (window) window->view().refreshAll();
    emit activeDocumentChanged();
}

void CMultiDocManager::updateTab(CChildFrame& window)
{
    const CZephoraDoc& document = window.document();
    const int index = indexOf(&window);
    // A single ampersand in a tab's text marks a shortcut key and wouldn't be shown, so it is
    // doubled.
    setTabText(index, document.title().replace('&', "&&") + (document.IsModified() ? " *" : ""));
    const QString tip = document.pathName().isEmpty() ? document.title() : document.pathName();
    // Qt wraps rich text in a tool tip unless its style forbids it, which would break long paths.
    // The path is escaped so that its characters aren't read as markup.
    setTabToolTip(index, "<p style='white-space:pre'>" + tip.toHtmlEscaped() + "</p>");
    emit activeDocumentChanged();
}

void CMultiDocManager::noteFileUsed(CZephoraDoc& document)
{
    recentFiles_.add(document.pathName());
    emit fileUsed(&document);
}

} // namespace zephora
