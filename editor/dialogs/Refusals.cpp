/*
 * Words the refusals in one place: message boxes that have to be confirmed, and a passing tool tip
 * that shares its range text with one of them.
 */
#include "editor/dialogs/Refusals.h"

#include "editor/support/Words.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QFileInfo>
#include <QToolTip>

namespace zephora {
namespace {

QString limits(int lowest, int highest)
{
    return QtTralex::tr("Only numbers from %1 to %2 are possible here.").arg(lowest).arg(highest);
}

} // namespace

// Only the file's name is shown, without its folders, which keeps the message short.
void refusePicture(QWidget* parent, const QString& file)
{
    Dialogs::warning(parent, getWordText(Word::Warning),
                     QtTralex::tr("%1 can't be opened. It is damaged, or no picture.").arg(QFileInfo(file).fileName()));
}

void refuseNumber(QWidget* parent, int lowest, int highest)
{
    Dialogs::warning(parent, getWordText(Word::Warning), limits(lowest, highest));
}

void showLimits(QWidget& box, int lowest, int highest)
{
    // The tool tip wants screen coordinates, hence the mapping of the box's lower left corner.
    QToolTip::showText(box.mapToGlobal(box.rect().bottomLeft()), limits(lowest, highest), &box);
}

} // namespace zephora
