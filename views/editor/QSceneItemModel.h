// The rows of the Editor's scene list, filled from the show, and the editors of their cells. An edit changes only the
// item; the Editor view makes an undo command of it and fills the list anew. GUI thread.
#pragma once

#include <QStandardItemModel>
#include <QStyledItemDelegate>

class CORVScene;

class QSceneItemModel : public QStandardItemModel
{
    Q_OBJECT

public:
    enum Column { Enabled, Name, Loops, Next, FirstFade, Trigger, NumberOfColumns };
    // In Loops the number of passes, 0 for endless; in Next the next scene's place in the show, counted from 1, 0 for
    // none.
    static constexpr int NumberRole = Qt::UserRole;

    explicit QSceneItemModel(QObject* parent = nullptr);

    void addSceneRow(const CORVScene& scene, int row);

    // Two columns show a check box and nothing else.
    QVariant data(const QModelIndex& index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;
};

class LineEditDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void setEditorData(QWidget* editor, const QModelIndex& index) const override;
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override;
};

// Base of the two choices: the place of the chosen entry is the cell's number. A choice from the list counts at
// once.
class NumberChoiceDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void setEditorData(QWidget* editor, const QModelIndex& index) const override;
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override;

protected:
    virtual QStringList entries() const = 0;

private slots:
    void finishChoice();
};

class ComboLoopsDelegate : public NumberChoiceDelegate
{
    Q_OBJECT

public:
    using NumberChoiceDelegate::NumberChoiceDelegate;

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;

protected:
    QStringList entries() const override;
};

class ComboNextSceneDelegate : public NumberChoiceDelegate
{
    Q_OBJECT

public:
    using NumberChoiceDelegate::NumberChoiceDelegate;

protected:
    QStringList entries() const override;
};
