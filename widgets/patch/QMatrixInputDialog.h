// Asks for the rows and columns of a grid that has room for a number of items. Choosing one proposes the other. GUI
// thread.
#pragma once

#include <QDialog>
#include <utility>

class QComboBox;

class QMatrixInputDialog : public QDialog
{
    Q_OBJECT

public:
    // Runs the dialog; the answer is rows and columns, (0, 0) when it was cancelled or nothing was chosen.
    static std::pair<int, int> getMatrix(QWidget* parent, const QString& title, int items, bool* ok = nullptr,
                                         Qt::WindowFlags flags = {});

    explicit QMatrixInputDialog(QWidget* parent = nullptr, Qt::WindowFlags flags = {});

    void setItems(int items);
    std::pair<int, int> matrix() const;

private slots:
    void OnCombo1Changed(int index);
    void OnCombo2Changed(int index);

private:
    QComboBox* rows_;
    QComboBox* columns_;
    int items_ = 0;
};
