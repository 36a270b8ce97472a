/*
 * Links items to the plan they stand on; plan() casts without a check, so they belong in a
 * QViewScene2D only.
 */
#include "scenebuilder/plan/PlanItem.h"

#include "Core/patch/CORVFixture.h"
#include "app/ShowEdit.h"
#include "scenebuilder/plan/QViewScene2D.h"

#include <QPainter>

QViewScene2D* PlanItem::plan() const
{
    return static_cast<QViewScene2D*>(scene());
}

void PlanItem::beginPainting(QPainter& painter) const
{
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform | QPainter::TextAntialiasing,
                           plan()->options().antiAliasing);
}

void PlanItem::markMoved(const CORVFixture& fixture)
{
    // A position of 0, 0 counts as not placed yet.
    if (!fixture.GetPosition().isNull()) markShowModified();
}
