/*
 * Adds one action for each marking colour, with a filled square as its icon. Labels count from 1,
 * so palette colour 0 reads "Color 1".
 */
#include "views/ColorActions.h"

#include "support/QtTralex.h"
#include "support/style/QORVStyle.h"

#include <QActionGroup>

void addColorActions(QActionGroup& group)
{
    for (int color = 0; color < QORVStyle::kMarkingColorCount; ++color) {
        QPixmap picture(20, 20);
        picture.fill(QORVStyle::getPaletteColor(color));
        group.addAction(QIcon(picture), QtTralex::tr("Color") + QStringLiteral(" %1").arg(color + 1));
    }
}
