// The application object: starts the editor, owns its context and its main frame, and takes the requests of other
// programs. One exists, in main, for as long as the QApplication.
#pragma once

#include "editor/app/desktop/CMyWinAppEx.h"
#include "editor/app/desktop/PeerLink.h"
#include "editor/context/EditorContext.h"
#include "support/CLivery.h"

#include <functional>

namespace zephora {

class CMainFrame;

class CZephoraApp : public CMyWinAppEx
{
    Q_OBJECT

public:
    static constexpr char kInstanceId[] = "{ZEPHORA-2008}";

    CZephoraApp();
    ~CZephoraApp() override;

    // Returns true when the window is shown and the event loop should run; false when there is nothing more to do.
    bool InitInstance(const CommandLine& commandLine);
    // After the event loop: writes the settings and tells the peer program.
    void ExitInstance();

    EditorContext& context() { return context_; }
    const CLivery& oem() const { return oem_; }
    // Null before InitInstance.
    CMainFrame* mainFrame() const { return frame_.get(); }

protected:
    void OnInstanceMessage(const QString& fileName) override;

private:
    void initOem();
    void createMainFrame();
    bool processShellCommand(const CommandLine& commandLine);
    void connectPeer();
    void bringToFront();

    CLivery oem_;
    EditorContext context_;
    std::unique_ptr<CMainFrame> frame_;
    PeerLink peer_;
};

} // namespace zephora
