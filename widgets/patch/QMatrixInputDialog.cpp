/*
 * Runs a modal dialog with two combo boxes for the rows and columns of a grid. Both are filled
 * with 1 up to the number of items, so the index of an entry is its number less one, and the
 * arithmetic here relies on that. The slots hang on activated, which is sent when the user chooses
 * but not by setCurrentIndex; so one box can set the other without being set in return.
 */
#include "widgets/patch/QMatrixInputDialog.h"

#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QLabel>
#include <QVBoxLayout>

std::pair<int, int> QMatrixInputDialog::getMatrix(QWidget* parent, const QString& title, int items, bool* ok,
                                                  Qt::WindowFlags flags)
{
    constexpr int kTitleButtons = 150;
    QMatrixInputDialog dialog(parent, flags);
    dialog.setWindowTitle(title);
    // The layout takes no account of the window title, so a long one would be cut off without this
    // width.
    dialog.setMinimumWidth(dialog.fontMetrics().horizontalAdvance(title) + kTitleButtons);
    dialog.setItems(items);
    const bool accepted = Dialogs::exec(dialog) == QDialog::Accepted;
    if (ok) *ok = accepted;
    // An accepted dialog without a choice gives (0, 0) too; only ok tells it from a cancelled one.
    return accepted ? dialog.matrix() : std::pair(0, 0);
}

QMatrixInputDialog::QMatrixInputDialog(QWidget* parent, Qt::WindowFlags flags)
    : QDialog(parent, flags), rows_(new QComboBox(this)), columns_(new QComboBox(this))
{
    auto* layout = new QVBoxLayout(this);
    const auto addRow = [&](const char* text, QComboBox* box) {
        auto* label = new QLabel(QtTralex::tr(QLatin1String(text)), this);
        label->setSizePolicy(QSizePolicy::Minimum, QSizePolicy::Fixed);
        layout->addWidget(label);
        layout->addWidget(box);
    };
    addRow("Number of row:", rows_);
    addRow("Number of column:", columns_);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this);
    layout->addWidget(buttons);

    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(rows_, QOverload<int>::of(&QComboBox::activated), this, &QMatrixInputDialog::OnCombo1Changed);
    connect(columns_, QOverload<int>::of(&QComboBox::activated), this, &QMatrixInputDialog::OnCombo2Changed);
}

void QMatrixInputDialog::setItems(int items)
{
    items_ = items;
    for (QComboBox* box : {rows_, columns_}) {
        box->clear();
        for (int i = 1; i <= items; ++i)
            box->addItem(QString::number(i), i);
        // The first entry added to an empty box becomes current by itself; this takes the choice
        // back.
        box->setCurrentIndex(-1);
    }
}

std::pair<int, int> QMatrixInputDialog::matrix() const
{
    // Without a choice the index is -1, which becomes 0.
    return {rows_->currentIndex() + 1, columns_->currentIndex() + 1};
}

// Entry i means i + 1 rows or columns; the other box gets the smallest number that is enough.
void QMatrixInputDialog::OnCombo1Changed(int index)
{
    // For 10 items and 3 rows the index is 2, and 9 / 3 = 3 is the entry for 4 columns: 12 places,
    // where 3 columns would give only 9.
    columns_->setCurrentIndex((items_ - 1) / (index + 1));
}

// The number of rows chosen before gives way: for 10 items, 5 columns mean 9 / 5 = 1, the entry
// for 2 rows.
void QMatrixInputDialog::OnCombo2Changed(int index)
{
    rows_->setCurrentIndex((items_ - 1) / (index + 1));
}
