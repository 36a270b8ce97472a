// A beam on the plan: a disc that shows its live output, and its number while it is selected.
#pragma once

#include "scenebuilder/plan/BeamPicture.h"
#include "scenebuilder/plan/PlanItem.h"

class CORVFixture;
class QViewItemFixture;

class QViewItemFixtureBeam : public PlanItem
{
public:
    enum { Type = UserType + 2 };
    static constexpr int kSize = 50;
    static constexpr QPointF kCentre{kSize / 2, kSize / 2};

    QViewItemFixtureBeam(CORVFixtureBeam* beam, QViewItemFixture* parent);

    CORVFixture* fixture() const;
    CORVFixtureBeam* beam() const { return beam_; }
    const BeamPicture& picture() const { return picture_; }

    // Beams are numbered as they are selected; fans, phasing and arrangements follow the numbers.
    int selectionOrder() const { return selectionOrder_; }
    void setSelectionOrder(int order);

    int type() const override { return Type; }
    QRectF boundingRect() const override { return {0, 0, kSize, kSize}; }
    QPainterPath shape() const override;
    void paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget* widget) override;
    // Follows the live values; with the playback mutex held.
    void advance(int phase) override;

protected:
    QVariant itemChange(GraphicsItemChange change, const QVariant& value) override;
    void hoverEnterEvent(QGraphicsSceneHoverEvent* event) override;

private:
    void selectionHasChanged();
    void updateToolTip();
    void paintNumber(QPainter& painter) const;

    CORVFixtureBeam* beam_;
    BeamPicture picture_;
    int selectionOrder_ = 0;
    bool showsOutMode_ = false;
};
