// The rows of the Editor's step list, filled from a scene, and the editors of their cells. An edit changes only the
// item; the Editor view makes an undo command of it and fills the list anew. GUI thread.
#pragma once

#include <QSlider>
#include <QStandardItemModel>
#include <QStyledItemDelegate>

class CORVStep;

class QStepItemModel : public QStandardItemModel
{
    Q_OBJECT

public:
    enum Column { Number, FadeTime, HoldTime, Dimmer, NumberOfColumns };

    explicit QStepItemModel(QObject* parent = nullptr);

    void addStepRow(const CORVStep& step, int row);
};

class QORVTimeDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QString displayText(const QVariant& value, const QLocale& locale) const override;
    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void setEditorData(QWidget* editor, const QModelIndex& index) const override;
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override;

private slots:
    void OnTimeChanged(const QTime& time);
    void commitAndCloseEditor();
};

// A percentage as a bar.
class ProgressDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void setEditorData(QWidget* editor, const QModelIndex& index) const override;
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override;
};

// The bar that the mouse pulls, or that takes typed digits.
class ProgressEditor : public QSlider
{
    Q_OBJECT

public:
    explicit ProgressEditor(QWidget* parent);

    // Also back to where it was.
    bool wasEdited() const { return wasEdited_; }

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    bool wasEdited_ = false;
    int typed_ = 0;
};
