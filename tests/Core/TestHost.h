// Stands in for the application around a show.
#pragma once

#include "Core/show/CORVShow.h"
#include "Core/show/ShowHost.h"

#include <QStringList>
#include <QUndoStack>

// Hands out a fixed show and an undo stack, and keeps what the show's code reports: refreshes are
// only counted, and a warning's text is stored without its first argument. Nothing here deletes
// the show, so it must outlive the host's use.
class TestHost : public ShowHost
{
public:
    // Makes this host the current instance at once, so a second host takes the place of the first.
    explicit TestHost(CORVShow* currentShow = nullptr) : show(currentShow) { setInstance(this); }

    CORVShow* currentShow() const override { return show; }
    QUndoStack* undoStack() const override { return &stack; }
    void finishChanges() override {}
    void refreshAll() override { ++refreshes; }
    void refreshView() override { ++refreshes; }
    void warn(const QString&, const QString& text) override { warnings.append(text); }
    QString libraryFolder() const override { return folder; }
    QString askForMissingLibrary(const QString& libraryName) override
    {
        // The empty answer gives no replacement, so only the name is kept.
        missingLibraries.append(libraryName);
        return {};
    }
    bool allowsLtp() const override { return ltp; }
    QString versionText() const override { return QStringLiteral("1.2.3"); }
    bool wantsDebugLines() const override { return false; }
    void setDebugLine(int, const QString&, double) override {}

    CORVShow* show;
    mutable QUndoStack stack;
    QString folder;
    bool ltp = true;
    int refreshes = 0;
    QStringList warnings;
    QStringList missingLibraries;
};
