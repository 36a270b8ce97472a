#include "app/ShowEdit.h"

#include "Core/show/CORVShow.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"

void markShowModified()
{
    if (MainWindowInterface* window = theApp()->mainWindow()) window->setModified(true);
}

OutModeEdit::OutModeEdit() : before_(theApp()->currentShow()->HashOutModes()) {}

OutModeEdit::~OutModeEdit()
{
    if (theApp()->currentShow()->HashOutModes() != before_) markShowModified();
}
