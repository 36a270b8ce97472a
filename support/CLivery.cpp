/*
 * Keeps a table of editions and answers questions about the chosen one. InitSoftwareType stores
 * the edition's place in the table, and the getters read from there. That place is -1 before the
 * choice, so whatever indexes the table has to check it first. Manuals are handed to the desktop
 * to open.
 */
#include "support/CLivery.h"

#include "support/QtTralex.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QGuiApplication>
#include <QUrl>

#include <array>

namespace {

struct Edition
{
    const char* code;
    int index;
    const char* title;
    const char* titleBar;
    const char* organisation;
    const char* pictures;
    const char* manuals;
    bool isSmall;
};

constexpr std::array<Edition, 2> kEditions = {{
    {"CORVANE", 0, "Corvane", "Lighting control", "Corvane", ":/livery/corvane/", "https://corvane.example/manuals/",
     false},
    {"KLT", 1, "KLT", "Lighting control", "KLT", ":/livery/klt/", "", true},
}};

// The member pointer picks the column, so one check for a missing edition serves all the texts.
QString text(int edition, const char* Edition::*field)
{
    return edition < 0 ? QString() : QString::fromUtf8(kEditions[edition].*field);
}

// A picture at the density of the densest screen.
QPixmap picture(int edition, const QString& name)
{
    if (edition < 0) return {};
    // Any ratio above 1, such as 1.25, takes the dense picture. Qt recognises "@2x" in the name
    // and lays the picture out at half its pixel size.
    const bool dense = qGuiApp && qGuiApp->devicePixelRatio() > 1;
    return QPixmap(text(edition, &Edition::pictures) + name + (dense ? "@2x.png" : ".png"));
}

} // namespace

bool CLivery::InitSoftwareType(const QString& code, SoftwareType type)
{
    for (size_t i = 0; i < kEditions.size(); ++i) {
        // The code must match exactly, capitals included. After a failure, the earlier edition and
        // type stay in force.
        if (code != kEditions[i].code) continue;
        edition_ = static_cast<int>(i);
        type_ = type;
        return true;
    }
    return false;
}

QString CLivery::GetStringCodeOem() const
{
    return text(edition_, &Edition::code);
}

int CLivery::GetIndexOem() const
{
    return edition_ < 0 ? -1 : kEditions[edition_].index;
}

bool CLivery::IsSmallEdition() const
{
    return edition_ >= 0 && kEditions[edition_].isSmall;
}

QString CLivery::GetTitle() const
{
    return text(edition_, &Edition::title);
}

QString CLivery::GetTitleBar() const
{
    // Without the check for an edition, the title would be " library editor" with no name before
    // it.
    if (edition_ >= 0 && type_ == SoftwareType::LibraryEditor) return GetTitle() + " library editor";
    return text(edition_, &Edition::titleBar);
}

QString CLivery::GetWeb() const
{
    return text(edition_, &Edition::organisation);
}

QPixmap CLivery::GetImageSplash() const
{
    return picture(edition_, "splash");
}

QPixmap CLivery::GetIcon() const
{
    return picture(edition_, "icon");
}

QPixmap CLivery::GetBitmapSplash() const
{
    return IsSmallEdition() ? GetImageSplash() : QPixmap();
}

bool CLivery::StartStaticManual(int language) const
{
    // Number 0 is the fallback. The first file that exists decides: if the desktop can't open it,
    // the result is false and the other one isn't tried.
    for (const int candidate : {language, 0}) {
        const QString file = QCoreApplication::applicationDirPath() + "/Manual/manual_" +
                             QtTralex::getCodeOfLanguage(candidate) + ".pdf";
        if (QFileInfo::exists(file)) return QDesktopServices::openUrl(QUrl::fromLocalFile(file));
    }
    return false;
}

bool CLivery::StartOnlineManual(const QString& languageCode, SoftwareType /*one manual covers both programs*/) const
{
    const QString address = text(edition_, &Edition::manuals);
    // The language code is appended as it is, so an address in the table has to end with its
    // slash.
    return !address.isEmpty() && QDesktopServices::openUrl(QUrl(address + languageCode));
}
