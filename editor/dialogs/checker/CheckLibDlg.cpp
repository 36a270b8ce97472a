/*
 * Shows what the library check finds and lets the user switch its rules. runCheck stores the
 * findings of the active document, and fillTree turns them into nodes while the window is visible;
 * showEvent catches up on what came in while it was hidden. The commands don't call runCheck
 * themselves: they go through the channel strip of the active view, which runs the check.
 */
#include "editor/dialogs/checker/CheckLibDlg.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/CommandMenu.h"
#include "editor/controls/basic/Pictures.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/support/IconFiles.h"
#include "editor/support/Words.h"

#include <QBoxLayout>
#include <QHeaderView>
#include <QPushButton>
#include <QScrollBar>
#include <QTreeWidget>

namespace zephora {
namespace {

constexpr int kLeastHeight = 200;
// Of the main frame: everything down to the channel tiles, and the margin below this window.
constexpr int kAboveAndBelow = 435;

// Ties a menu text to a flag through a member pointer, so that one handler can read and toggle
// every option. peerIndex is the number under which a change is announced. These numbers have gaps
// and don't follow the menu, so they can't be derived from an entry's position.
struct CheckOption
{
    QString text;
    int peerIndex;
    bool CheckOptions::*isOn;
};

// In the order of the menu.
std::vector<CheckOption> checkOptions()
{
    using O = CheckOptions;
    return {
        {getWordText(Word::DefaultPreset), 1, &O::defaultPresetOption},
        {getWordText(Word::MultiPreset), 0, &O::multiPresetOption},
        {"2 presets master", 15, &O::twoPresetsMasterOption},
        {getWordText(Word::SimilarPreset), 2, &O::similarPresetOption},
        {getWordText(Word::EmptyChannel), 3, &O::emptyChannelOption},
        {getWordText(Word::PresetType), 5, &O::presetTypeOption},
        {getWordText(Word::EmptyName), 4, &O::emptyNameOption},
        {getWordText(Word::Rgb), 7, &O::rgbOption},
        {getWordText(Word::Cmy), 8, &O::cmyOption},
        {getWordText(Word::RotationIndexShake), 9, &O::relatedChannelOption},
        {"Micro channel index", 10, &O::microChannelOption},
        {"Undef preset", 12, &O::undefPresetOption},
        {"Target channel", 13, &O::targetChannelOption},
        {"Preset icons", 14, &O::presetIconsOption},
        {"Shutter open preset", 16, &O::shutterOpenOption},
        {"Check beam angle", 11, &O::beamAngleOption},
        {"Linear preset", 19, &O::linearPresetOption},
    };
}

// Adds the details by recursion, to any depth; the parent item owns the new nodes. The node is
// returned so that the caller can give it an icon.
QTreeWidgetItem* addNode(QTreeWidgetItem& parent, const Finding& finding)
{
    auto* node = new QTreeWidgetItem(&parent, {finding.text});
    for (const Finding& detail : finding.details)
        addNode(*node, detail);
    return node;
}

} // namespace

CheckLibDlg::CheckLibDlg(EditorContext& context, QWidget* parent)
    : QDialog(parent), context_(context), tree_(new QTreeWidget)
{
    // These three rules start switched off, whatever CheckOptions sets by default.
    scanner_.multiPresetOption = scanner_.similarPresetOption = scanner_.shutterOpenOption = false;
    context_.libraryChecker = this;

    tree_->setHeaderHidden(true);
    tree_->setUniformRowHeights(true);
    tree_->header()->setStretchLastSection(false);
    tree_->header()->setSectionResizeMode(QHeaderView::ResizeToContents);

    auto* buttons = new QHBoxLayout;
    const auto addButton = [&](const char* text, auto action) {
        auto* button = new QPushButton(untranslatedText(text));
        connect(button, &QPushButton::clicked, this, action);
        buttons->addWidget(button);
        return button;
    };
    addButton("Option", &CheckLibDlg::OnOption);
    addButton("Check", &CheckLibDlg::OnCheck);
    addButton("Correct", &CheckLibDlg::correct);
    // Hides the window and leaves the object alive, since it goes on serving as the context's
    // checker.
    QPushButton* const ok = addButton("OK", &QWidget::hide);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(tree_);
    layout->addLayout(buttons);
    // Waits until addLayout has made the button a child of the dialog, because Qt looks for the
    // parent dialog when it records the default button.
    ok->setDefault(true);
    resize(380, 436);
}

CheckLibDlg::~CheckLibDlg()
{
    // If another checker has entered itself meanwhile, its entry must stay.
    if (context_.libraryChecker == this) context_.libraryChecker = nullptr;
}

bool CheckLibDlg::runCheck(const DocumentBase& document, CMode& mode, int modeIndex)
{
    std::vector<Finding> findings = findInMode(mode, scanner_, document.library.beamOpening);
    // Read here because the findings are moved away below.
    const bool passed = findings.empty();
    // The errors of the channels are already updated at this point, so another document gets its
    // marks and its result without disturbing the list on show.
    if (&document != context_.activeDocument()) return passed;

    findings_ = std::move(findings);
    modeIndex_ = modeIndex;
    setWindowTitle(document.title());
    if (isVisible()) fillTree();
    return passed;
}

void CheckLibDlg::showEvent(QShowEvent* event)
{
    fillTree();
    // At first in the lower right corner, and no higher than leaves the tiles in sight that it reports on.
    if (parentWidget() && !testAttribute(Qt::WA_Moved)) {
        // With the starting height of 436, a main frame 900 high leaves 465, so the window keeps
        // its 436. At 800 it shrinks to 365. At 600 only 165 would be left, and the lower limit of
        // 200 applies.
        resize(width(), qBound(kLeastHeight, parentWidget()->height() - kAboveAndBelow, height()));
        // move() sets WA_Moved, so later showings skip this block and keep the position that the
        // user chose.
        move(parentWidget()->geometry().bottomRight() - rect().bottomRight() - QPoint(30, 60));
    }
    QDialog::showEvent(event);
}

void CheckLibDlg::OnOption()
{
    showOptionMenu(mapToGlobal(rect().center()));
}

void CheckLibDlg::OnCheck()
{
    forgetIconProbes(); // a missing icon may have been copied into place
    refreshActiveCheck();
}

void CheckLibDlg::fillTree()
{
    // modeIndex_ counts from 0, so index 2 reads "Mode 3". The new nodes are built apart from the
    // tree and put in together once the old ones are cleared.
    auto* root = new QTreeWidgetItem({QString("Mode %1").arg(modeIndex_ + 1)});
    const QIcon errorMark = editorIcon("marks/error");
    for (const Finding& finding : findings_)
        addNode(*root, finding)->setIcon(0, errorMark);
    if (findings_.empty()) addNode(*root, {getWordText(Word::NoErrorDetected)})->setIcon(0, editorIcon("marks/tick"));

    // The user works down a long list, and every edit runs the check again.
    const int scrolled = tree_->verticalScrollBar()->value();
    tree_->clear();
    tree_->addTopLevelItem(root);
    expandAllFindings(expanded_);
    // Comes after the expansion, since a scroll bar limits its value to its range, and that
    // depends on which nodes are open.
    tree_->verticalScrollBar()->setValue(scrolled);
}

void CheckLibDlg::expandAllFindings(bool expanded)
{
    // Remembered for fillTree, which replaces all nodes and has to restore this state. Collapsing
    // still leaves the findings under the mode in view and closes only their details.
    expanded_ = expanded;
    if (expanded)
        tree_->expandAll();
    else
        tree_->expandToDepth(0);
}

void CheckLibDlg::refreshActiveCheck()
{
    if (const ActiveView* const view = context_.getActiveView()) view->channelStrip()->refreshLibrary();
}

void CheckLibDlg::correct()
{
    if (const ActiveView* const view = context_.getActiveView()) scanner_.correct(*view->channelStrip());
}

// Doesn't emit checkOptionChanged, unlike the menu, so a change that came from the peer isn't
// announced back to it.
void CheckLibDlg::setOptionByIndex(int index, bool value)
{
    scanner_.setOptionByIndex(index, value);
    refreshActiveCheck();
}

void CheckLibDlg::showOptionMenu(const QPoint& globalCentre)
{
    // The menu comes back after each option, so that several can be switched in a row.
    for (bool again = true; std::exchange(again, false);) {
        // Built anew on each pass, so that the check marks show the current options. Only an
        // option's handler sets again; expanding, closing or dismissing the menu ends the loop.
        CommandMenu menu(this);
        menu.add(getWordText(expanded_ ? Word::CollapseAll : Word::ExpandAll), [&] { expandAllFindings(!expanded_); });
        menu.addSeparator();
        for (const CheckOption& option : checkOptions()) {
            // The option is copied into the handler, because the vector it comes from is gone by
            // the time exec() runs the handler.
            menu.addChecked(option.text, scanner_.*option.isOn, [&, option] {
                // Toggled first, so that the new check and the signal both use the new value.
                scanner_.*option.isOn ^= true;
                refreshActiveCheck();
                emit context_.checkOptionChanged(option.peerIndex, scanner_.*option.isOn);
                again = true;
            });
        }
        menu.addSeparator();
        menu.add(getWordText(Word::Close), [] {});
        // Centres the menu on the given point: one of 200 x 300 opens 99 pixels to the left of it
        // and 149 above.
        menu.exec(globalCentre - QRect({}, menu.sizeHint()).center());
    }
}

} // namespace zephora
