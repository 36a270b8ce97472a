#include "scenebuilder/plan/PlanItem.h"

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

void PlanItem::markShowModified()
{
    ::markShowModified();
}
