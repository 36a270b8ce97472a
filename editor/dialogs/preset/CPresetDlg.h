// Lets the user pick another colour, filter or icon for a preset, from the families of the preset palette.
#pragma once

#include "editor/controls/palette/CDrawPresets.h"

#include <QDialog>

#include <optional>

namespace zephora {

class CPreset;

// A preset palette that holds one choice across its families.
class CSelPreset : public CDrawPresets
{
    Q_OBJECT

public:
    CSelPreset(EditorContext& context, QWidget* parent);

    // Opens the page of the preset's function, with the icon or the colours that the preset has.
    void restoreChoice(const CPreset& preset);
    // What the user has chosen; nothing if it is what the preset was restored with.
    std::optional<CCurPreset> newChoice() const;

private:
    void highlightChoice();
    // The picker's colour or the chosen filter while their tab is shown, and else the chosen icon, if there is one.
    std::optional<CCurPreset> choice() const;

    const EditorContext& context_;
    std::optional<CCurPreset> chosenIcon_;
    std::optional<CCurPreset> restored_;
};

class CPresetDlg : public QDialog
{
    Q_OBJECT

public:
    CPresetDlg(EditorContext& context, const CPreset& preset, QWidget* parent);

    // Leaves the choice, under the preset's name, as the only pending preset; none without a choice.
    void accept() override;

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    EditorContext& context_;
    const QString name_;
    CSelPreset* const picker_;
};

} // namespace zephora
