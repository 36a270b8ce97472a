// Branding: what a customer's edition of the program is called and how it greets. Two editions exist, with the codes
// "CORVANE" and "KLT". Made by the program at its start; GUI thread.
#pragma once

#include <QPixmap>
#include <QString>

class CLivery
{
public:
    enum class SoftwareType { LibraryEditor = 13, MainProgram = 15 };

    virtual ~CLivery() = default;

    // Chooses the edition; false for a code that no edition has, the empty one included.
    bool InitSoftwareType(const QString& code, SoftwareType type);

    // Until an edition is chosen, texts and pictures are empty and the index is -1.
    QString GetStringCodeOem() const;
    int GetIndexOem() const;
    // The small edition, "KLT", has the black look, one universe and fewer triggers, and works with the first interface
    // without asking.
    bool IsSmallEdition() const;
    // The name of the program.
    QString GetTitle() const;
    // The text that stands beside the document's name in the window title.
    QString GetTitleBar() const;
    // The organisation, as settings and the system know it.
    QString GetWeb() const;
    QPixmap GetImageSplash() const;
    QPixmap GetIcon() const;

private:
    int edition_ = -1;
};
