/*
 * Shows a list of colours as a scrolling row of swatches, headed by a button that adds a colour
 * and one that removes the last. The ids in the button group tie a click to its meaning: a
 * command, or a place in colors_. Whoever changes colors_ then has the whole row rebuilt from it.
 * Only a change by the user emits colorChanged, so a receiver can call setColors without a loop.
 */
#include "widgets/pickers/QControlColorPalette.h"

#include "support/ClickFilter.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QButtonGroup>
#include <QColorDialog>
#include <QHBoxLayout>
#include <QPainter>
#include <QPushButton>
#include <QScrollArea>

namespace {

// Ids from FirstSwatch on are places in the list: id 4 is colors_[2]. None may be -1, which Qt
// uses for "no button".
enum ButtonId { AddColor = 0, DeleteColor = 1, FirstSwatch = 2 };

constexpr QSize kButtonSize(32, 32);
constexpr QSize kSwatchSize(26, 26);
const QColor kSwatchEdge(128, 128, 128, 160);
constexpr int kMaximumHeight = 90;

} // namespace

QControlColorPalette::QControlColorPalette(QWidget* parent) : QWidget(parent), row_(new QWidget)
{
    layout_ = new QHBoxLayout(row_);
    layout_->setContentsMargins(0, 0, 0, 0);
    layout_->setSpacing(4);
    group_ = new QButtonGroup(row_);
    connect(group_, &QButtonGroup::idClicked, this, &QControlColorPalette::buttonGroupClicked);

    auto* area = new QScrollArea;
    area->setWidgetResizable(true);
    // row_ is made without a parent; the scroll area takes ownership of it here.
    area->setWidget(row_);
    auto* outer = new QHBoxLayout(this);
    outer->addWidget(area);
    setMaximumHeight(kMaximumHeight);
    rebuildButtons();
}

void QControlColorPalette::setColors(const QVector<QColor>& colors)
{
    colors_ = colors;
    rebuildButtons();
}

void QControlColorPalette::rebuildButtons()
{
    // Otherwise Qt passes the focus on, and the scene builder selects another effect.
    QWidget* focus = window()->focusWidget();
    // The id is -1 when nothing has the focus or a widget outside this group has it; the focus is
    // then left alone.
    const int focusedId = group_->id(qobject_cast<QAbstractButton*>(focus));
    if (focusedId >= 0) focus->clearFocus();
    while (QLayoutItem* item = layout_->takeAt(0)) {
        // One of them may be the button that is being clicked.
        if (QWidget* widget = item->widget()) {
            // Deletion waits for the event loop, so the old button must leave the group now, or it
            // would share its id with the new one.
            group_->removeButton(static_cast<QPushButton*>(widget));
            widget->hide();
            widget->deleteLater();
        }
        // takeAt hands over the layout item, which is separate from its widget. The stretch at the
        // end is an item without a widget.
        delete item;
    }

    addButton(QIcon(":/groupAdd.png"), AddColor);
    QPushButton* remove = addButton(QIcon(":/groupDelete.png"), DeleteColor);
    // The only colour left cannot be removed.
    remove->setEnabled(colors_.size() > 1);
    ClickFilter::countOnce(remove);
    for (int i = 0; i < colors_.size(); ++i) {
        QPixmap swatch(kSwatchSize);
        swatch.fill(colors_[i]);
        // White shows on white, and black on black.
        QPainter painter(&swatch);
        painter.setPen(kSwatchEdge);
        // An outline one pixel wide is drawn one pixel larger than its rectangle, so 26 by 26
        // needs a rectangle of 25 by 25.
        painter.drawRect(swatch.rect().adjusted(0, 0, -1, -1));
        // The painter must let go of the pixmap before the icon takes it.
        painter.end();
        addButton(QIcon(swatch), FirstSwatch + i)->setIconSize(kSwatchSize);
    }
    layout_->addStretch();
    // The focus returns to the new button with the same id. There is none if that was the swatch
    // just removed, or if the id is -1.
    if (QAbstractButton* successor = group_->button(focusedId)) successor->setFocus();
}

QPushButton* QControlColorPalette::addButton(const QIcon& icon, int id)
{
    auto* button = new QPushButton(icon, QString());
    button->setObjectName(QStringLiteral("ControlColorPalette"));
    button->setFixedSize(kButtonSize);
    group_->addButton(button, id);
    layout_->addWidget(button);
    return button;
}

void QControlColorPalette::buttonGroupClicked(int id)
{
    if (id == DeleteColor) {
        if (colors_.size() < 2) return;
        colors_.removeLast();
    } else {
        const int index = id - FirstSwatch;
        // For AddColor the index is -2, which is outside the list, so the dialog starts with
        // white.
        const QColor color = askColor(colors_.value(index, Qt::white));
        if (!color.isValid()) return;
        // The colours may have been replaced while the dialog was open.
        if (id == AddColor)
            colors_.append(color);
        else if (index < colors_.size())
            colors_[index] = color;
        else
            return;
    }
    rebuildButtons();
    // Comes last, when list and buttons agree again, as a receiver may call setColors at once.
    emit colorChanged(colors_);
}

QColor QControlColorPalette::askColor(const QColor& initial)
{
    QColorDialog dialog(this);
    dialog.setWindowTitle(QtTralex::tr("Select a color..."));
    dialog.setOption(QColorDialog::ShowAlphaChannel);
    dialog.setCurrentColor(initial);
    // An invalid colour stands for a cancelled dialog; the caller then changes nothing.
    return Dialogs::exec(dialog) == QDialog::Accepted ? dialog.selectedColor() : QColor();
}
