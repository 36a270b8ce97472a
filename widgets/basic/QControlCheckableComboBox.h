// A combo box of which several items can be chosen: a click in the open list toggles an item and leaves the list open,
// and the closed box sums up what is checked ("All", "None", or the items' names). GUI thread.
#pragma once

#include "widgets/basic/QControlCheckableModelHelper.h"

#include <QComboBox>
#include <QList>
#include <QSet>

class QControlCheckableComboBox : public QComboBox
{
    Q_OBJECT

public:
    explicit QControlCheckableComboBox(QWidget* parent = nullptr);

    // The box doesn't own the model.
    void setCheckableModel(QAbstractItemModel* model);

    QModelIndexList checkedIndexes() const;
    bool allChecked() const;
    bool noneChecked() const { return checked_.isEmpty(); }
    void setItemCheckState(int row, Qt::CheckState state);
    Qt::CheckState itemCheckState(int row) const;
    // Checks these rows and no others; quicker than one by one.
    void setCheckedRows(const QSet<int>& rows);
    // What the closed box shows.
    QString summary() const;

signals:
    void checkedIndexesChanged();

public slots:
    void onDataChanged(const QModelIndex& topLeft, const QModelIndex& bottomRight);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void refreshCheckedIndexes();

    QControlCheckableModelHelper* helper_;
    QList<QPersistentModelIndex> checked_;
    bool mousePressed_ = false;
};
