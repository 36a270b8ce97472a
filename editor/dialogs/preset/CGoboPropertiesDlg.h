// Edits how a gobo or a prism moves: whether it rotates, shakes or is indexed, and whether its speed or angle follows
// the DMX value. Also sets the colour of a gobo.
#pragma once

#include "editor/dialogs/preset/PropertiesDialog.h"

#include <array>

class QToolButton;

namespace zephora {

class CGoboPropertiesDlg : public PropertiesDialog
{
    Q_OBJECT

public:
    CGoboPropertiesDlg(CPreset& preset, QWidget* parent);

private:
    // In their order of precedence. Several can be set only while the movement doesn't follow the DMX value.
    enum Movement { Rotating, Shaking, Indexed, MovementCount };

    void addColorRow();
    void addMovements();
    void setColor(const QColor& color);
    bool is(Movement movement) const;
    bool moves() const { return is(Rotating) || is(Shaking) || is(Indexed); }
    void keepOnly(Movement movement);
    void onMovementClicked(Movement movement);
    void onProportionalClicked();
    // A reset gives the values the whole range of the movement.
    void showMovement(bool reset);
    void store(CZFLPreset& preset) const override;

    QColor color_;
    QToolButton* colorButton_ = nullptr;
    std::array<CKorButton*, MovementCount> movements_{};
    CKorButton* proportional_ = nullptr;
    EitherOr* random_ = nullptr;
    EitherOr* counterClockwise_ = nullptr;
    QWidgetList details_; // shown while the movement follows the DMX value
};

} // namespace zephora
