// A fixture on the plan: the dark body under its beams, which are its children. Moving it moves the fixture in the
// show.
#pragma once

#include "scenebuilder/plan/PlanItem.h"

#include <QPainterPath>

class CORVFixture;
class QViewItemFixtureBeam;

class QViewItemFixture : public PlanItem
{
public:
    enum { Type = UserType + 1 };

    // With an item for each beam, where the show has them.
    explicit QViewItemFixture(CORVFixture* fixture);

    CORVFixture* fixture() const { return fixture_; }
    const QList<QViewItemFixtureBeam*>& beams() const { return beams_; }

    void setAllSelected(bool selected);
    // 0 to 1, for fading in.
    void setPresence(double share);
    // For a fixture that was never placed: lays the beams out as the library has them.
    void spreadBeams();
    // Moves the beams to where the item's transformation shows them, and resets it.
    void applyTransform();

    int type() const override { return Type; }
    QRectF boundingRect() const override { return bounds_; }
    QPainterPath shape() const override { return outline_; }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget* widget) override;

protected:
    QVariant itemChange(GraphicsItemChange change, const QVariant& value) override;

private:
    void updateOutline();

    CORVFixture* fixture_;
    QList<QViewItemFixtureBeam*> beams_;
    QPainterPath outline_;
    QRectF bounds_;
};
