// The editor's main frame without a document, in a home of its own that holds the library that ships.
#pragma once

#include "editor/app/CMainFrame.h"
#include "editor/app/documents/CChildFrame.h"
#include "editor/app/documents/CMultiDocManager.h"
#include "editor/app/documents/CZephoraDoc.h"
#include "editor/formats/LibraryFile.h"
#include "support/CLivery.h"
#include "tests/editor/EditorTest.h"
#include "tests/editor/PrivateHome.h"
#include "tests/support/dialogs/DialogUser.h"

#include <QAction>

namespace zephora {

class FrameTest : public ContextTest
{
protected:
    FrameTest()
    {
        QFile::link(QCoreApplication::applicationDirPath() + "/Zephora", home.path("Zephora"));
        QDir().mkpath(home.path("out"));
        frame.show();
    }

    static CLivery edition(const char* code)
    {
        CLivery livery;
        livery.InitSoftwareType(code, CLivery::SoftwareType::LibraryEditor);
        return livery;
    }

    // Writes a laser, which is saved without questions, with a mode for each of the channel counts.
    QString writeLibrary(const QString& name, const QVector<int>& channelCounts = {1})
    {
        CLibZFL library;
        library.fixtureType = FixtureType::Laser;
        for (const int count : channelCounts) {
            CZFLMode& mode = *library.modes.emplace_back(std::make_unique<CZFLMode>());
            for (int i = 0; i < count; ++i)
                mode.channels.emplace_back(std::make_unique<CZFLChannel>())->name = "Channel";
        }
        return home.write(name, writeZfl2(library));
    }

    // Changes something that every format keeps.
    static CZephoraDoc& change(CZephoraDoc& document)
    {
        ++document.library.sizeX;
        document.SetModifiedFlag();
        return document;
    }

    PrivateHome home;
    DialogUser user;
    const CLivery oem = edition("CORVANE");
    CMainFrame frame{context, oem};
    CMultiDocManager& documents = frame.documents();
};

} // namespace zephora
