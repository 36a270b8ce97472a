/*
 * Fills the rows of the step list and provides the editors for its time and dimmer cells. A
 * delegate loads a cell's value into its widget in setEditorData and hands the result back in
 * setModelData. Both setModelData methods end in enter(), which makes the model report itemChanged
 * for a new value, and also for an unchanged one that the user has entered on purpose. The Editor
 * view listens to that signal and changes the steps. The dimmer is drawn by ProgressDelegate, or
 * by ProgressEditor while it is edited, with the same rule for the width of the bar.
 */
#include "views/editor/QStepItemModel.h"

#include "Core/show/CORVStep.h"
#include "support/QtTralex.h"
#include "widgets/basic/QControlTimeEditor.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QStyleOption>

#include <algorithm>

namespace {

constexpr int kFull = 100;
constexpr int kMinBarWidth = 4;

// In an area 200 wide, 50 percent gives a bar 100 wide. 1 percent would give 2 and 0 percent
// nothing, so both are raised to kMinBarWidth.
QRect barIn(const QRect& area, int percent)
{
    return {area.topLeft(), QSize(std::max(kMinBarWidth, percent * area.width() / kFull), area.height())};
}

QBrush downwards(QColor color, int fromAlpha, int toAlpha)
{
    QLinearGradient gradient(0, 0, 0, 1);
    // The gradient is measured in the filled shape, from 0 at its top to 1 at its bottom, so one
    // brush fits a bar of whatever size and place.
    gradient.setCoordinateMode(QGradient::ObjectBoundingMode);
    color.setAlpha(fromAlpha);
    gradient.setColorAt(0, color);
    color.setAlpha(toAlpha);
    gradient.setColorAt(1, color);
    return gradient;
}

QString percentText(int percent)
{
    return QString::number(percent) + '%';
}

// An entry goes to all selected steps. So it is also reported if the edited one has it already, which closing the
// editor alone is not.
void enter(QAbstractItemModel* model, const QModelIndex& index, const QVariant& value, bool wasEdited)
{
    // itemChanged and itemFromIndex belong to the item model, so the delegates need a view that
    // shows the QStepItemModel itself, with no proxy between.
    auto* steps = static_cast<QStepItemModel*>(model);
    if (index.data(Qt::EditRole) != value)
        steps->setData(index, value);
    else if (wasEdited)
        emit steps->itemChanged(steps->itemFromIndex(index));
}

} // namespace

QStepItemModel::QStepItemModel(QObject* parent) : QStandardItemModel(0, NumberOfColumns, parent)
{
    setHorizontalHeaderLabels({"#", QtTralex::tr("Fade time"), QtTralex::tr("Hold time"), QtTralex::tr("Dimmer")});
}

void QStepItemModel::addStepRow(const CORVStep& step, int row)
{
    QList<QStandardItem*> items;
    // The items belong to no model before insertRow, which takes ownership of them. Filling them
    // here therefore reports no itemChanged that could pass for an edit.
    for (int i = 0; i < NumberOfColumns; ++i)
        items.append(new QStandardItem);
    items[Number]->setText(QString::number(row + 1));
    items[Number]->setEditable(false);
    // QStandardItem keeps one value for the edit and display roles, so the time delegate can read
    // it back with plain index.data().
    items[FadeTime]->setData(QTime(step.GetFadeTime()), Qt::EditRole);
    items[HoldTime]->setData(QTime(step.GetWaitTime()), Qt::EditRole);
    items[Dimmer]->setData(step.GetDimmer(), Qt::EditRole);
    insertRow(row, items);
}

// --- Times ---

QString QORVTimeDelegate::displayText(const QVariant& value, const QLocale&) const
{
    return ORVTime(value.toTime()).toString();
}

QWidget* QORVTimeDelegate::createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex&) const
{
    auto* editor = new QControlTimeEditor(parent, ORVTime(0), ORVTime(ORVTime::kMaxTicks));
    connect(editor, &QControlTimeEditor::timeChanged, this, &QORVTimeDelegate::OnTimeChanged);
    connect(editor, &QControlTimeEditor::validate, this, &QORVTimeDelegate::commitAndCloseEditor);
    return editor;
}

void QORVTimeDelegate::setEditorData(QWidget* editor, const QModelIndex& index) const
{
    auto* timeEditor = static_cast<QControlTimeEditor*>(editor);
    timeEditor->setTime(index.data().toTime());
    timeEditor->setFocusAndSelectAll();
}

void QORVTimeDelegate::setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const
{
    auto* timeEditor = static_cast<QControlTimeEditor*>(editor);
    enter(model, index, timeEditor->time(), timeEditor->wasEdited());
}

void QORVTimeDelegate::OnTimeChanged(const QTime& time)
{
    auto* editor = static_cast<QControlTimeEditor*>(sender());
    // The Editor view converts an entry in the same way, so the editor now shows the time that the
    // step will get.
    editor->setTime(ORVTime(time).wholeTicks());
    // Leaving the editor reports a change, too. It ends the editing, as in other cells.
    if (editor->isAncestorOf(QApplication::focusWidget()))
        editor->setFocusAndSelectAll();
    else
        commitAndCloseEditor();
}

void QORVTimeDelegate::commitAndCloseEditor()
{
    auto* editor = static_cast<QWidget*>(sender());
    // The view answers commitData by calling setModelData, which needs the editor, so closeEditor
    // has to come second. When OnTimeChanged calls this method, sender() is still the same editor.
    emit commitData(editor);
    emit closeEditor(editor);
}

// --- Dimmers ---

void ProgressDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const
{
    QStyleOptionViewItem cell = option;
    initStyleOption(&cell, index);
    // Otherwise the style would draw the bare number beneath the percentage.
    cell.text.clear();
    cell.widget->style()->drawControl(QStyle::CE_ItemViewItem, &cell, painter, cell.widget);

    const int percent = index.data(Qt::EditRole).toInt();
    painter->fillRect(barIn(option.rect.adjusted(2, 5, -2, -5), percent),
                      downwards(cell.palette.color(QPalette::Highlight), 100, 30));
    const bool isSelected = cell.state & QStyle::State_Selected;
    painter->setPen(cell.palette.color(isSelected ? QPalette::HighlightedText : QPalette::Text));
    painter->drawText(option.rect, Qt::AlignCenter, percentText(percent));
}

QSize ProgressDelegate::sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const
{
    return {30, 20};
}

QWidget* ProgressDelegate::createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex&) const
{
    return new ProgressEditor(parent);
}

void ProgressDelegate::setEditorData(QWidget* editor, const QModelIndex& index) const
{
    // This leaves wasEdited_ false, so an editor that is opened and closed without input reports
    // nothing.
    static_cast<ProgressEditor*>(editor)->setValue(index.data(Qt::EditRole).toInt());
}

void ProgressDelegate::setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const
{
    const auto* bar = static_cast<ProgressEditor*>(editor);
    enter(model, index, bar->value(), bar->wasEdited());
}

ProgressEditor::ProgressEditor(QWidget* parent) : QSlider(Qt::Horizontal, parent)
{
    setRange(0, kFull);
    setCursor(Qt::PointingHandCursor);
}

void ProgressEditor::mousePressEvent(QMouseEvent* event)
{
    // A press sets the value at the pointer at once, in place of QSlider's own handling.
    mouseMoveEvent(event);
}

void ProgressEditor::mouseMoveEvent(QMouseEvent* event)
{
    if (!(event->buttons() & Qt::LeftButton)) return;
    wasEdited_ = true;
    // With a width of 201, x = 100 gives 50 and the last pixel, x = 200, gives 100. A pointer
    // pulled outside gives values beyond the range, which setValue limits to 0 and 100.
    setValue(event->x() * kFull / std::max(1, width() - 1));
}

void ProgressEditor::keyPressEvent(QKeyEvent* event)
{
    bool isDigit;
    const int digit = event->text().toInt(&isDigit);
    if (!isDigit && event->key() != Qt::Key_Backspace) return QSlider::keyPressEvent(event);
    // The first digit takes the place of what was there.
    if (typed_ != value()) typed_ = 0;
    // Typing 7 and 5 gives 7, then 75; another 0 would make 750 and stops at 100. Backspace turns
    // 75 into 7, and a value that wasn't typed into 0.
    typed_ = isDigit ? std::min(typed_ * 10 + digit, kFull) : typed_ / 10;
    wasEdited_ = true;
    setValue(typed_);
}

void ProgressEditor::paintEvent(QPaintEvent*)
{
    QStyleOption option;
    option.initFrom(this);
    QPainter painter(this);
    style()->drawPrimitive(QStyle::PE_Widget, &option, &painter, this);

    // The text is legible on the bar and beside it.
    const QRect bar = barIn(rect().adjusted(3, 3, -3, -3), value());
    // This text is covered where the bar lies and drawn again there in the other colour. Both use
    // the same rectangle, so a digit on the edge of the bar fits together.
    painter.drawText(rect(), Qt::AlignCenter, percentText(value()));
    painter.fillRect(bar, palette().highlight());
    painter.setClipRect(bar);
    painter.setPen(palette().color(QPalette::HighlightedText));
    painter.drawText(rect(), Qt::AlignCenter, percentText(value()));
}
