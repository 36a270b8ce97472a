// The two questions of a folder conversion, each a choice between two radio buttons.
#pragma once

#include "editor/formats/TextLibraryFile.h"

#include <QDialog>

class QRadioButton;

namespace zephora {

class TwoChoicesDialog : public QDialog
{
    Q_OBJECT

protected:
    TwoChoicesDialog(QWidget* parent, const QString& title, const QString& firstText, const QString& secondText);

    QRadioButton* first_;
    QRadioButton* second_;
};

// In which direction?
class CConvertDlg : public TwoChoicesDialog
{
    Q_OBJECT

public:
    enum class Direction { ToZfl, ToZfl2 };

    explicit CConvertDlg(QWidget* parent);
    Direction direction() const;
};

// How does the text format get its colours?
class CSaveAsModeDlg : public TwoChoicesDialog
{
    Q_OBJECT

public:
    explicit CSaveAsModeDlg(QWidget* parent);
    ColorExport colorExport() const;
};

} // namespace zephora
