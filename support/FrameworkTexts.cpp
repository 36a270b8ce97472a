#include "support/FrameworkTexts.h"

#include "support/QtTralex.h"

QString FrameworkTexts::translate(const char*, const char* text, const char*, int) const
{
    return QtTralex::tr(QString::fromUtf8(text));
}
