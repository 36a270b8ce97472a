// The tabs of the modes in the channel strip, and the buttons in its title that add, remove, copy, paste and check a
// mode. The strip owns it, and the widgets are the strip's children.
#pragma once

#include <QObject>

#include <array>

namespace zephora {

class CDrawChannels;
class PanelTabBar;
class StripButton;
struct StripLayout;

class ModeBar : public QObject
{
public:
    enum Button { AddMode, DeleteMode, CopyMode, PasteMode, CheckMode, ButtonCount };

    explicit ModeBar(CDrawChannels& strip);

    void place(const StripLayout& layout);
    // Shows the strip's modes, in the current language, and the outcome of the last check.
    void refresh(bool checkPassed);

    void pressButton(Button button);
    StripButton& button(Button button) const { return *buttons_[button]; }
    PanelTabBar& tabs() const { return *modeTabs_; }

private:
    void updateTabCaptions();
    void updateButtonIcons(bool checkPassed);
    void onModeTabChange(int index);

    CDrawChannels& strip_;
    PanelTabBar* const modeTabs_;
    std::array<StripButton*, ButtonCount> buttons_;
    bool busy_ = false; // the tabs are being changed by the program
};

} // namespace zephora
