// The addresses of one universe as a tree: a row for each fixture, with its channels below it, and one for each free
// address. The rows are a picture of the show taken by loadUniverse; what the user edits is announced by dataChanged,
// and whoever applies it to the show then calls readBack. GUI thread.
#pragma once

#include <QAbstractItemModel>
#include <QVariant>
#include <QVector>

#include <memory>
#include <vector>

class CORVFixture;
class CPatchChannel;

// One row. Fixture and channel belong to the show.
struct QFixtureTreeItem
{
    CORVFixture* fixture = nullptr;   // null for a free address
    CPatchChannel* channel = nullptr; // null for the row of a whole fixture
    QFixtureTreeItem* parent = nullptr;
    int row = 0;
    // One a column; flags are check states.
    QVector<QVariant> values;
    std::vector<std::unique_ptr<QFixtureTreeItem>> children;
};

class QFixtureTreeModel : public QAbstractItemModel
{
    Q_OBJECT

public:
    enum Column { Address, Name, Profile, Shortcut, Fade, Dimmer, InvertPan, InvertTilt, SwapPanTilt, ColumnCount };

    explicit QFixtureTreeModel(QObject* parent = nullptr);

    // Takes all rows anew from the current show; the universe is counted from 0.
    void loadUniverse(int universe);
    void clear();
    // Takes what the show has made of an edit.
    void readBack(const QModelIndex& index);
    // The row of a valid index.
    static const QFixtureTreeItem& itemAt(const QModelIndex& index);

    QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    QModelIndex parent(const QModelIndex& index) const override;
    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role = Qt::EditRole) override;
    QVariant headerData(int section, Qt::Orientation orientation, int role = Qt::DisplayRole) const override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;

private:
    const QFixtureTreeItem& itemOrRoot(const QModelIndex& index) const;

    QFixtureTreeItem root_;
};
