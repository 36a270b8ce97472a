// What the controls and dialogs of the editor share, and their way to the active document. CZephoraApp owns the one of
// the program; a test makes its own. It outlives every control. GUI thread only.
//
// The application folder is applicationFolder(), and what was copied is in copiedObjects().
#pragma once

#include "editor/context/ActiveView.h"
#include "editor/context/Catalogues.h"
#include "editor/context/DocumentBase.h"
#include "editor/context/DragState.h"
#include "editor/context/Login.h"
#include "editor/context/Settings.h"
#include "editor/controls/basic/GestureListener.h"

namespace zephora {

class CheckLibDlg;

class EditorContext : public QObject, private GestureListener
{
    Q_OBJECT

public:
    // Null while no document is open.
    ActiveView* getActiveView() const { return activeView_; }
    void setActiveView(ActiveView* view) { activeView_ = view; }
    DocumentBase* activeDocument() const;

    // Without an active document these do nothing, or return 0 or false.
    void setActiveDocModified(bool modified = true);
    int getActiveBeamOpening() const;
    // Ends an open in-place edit. A press that did so does nothing else.
    bool commitPendingEdits();

    // Drops what is being dragged. Every control calls this from the release of the left button, with a point of its
    // own. Returns whether there was anything. A drag whose release never comes just ends.
    bool endDrag(DragSource source, const QPoint& point);

    Settings settings;
    Catalogues catalogues;
    DragState drag;
    Login login;
    CheckLibDlg* libraryChecker = nullptr; // owned by the main frame

signals:
    // Requests of a control to the main frame.
    void goboEditorRequested();
    // The file has got a new content: it is shown once the current event has been handled.
    void fileReplaced(const QString& path);
    // Any library file may have.
    void libraryReplaced();

    // A document's files were sent to the library server, or fetched from it.
    void serverStateChanged(zephora::DocumentBase* document);

    // The user changed an option of the library checker; the peer program is told.
    void checkOptionChanged(int index, bool on);
    // The gobo catalogue was read again: positions in it may have shifted.
    void gobosReloaded();

private:
    void onGestureEnd() override { drag.letGo(); }

    ActiveView* activeView_ = nullptr;
};

} // namespace zephora
