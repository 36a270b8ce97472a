/*
 * Finds out whether an edit made a difference by comparing the show's out-mode state before and
 * after it. Without a show both states are empty, hence equal.
 */
#include "app/ShowEdit.h"

#include "Core/show/CORVShow.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"

namespace {

QByteArray outModes()
{
    const CORVShow* show = theApp()->currentShow();
    return show ? show->GetOutModeState() : QByteArray();
}

} // namespace

void markShowModified()
{
    if (MainWindowInterface* window = theApp()->mainWindow()) window->setModified(true);
}

OutModeEdit::OutModeEdit() : before_(outModes()) {}

OutModeEdit::~OutModeEdit()
{
    if (outModes() != before_) markShowModified();
}
