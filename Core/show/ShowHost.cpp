#include "Core/show/ShowHost.h"

namespace {
// Set while the program starts, before it has a second thread.
ShowHost* theHost = nullptr;
} // namespace

ShowHost::~ShowHost()
{
    if (theHost == this) theHost = nullptr;
}

ShowHost* ShowHost::instance()
{
    return theHost;
}

void ShowHost::setInstance(ShowHost* host)
{
    theHost = host;
}
