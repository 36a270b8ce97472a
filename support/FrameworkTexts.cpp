#include "support/FrameworkTexts.h"

#include "support/QtTralex.h"

namespace {

// The themes of KDE and GNOME name every button with a letter, and a message box takes it without Alt: the next letter
// that somebody types would close a warning unread. In Qt's own theme only Yes and No have one.
bool hasNeedlessLetter(const QString& context, const QString& text)
{
    const bool isOfTheme = context == QLatin1String("KStandardGuiItem") || context == QLatin1String("QGnomeTheme");
    return isOfTheme && text != QLatin1String("&Yes") && text != QLatin1String("&No");
}

} // namespace

QString FrameworkTexts::translate(const char* context, const char* text, const char*, int) const
{
    QString english = QString::fromUtf8(text);
    if (hasNeedlessLetter(context, english)) english.remove('&');
    return QtTralex::tr(english);
}
