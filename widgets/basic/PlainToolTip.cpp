/*
 * Escapes text that Qt would take for rich text; other text is returned unchanged.
 */
#include "widgets/basic/PlainToolTip.h"

#include <QTextDocument>

QString plainToolTip(const QString& text)
{
    return Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text) : text;
}
