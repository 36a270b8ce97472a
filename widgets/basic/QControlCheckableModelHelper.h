// Keeps the check marks of a model consistent: parents sum up their children, children follow their parents down to a
// set depth, and items without a mark can be given one. The model's header holds the mark that sums up the top level.
// Belongs to the view or box that shows the model; the model belongs to somebody else. GUI thread.
#pragma once

#include <QAbstractItemModel>
#include <QPersistentModelIndex>
#include <QPointer>

class QControlCheckableModelHelper : public QObject
{
    Q_OBJECT
    Q_PROPERTY(bool forceCheckability READ forceCheckability WRITE setForceCheckability)
    Q_PROPERTY(int propagateDepth READ propagateDepth WRITE setPropagateDepth)
    Q_PROPERTY(Qt::CheckState defaultCheckState READ defaultCheckState WRITE setDefaultCheckState)

public:
    // Horizontal: the children of an index are its rows; vertical: its columns.
    explicit QControlCheckableModelHelper(Qt::Orientation orientation, QObject* parent = nullptr);

    virtual void setModel(QAbstractItemModel* model);
    QAbstractItemModel* model() const { return model_; }
    // The index whose mark sums up the top level; the header's when it is invalid, as it is at first.
    virtual void setRootIndex(const QModelIndex& index);
    Qt::Orientation orientation() const { return orientation_; }

    // Items without a mark are given the default one.
    bool forceCheckability() const { return forceCheckability_; }
    void setForceCheckability(bool force);
    // How deep a mark is handed down: 0 not at all, -1 without limit.
    int propagateDepth() const { return propagateDepth_; }
    void setPropagateDepth(int depth);
    Qt::CheckState defaultCheckState() const { return defaultCheckState_; }
    void setDefaultCheckState(Qt::CheckState state) { defaultCheckState_ = state; }

    Qt::CheckState checkState(const QModelIndex& index) const;
    Qt::CheckState headerCheckState(int section) const;
    // False when there is no mark; `state` is then left as it is.
    bool checkState(const QModelIndex& index, Qt::CheckState& state) const;
    bool headerCheckState(int section, Qt::CheckState& state) const;
    bool isCheckable(const QModelIndex& index) const;
    bool isHeaderCheckable(int section) const;

public slots:
    void setCheckState(const QModelIndex& index, Qt::CheckState state);
    void setHeaderCheckState(int section, Qt::CheckState state);
    void toggleCheckState(const QModelIndex& index);
    void toggleHeaderCheckState(int section);

    void onHeaderDataChanged(Qt::Orientation orientation, int first, int last);
    void onDataChanged(const QModelIndex& topLeft, const QModelIndex& bottomRight);
    void updateHeadersFromItems();
    void onColumnsInserted(const QModelIndex& parent, int first, int last);
    void onRowsInserted(const QModelIndex& parent, int first, int last);

private:
    bool read(const QModelIndex& index, Qt::CheckState& state) const;
    void write(const QModelIndex& index, Qt::CheckState state);
    void makeCheckable(const QModelIndex& index);
    void makeTreeCheckable(const QModelIndex& parent);
    void onInserted(const QModelIndex& parent, int first, int last, Qt::Orientation dimension);
    int depth(const QModelIndex& index) const;
    void propagateDown(const QModelIndex& index);
    void updateUp(const QModelIndex& index);
    template <class Visit>
    void forEachChild(const QModelIndex& index, Visit visit) const;

    QPointer<QAbstractItemModel> model_;
    QPersistentModelIndex root_;
    Qt::Orientation orientation_;
    bool propagating_ = false;
    bool forceCheckability_ = false;
    int propagateDepth_ = -1;
    Qt::CheckState defaultCheckState_ = Qt::Unchecked;
};
