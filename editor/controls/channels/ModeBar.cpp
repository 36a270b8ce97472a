/*
 * Connects the mode tabs and the mode buttons with the channel strip, which holds the modes and
 * carries out every action. Input goes from a widget through pressButton or onModeTabChange to the
 * strip, and both first let the strip end a pending edit. The display goes the other way: refresh
 * reads the strip's modes and sets tabs and buttons to match. The tabs stay empty until the first
 * refresh.
 */
#include "editor/controls/channels/ModeBar.h"

#include "editor/controls/basic/PanelTabBar.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/channels/StripButton.h"
#include "editor/model/CopiedObjects.h"
#include "editor/support/Words.h"
#include "support/ClickFilter.h"

#include <QScopedValueRollback>

namespace zephora {

ModeBar::ModeBar(CDrawChannels& strip) : strip_(strip), modeTabs_(new PanelTabBar(&strip))
{
    connect(modeTabs_, &QTabBar::currentChanged, this, &ModeBar::onModeTabChange);
    // In the order of Button, like the tool tips in updateButtonIcons; a new button needs an entry
    // in both.
    const char* const pictures[] = {"marks/addMode", "marks/removeMode", "marks/copyMode", "marks/pasteMode",
                                    "marks/checkIdle"};
    for (int i = 0; i < ButtonCount; ++i) {
        buttons_[i] = new StripButton(&strip);
        buttons_[i]->setPicture(pictures[i], true);
        buttons_[i]->move(15 + i * buttons_[i]->width(), 2);
        // The action runs on the press and doesn't wait for the release.
        connect(buttons_[i], &QAbstractButton::pressed, this, [=] { pressButton(Button(i)); });
    }
    for (const Button button : {DeleteMode, CheckMode})
        ClickFilter::countOnce(buttons_[button]);
}

void ModeBar::place(const StripLayout& layout)
{
    modeTabs_->setGeometry(layout.tabs());
    // Takes the check button out of the row that the constructor laid out and puts it at the right
    // edge, so this must run again when the width changes.
    buttons_[CheckMode]->move(layout.width - 30, 2);
}

void ModeBar::refresh(bool checkPassed)
{
    updateTabCaptions();
    updateButtonIcons(checkPassed);
}

void ModeBar::updateTabCaptions()
{
    // Adding, removing and selecting tabs makes the tab bar emit currentChanged. Without the flag,
    // onModeTabChange would take that for a click and select a mode in the middle of the update.
    // The old value returns at the end of the function.
    const QScopedValueRollback busy(busy_, true);
    const ModeList& modes = strip_.modes();
    while (modeTabs_->count() > modes.modeCount())
        modeTabs_->removeTab(modeTabs_->count() - 1);
    for (int i = 0; i < modes.modeCount(); ++i) {
        const QString caption = getWordText(Word::Mode) + ' ' + QString::number(i + 1);
        if (i == modeTabs_->count())
            modeTabs_->addTab(caption);
        else if (modeTabs_->tabText(i) != caption)
            modeTabs_->setTabText(i, caption);
    }
    modeTabs_->setCurrentIndex(modes.currentModeIndex());
}

void ModeBar::updateButtonIcons(bool checkPassed)
{
    const QString toolTips[] = {getWordText(Word::AddMode), getWordText(Word::RemoveMode), getWordText(Word::Copy),
                                getWordText(Word::Paste), untranslatedText("Check current mode")};
    for (int i = 0; i < ButtonCount; ++i)
        buttons_[i]->setToolTip(toolTips[i]);

    const bool hasChannels = strip_.currentMode().channelCount() > 0;
    // Matches ModeList::deleteMode, which keeps the last mode.
    buttons_[DeleteMode]->setEnabled(strip_.modes().modeCount() > 1);
    buttons_[PasteMode]->setEnabled(copiedObjects().copiedMode);
    buttons_[CheckMode]->setEnabled(hasChannels);
    buttons_[CheckMode]->setVisible(strip_.hasChecker());
    // Without channels the idle picture wins, whatever the last check gave.
    buttons_[CheckMode]->setPicture(!hasChannels  ? "marks/checkIdle"
                                    : checkPassed ? "marks/checkPassed"
                                                  : "marks/checkMode",
                                    false);
}

void ModeBar::pressButton(Button button)
{
    // True means that the press has ended an edit, and then it is used up.
    if (strip_.commitPendingEdits()) return;
    if (button == AddMode) strip_.addMode();
    if (button == DeleteMode) strip_.deleteMode();
    if (button == CopyMode) strip_.copyMode();
    if (button == PasteMode) strip_.pasteMode();
    if (button == CheckMode) strip_.toggleChecker();
}

void ModeBar::onModeTabChange(int index)
{
    // A click that ends an edit does nothing else; ending it selects the current mode's tab again.
    if (!busy_ && !strip_.commitPendingEdits()) strip_.selectMode(index);
}

} // namespace zephora
