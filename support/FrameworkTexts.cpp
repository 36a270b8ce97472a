#include "support/FrameworkTexts.h"

#include "support/QtTralex.h"

#include <QCoreApplication>
#include <QDialogButtonBox>
#include <QEvent>
#include <QMessageBox>
#include <QPushButton>

namespace {

// The themes of KDE and GNOME name every button with a letter, and a message box takes it without Alt: the next letter
// that somebody types would close a warning unread. In Qt's own theme only Yes and No have one.
bool hasNeedlessLetter(const QString& context, const QString& text)
{
    const bool isOfTheme = context == QLatin1String("KStandardGuiItem") || context == QLatin1String("QGnomeTheme");
    return isOfTheme && text != QLatin1String("&Yes") && text != QLatin1String("&No");
}

void translateAnswers(const QMessageBox& box)
{
    const QDialogButtonBox theme(QDialogButtonBox::Yes | QDialogButtonBox::No);
    const auto translate = [&](QMessageBox::StandardButton answer, const QString& text) {
        QAbstractButton* const button = box.button(answer);
        const QAbstractButton* const ofTheme = theme.button(QDialogButtonBox::StandardButton(answer));
        // The program may have set another text.
        if (button && button->text() == ofTheme->text()) button->setText(text);
    };
    translate(QMessageBox::Yes, QtTralex::tr("&Yes"));
    translate(QMessageBox::No, QtTralex::tr("&No"));
}

} // namespace

FrameworkTexts::FrameworkTexts()
{
    QCoreApplication::instance()->installEventFilter(this);
}

QString FrameworkTexts::translate(const char* context, const char* text, const char*, int) const
{
    QString english = QString::fromUtf8(text);
    if (hasNeedlessLetter(context, english)) english.remove('&');
    return QtTralex::tr(english);
}

bool FrameworkTexts::eventFilter(QObject* object, QEvent* event)
{
    // KDE's theme asks no translator for Yes and No: it has them in the language of the desktop.
    if (event->type() == QEvent::Polish)
        if (const auto* box = qobject_cast<const QMessageBox*>(object)) translateAnswers(*box);
    return false;
}
