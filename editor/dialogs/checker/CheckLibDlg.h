// The checker window: what the library check finds in one mode, as a tree, with the check's options and the "Correct"
// command. The channel strip runs it after every edit, whether it is shown or not. Modeless; the main frame owns it.
#pragma once

#include "editor/dialogs/checker/CScanner.h"
#include "editor/dialogs/checker/ModeFindings.h"

#include <QDialog>

class QTreeWidget;

namespace zephora {

class CMode;
class DocumentBase;
class EditorContext;

class CheckLibDlg : public QDialog
{
    Q_OBJECT

public:
    // Enters itself as the context's libraryChecker for as long as it lives.
    explicit CheckLibDlg(EditorContext& context, QWidget* parent = nullptr);
    ~CheckLibDlg() override;

    // Checks a mode of a document and records the errors in its channels. Returns whether nothing was found. The
    // window lists the findings of the active document only.
    bool runCheck(const DocumentBase& document, CMode& mode, int modeIndex);
    const std::vector<Finding>& findings() const { return findings_; }

    // These act on the current mode of the active view.
    void refreshActiveCheck();
    void correct();

    // Sets an option by the number that the peer program sends, and checks again.
    void setOptionByIndex(int index, bool value);
    const CheckOptions& options() const { return scanner_; }
    void showOptionMenu(const QPoint& globalCentre);

protected:
    void showEvent(QShowEvent* event) override;

private:
    void OnOption();
    void OnCheck();
    void fillTree();
    void expandAllFindings(bool expanded);

    EditorContext& context_;
    CScanner scanner_;
    QTreeWidget* const tree_;
    std::vector<Finding> findings_;
    int modeIndex_ = 0;
    bool expanded_ = true;
};

} // namespace zephora
