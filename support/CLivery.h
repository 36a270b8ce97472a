// Branding: what a customer's edition of the program is called and how it greets. Two editions exist, with the codes
// "CORVANE" and "KLT". Made by the program at its start; GUI thread.
#pragma once

#include <QPixmap>
#include <QString>

class CLivery
{
public:
    enum class SoftwareType { Any = 0, LibraryEditor = 13, MainProgram = 15 };

    virtual ~CLivery() = default;

    // Chooses the edition; false for a code that no edition has, the empty one included.
    bool InitSoftwareType(const QString& code, SoftwareType type);

    // Until an edition is chosen, texts and pictures are empty and the index is -1.
    QString GetStringCodeOem() const;
    int GetIndexOem() const;
    // The small edition, "KLT", has the black theme, one universe and fewer triggers, and works with the first
    // interface without asking.
    bool IsSmallEdition() const;
    // The name of the program.
    QString GetTitle() const;
    // The text beside the document's name in the window title.
    QString GetTitleBar() const;
    // The organisation, as settings and the system know it.
    QString GetWeb() const;
    QPixmap GetImageSplash() const;
    QPixmap GetIcon() const;
    // The splash of an edition that the library editor shows in place of its own; null for the maker's edition.
    QPixmap GetBitmapSplash() const;

    // Opens "Manual/manual_fr.pdf" beside the program for the language of that number, or else the English one. False
    // if there is none.
    bool StartStaticManual(int language) const;
    // Opens the edition's manual in the browser.
    bool StartOnlineManual(const QString& languageCode, SoftwareType type) const;

private:
    int edition_ = -1;
    SoftwareType type_ = SoftwareType::Any;
};
