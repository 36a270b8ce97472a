// Asks what it is that a rotation or index preset turns, where the type of its channel doesn't tell.
#pragma once

#include <QDialog>

namespace zephora {

class CellGrid;
class CPreset;
class EditorContext;

class CRotTypeDlg : public QDialog
{
    Q_OBJECT

public:
    CRotTypeDlg(EditorContext& context, CPreset& preset, bool indexed, QWidget* parent);

    // Gives the preset the chosen function with its icon and start values. Without an answer, a preset that has no
    // function becomes a free one.
    void done(int result) override;

private:
    EditorContext& context_;
    CPreset& preset_;
    CellGrid* const grid_;
};

} // namespace zephora
