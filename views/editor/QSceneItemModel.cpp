/*
 * Holds the scene table, a row for each scene, and supplies the editors for its cells. addSceneRow
 * stores a number under NumberRole beside the text of Loops and Next; it is also the index of the
 * matching entry in the drop-down list, so the delegates can open and store a choice without
 * parsing text. A choice travels from the box's activated signal through finishChoice to
 * setModelData, which reports one change.
 */
#include "views/editor/QSceneItemModel.h"

#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "support/QtTralex.h"

#include <QComboBox>
#include <QIcon>
#include <QLineEdit>
#include <QMouseEvent>
#include <QSignalBlocker>

namespace {

// "Always Loop" takes entry 0, so the index of each later entry is its number of loops.
constexpr int kMaxLoops = 255;

bool isCheckBox(const QModelIndex& index)
{
    return index.column() == QSceneItemModel::Enabled || index.column() == QSceneItemModel::FirstFade;
}

const char* loopWord(int loops)
{
    return loops == 1 ? "Loop" : "Loops";
}

Qt::CheckState checkState(bool checked)
{
    return checked ? Qt::Checked : Qt::Unchecked;
}

// Opens its list as soon as it stands, and is done with when the list closes. Keys and the wheel walk through the
// entries without choosing one.
class ChoiceBox : public QComboBox
{
public:
    using QComboBox::QComboBox;

    void hidePopup() override
    {
        QComboBox::hidePopup();
        // By then a choice has closed the cell itself.
        const auto leave = [this] {
            // A list closed without a choice leaves the box visible; activated then ends the edit
            // with the old index, and setModelData finds nothing to store. Being queued, this runs
            // after the signal of a real choice.
            if (isVisible()) emit activated(currentIndex());
        };
        QMetaObject::invokeMethod(this, leave, Qt::QueuedConnection);
    }

protected:
    void showEvent(QShowEvent* event) override
    {
        QComboBox::showEvent(event);
        // Queued, so that the view can finish placing the editor before the list opens over it.
        QMetaObject::invokeMethod(this, &ChoiceBox::openList, Qt::QueuedConnection);
    }

    void keyPressEvent(QKeyEvent* event) override
    {
        // The index still moves, but activated is held back, so finishChoice doesn't close the
        // cell at the first key.
        const QSignalBlocker blocker(this);
        QComboBox::keyPressEvent(event);
    }

    void wheelEvent(QWheelEvent* event) override
    {
        const QSignalBlocker blocker(this);
        QComboBox::wheelEvent(event);
    }

private:
    // Only a list that a press has opened lets the user draw to an entry at once.
    void openList()
    {
        const QPointF middle = rect().center();
        QMouseEvent press(QEvent::MouseButtonPress, middle, mapToGlobal(rect().center()), Qt::LeftButton,
                          Qt::LeftButton, {});
        mousePressEvent(&press);
    }
};

} // namespace

QSceneItemModel::QSceneItemModel(QObject* parent) : QStandardItemModel(0, NumberOfColumns, parent)
{
    setHorizontalHeaderLabels(
        {"#", QtTralex::tr("Name"), QtTralex::tr("Loops"), QtTralex::tr("Next"), {}, QtTralex::tr("Trigger")});
    auto* fade = new QStandardItem(QIcon(":/Fade.png"), {});
    fade->setToolTip(QtTralex::tr("Fade between scene"));
    setHorizontalHeaderItem(FirstFade, fade);
}

void QSceneItemModel::addSceneRow(const CORVScene& scene, int row)
{
    QList<QStandardItem*> items;
    for (int i = 0; i < NumberOfColumns; ++i)
        items.append(new QStandardItem);

    items[Enabled]->setCheckState(checkState(scene.IsEnable()));
    items[Name]->setText(scene.GetName());
    const int loops = scene.GetNbLoop();
    items[Loops]->setText(loops == 0 ? QtTralex::tr("Always Loop")
                                     : QString("%1 %2").arg(QtTralex::tr(loopWord(loops))).arg(loops));
    items[Loops]->setData(loops, NumberRole);
    const QString next = scene.GetNextScene();
    items[Next]->setText(next);
    // Entry 0 of the list is the empty name, so the scene at index 2 has number 3.
    items[Next]->setData(next.isEmpty() ? 0 : theApp()->currentShow()->GetSceneIndex(next) + 1, NumberRole);
    // An endless scene never hands over.
    items[Next]->setEditable(loops != 0);
    items[FirstFade]->setCheckState(checkState(scene.GetParamBit2()));
    items[Trigger]->setText(scene.GetTriggerText());
    items[Trigger]->setEditable(false);
    // The items join the model only when complete, so filling them reports no changes.
    insertRow(row, items);
}

QVariant QSceneItemModel::data(const QModelIndex& index, int role) const
{
    // Hides text, icon and other roles, leaving a bare check box in these cells.
    if (isCheckBox(index) && role != Qt::CheckStateRole) return {};
    return QStandardItemModel::data(index, role);
}

Qt::ItemFlags QSceneItemModel::flags(const QModelIndex& index) const
{
    // Without the editable flag a click can only tick the box, not open an editor.
    if (isCheckBox(index)) return Qt::ItemIsSelectable | Qt::ItemIsUserCheckable | Qt::ItemIsEnabled;
    return QStandardItemModel::flags(index);
}

// --- Names ---

QWidget* LineEditDelegate::createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex&) const
{
    return new QLineEdit(parent);
}

void LineEditDelegate::setEditorData(QWidget* editor, const QModelIndex& index) const
{
    static_cast<QLineEdit*>(editor)->setText(index.data().toString());
}

void LineEditDelegate::setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const
{
    // QStandardItem keeps one text for the edit and display roles, so setEditorData reads back
    // what is written here.
    model->setData(index, static_cast<QLineEdit*>(editor)->text());
}

// --- Choices ---

QWidget* NumberChoiceDelegate::createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex&) const
{
    auto* box = new ChoiceBox(parent);
    box->addItems(entries());
    connect(box, QOverload<int>::of(&QComboBox::activated), this, &NumberChoiceDelegate::finishChoice);
    return box;
}

void NumberChoiceDelegate::finishChoice()
{
    auto* box = static_cast<QComboBox*>(sender());
    // Must come before closeEditor: the view answers it by calling setModelData while the box
    // still exists.
    emit commitData(box);
    emit closeEditor(box);
}

void NumberChoiceDelegate::setEditorData(QWidget* editor, const QModelIndex& index) const
{
    // Setting the index in code doesn't emit activated, so filling the box can't end the edit.
    static_cast<QComboBox*>(editor)->setCurrentIndex(index.data(QSceneItemModel::NumberRole).toInt());
}

void NumberChoiceDelegate::setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const
{
    const auto* box = static_cast<QComboBox*>(editor);
    // The name of a next scene that is gone stands beside the number of none.
    const bool removesName = box->currentText().isEmpty() && !index.data().toString().isEmpty();
    if (!removesName && box->currentIndex() == index.data(QSceneItemModel::NumberRole).toInt()) return;
    {
        // One edit, one report: the text's.
        const QSignalBlocker blocker(model);
        // The number goes first, so whoever hears of the new text already finds the number that
        // belongs to it.
        model->setData(index, box->currentIndex(), QSceneItemModel::NumberRole);
    }
    model->setData(index, box->currentText());
}

QSize ComboLoopsDelegate::sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const
{
    return {30, 20};
}

QStringList ComboLoopsDelegate::entries() const
{
    QStringList entries{QtTralex::tr("Always Loop")};
    for (int i = 1; i <= kMaxLoops; ++i)
        entries += QString("%1 %2").arg(i).arg(QtTralex::tr(loopWord(i)));
    return entries;
}

QStringList ComboNextSceneDelegate::entries() const
{
    // The empty entry stands for no next scene. The list is made anew for each editor, in the
    // show's order, so the places match the numbers from addSceneRow.
    QStringList entries{QString()};
    for (const CORVScene* scene : theApp()->currentShow()->GetScenes())
        entries += scene->GetName();
    return entries;
}
