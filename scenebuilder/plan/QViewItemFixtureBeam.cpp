/*
 * Draws one beam as a disc and ties its item to the beam in the show. advance() refreshes picture_
 * and the out mode mark, and asks for a repaint if either has changed; paint then draws from these
 * two. Changes of position and selection arrive in itemChange, which writes the position to the
 * show, or takes a selection number from the plan and brings the parent fixture's selection into
 * line.
 */
#include "scenebuilder/plan/QViewItemFixtureBeam.h"

#include "Core/patch/CORVFixture.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "scenebuilder/plan/QViewItemFixture.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "widgets/basic/PlainToolTip.h"

#include <QPainter>
#include <QPalette>

#include <algorithm>

namespace {

constexpr QRectF kLens(1, 1, QViewItemFixtureBeam::kSize - 2, QViewItemFixtureBeam::kSize - 2);
constexpr QRectF kOutModeMark(22, 38, 6, 6);

} // namespace

QViewItemFixtureBeam::QViewItemFixtureBeam(CORVFixtureBeam* beam, QViewItemFixture* parent)
    : PlanItem(parent), beam_(beam), picture_(*beam)
{
    setFlags(ItemIsSelectable | ItemSendsGeometryChanges);
    setAcceptHoverEvents(true);
    setPos(beam->GetPosition());
    updateToolTip();
}

CORVFixture* QViewItemFixtureBeam::fixture() const
{
    return beam_->GetFixture();
}

void QViewItemFixtureBeam::setSelectionOrder(int order)
{
    selectionOrder_ = order;
    update();
}

QPainterPath QViewItemFixtureBeam::shape() const
{
    // Leaves the corners of the square to what lies beneath: (2, 2) is about 33 from the centre,
    // more than the radius of 25.
    QPainterPath disc;
    disc.addEllipse(boundingRect());
    return disc;
}

void QViewItemFixtureBeam::advance(int)
{
    if (!isVisible()) return;
    const bool showsOutMode = fixture()->HasOutMode() && theApp()->getCurrentTab() == LiveTab;
    const bool markChanged = std::exchange(showsOutMode_, showsOutMode) != showsOutMode;
    // picture_.update() stands first because it has to run even if the mark has changed; the other
    // way round, || would skip it.
    if (picture_.update(plan()->options()) || markChanged) update();
}

void QViewItemFixtureBeam::paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*)
{
    beginPainting(*painter);
    QBrush light = picture_.color().brush();
    if (const QImage& image = picture_.image(); !image.isNull()) {
        // The image is fitted by its width: 96 pixels across give a scale of 0.5 and fill the 48
        // of the lens.
        const double scale = kLens.width() / image.width();
        light = QBrush(image);
        light.setTransform(QTransform(scale, 0, 0, scale, kLens.x(), kLens.y()));
    }
    painter->setPen(Qt::NoPen);
    painter->setBrush(light);
    painter->drawEllipse(kLens);

    if (isSelected()) paintNumber(*painter);
    if (showsOutMode_) {
        painter->setPen(Qt::black);
        painter->setBrush(Qt::yellow);
        painter->drawEllipse(kOutModeMark);
    }
}

// In a shade of the highlight that can be read on the beam's colour.
void QViewItemFixtureBeam::paintNumber(QPainter& painter) const
{
    const QColor highlight = QApplication::palette().color(QPalette::Highlight);
    QFont font = painter.font();
    font.setPixelSize(16);
    font.setBold(true);
    painter.setFont(font);
    // A gobo is light and dark by turns, and so are many pairs of colours.
    const bool isPatterned = !picture_.image().isNull() || picture_.color().left != picture_.color().right;
    if (isPatterned) {
        // The disc gets no outline, as paint has set NoPen before.
        painter.setBrush(QColor(0, 0, 0, 190));
        painter.drawEllipse(kCentre, 11, 11);
    }
    // A plain yellow has a grey value of 215 and gets the dark shade; a plain blue has 39 and gets
    // the light one.
    const bool isBright = !isPatterned && qGray(picture_.color().left.rgb()) > 110;
    painter.setPen(isBright ? highlight.darker(220) : highlight.lighter(190));
    painter.drawText(kLens, Qt::AlignCenter | Qt::TextDontClip, QString::number(selectionOrder_));
}

QVariant QViewItemFixtureBeam::itemChange(GraphicsItemChange change, const QVariant& value)
{
    if (change == ItemPositionHasChanged && plan()) {
        const QORVTimerLocker locker("QViewItemFixtureBeam::itemChange ");
        // pos() is relative to the fixture, so moving the whole fixture does not lead here.
        beam_->SetPosition(pos().toPoint());
        markMoved(*fixture());
    } else if (change == ItemSelectedHasChanged && plan()) {
        selectionHasChanged();
    }
    return PlanItem::itemChange(change, value);
}

// A fixture is selected for as long as one of its beams is.
void QViewItemFixtureBeam::selectionHasChanged()
{
    // Of three beams selected in turn as 1, 2 and 3, dropping the second leaves 1 and 3; the
    // others are not renumbered.
    selectionOrder_ = isSelected() ? plan()->takeSelectionNumber() : 1;
    auto* parent = static_cast<QViewItemFixture*>(parentItem());
    parent->setSelected(std::any_of(parent->beams().begin(), parent->beams().end(),
                                    [](const QViewItemFixtureBeam* beam) { return beam->isSelected(); }));
}

// The fixture may have got another name or address.
void QViewItemFixtureBeam::hoverEnterEvent(QGraphicsSceneHoverEvent*)
{
    updateToolTip();
}

void QViewItemFixtureBeam::updateToolTip()
{
    QString text = fixture()->GetToolTip();
    // Both values go in at once, so a %1 in the fixture's own text is left as it is.
    if (fixture()->GetNbBeam() > 1) text = QString("%0\nBeam Index: %1").arg(text, QString::number(beam_->GetIndex()));
    setToolTip(plainToolTip(text));
}
