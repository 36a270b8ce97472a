#include "devices/interfaces/VAK_IoPortInterface.h"

#include "runtime/VAK_Error.h"

bool VAK_IoPortInterface::readWheel(int, bool&, int&)
{
    createError(VAK_NotSupported);
    return false;
}
