/*
 * Checks a tree of lamp files against a small library that is built on disk for each test. Folders
 * hold fixtures, and a fixture gets rows for its modes once it is selected, provided there are
 * several. Choosing a mode still yields the path of its fixture, and updateModes brings those rows
 * in line with files that have changed since. Dragging is possible only for a fixture without mode
 * rows, and the drag data leads back to the fixture object itself.
 */
#include "widgets/patch/QControlFixtureList.h"

#include "Core/library/CZFLFixture.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QMimeData>
#include <QMouseEvent>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

namespace {

// A library of its own in the current folder, which is where the program looks first.
class QControlFixtureListTest : public testing::Test
{
protected:
    // The old folder is read before the body changes it, so that the destructor can go back.
    QControlFixtureListTest() : before(QDir::currentPath())
    {
        const QString shipped = QCoreApplication::applicationDirPath() + "/Zephora/Generic/";
        const QDir library(folder.path() + "/Zephora");
        // The folder "icon" and the file notes.txt are there to be left out of the list, while
        // "Maker 2.0" is to appear although it is empty.
        for (const char* name : {"lasers", "Maker 2.0", "icon"})
            library.mkpath(name);
        // The capital suffix has to be recognized, and only the part after the last dot may be cut
        // off: the list shows "spot 1.5k".
        QFile::copy(shipped + "Moving Spot.zfl2", library.filePath("lasers/Spot 1.5K.ZFL2"));
        QFile::copy(shipped + "Dimmer.zfl2", library.filePath("Dimmer.zfl2"));
        QFile::copy(shipped + "Dimmer.zfl2", library.filePath("Dimmer 2.zfl2"));
        QFile::copy(shipped + "Dimmer.zfl2", library.filePath("notes.txt"));
        QDir::setCurrent(folder.path());
    }
    // Runs before the members are destroyed, so the temporary folder is no longer the current one
    // when it is removed.
    ~QControlFixtureListTest() override { QDir::setCurrent(before); }

    QTemporaryDir folder;
    QString before;
    // Hours by which replaced files are dated ahead; it grows with each replacement.
    int hour = 0;
};

TEST_F(QControlFixtureListTest, ShowsFoldersThenFixtures)
{
    const QControlFixtureList list;
    const QAbstractItemModel* model = list.model();
    QStringList names;
    for (int row = 0; row < model->rowCount(); ++row)
        names << model->index(row, 0).data().toString();
    EXPECT_EQ(names, QStringList({"LASERS", "MAKER 2.0", "dimmer", "dimmer 2"}));
    EXPECT_EQ(model->index(0, 0, model->index(0, 0)).data(), "spot 1.5k");
}

TEST_F(QControlFixtureListTest, ASelectedFixtureShowsItsModesOnce)
{
    QControlFixtureList list;
    EXPECT_TRUE(list.currentFixturePath().isNull());
    const QModelIndex lasers = list.model()->index(0, 0);
    const QModelIndex dimmer = list.model()->index(2, 0);
    // Selecting a folder also has to open it, since the Down key below is expected to reach the
    // lamp inside.
    list.setCurrentIndex(lasers);
    EXPECT_TRUE(list.currentFixturePath().isNull());

    // With the keys, which move the current item only after the selection.
    QTest::keyClick(&list, Qt::Key_Down);
    const QModelIndex spot = list.currentIndex();
    const QString path = list.currentFixturePath();
    EXPECT_EQ(QFileInfo(path).fileName(), "Spot 1.5K.ZFL2");
    ASSERT_EQ(list.model()->rowCount(spot), 2);
    // With several modes the list cannot know which one is meant, so the fixture's own row is not
    // draggable. The dimmer below has no mode rows and is.
    EXPECT_FALSE(spot.flags() & Qt::ItemIsDragEnabled);

    const QModelIndex secondMode = list.model()->index(1, 0, spot);
    EXPECT_EQ(secondMode.data(), "Mode 2: P T C G G P F S D");
    list.setCurrentIndex(secondMode);
    EXPECT_EQ(list.currentFixturePath(), path);
    EXPECT_EQ(list.model()->rowCount(secondMode), 0);
    // Coming back must not append the two modes again.
    list.setCurrentIndex(spot);
    EXPECT_EQ(list.model()->rowCount(spot), 2);

    list.setCurrentIndex(dimmer);
    EXPECT_EQ(list.model()->rowCount(dimmer), 0);
    EXPECT_TRUE(dimmer.flags() & Qt::ItemIsDragEnabled);
}

TEST_F(QControlFixtureListTest, TheModesFollowTheFile)
{
    QControlFixtureList list;
    const QString path = folder.filePath("Zephora/Dimmer.zfl2");
    list.selectFixture(path);
    const QModelIndex fixture = list.currentIndex();
    EXPECT_EQ(fixture.data(), "dimmer");
    // Nothing has changed since the file was read for the selection.
    EXPECT_FALSE(list.updateModes());

    const auto replaceBy = [&](const QString& source) {
        // QFile::copy does not overwrite, so the old file has to go first.
        QFile::remove(path);
        QFile::copy(source, path);
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::ReadWrite));
        // Replacements follow each other faster than a file time may be able to tell. The first is
        // dated one hour ahead, the second two, so each differs from the one before.
        file.setFileTime(QDateTime::currentDateTime().addSecs(++hour * 3600), QFileDevice::FileModificationTime);
    };
    replaceBy(folder.filePath("Zephora/lasers/Spot 1.5K.ZFL2"));
    EXPECT_TRUE(list.updateModes());
    ASSERT_EQ(list.model()->rowCount(fixture), 2);
    list.setCurrentIndex(list.model()->index(1, 0, fixture));
    EXPECT_FALSE(list.updateModes());

    // The lamp shrinks to one without mode rows while its second mode is selected, so the
    // selection loses its row.
    replaceBy(folder.filePath("Zephora/Dimmer 2.zfl2"));
    EXPECT_TRUE(list.updateModes());
    EXPECT_EQ(list.model()->rowCount(fixture), 0);
    EXPECT_TRUE(list.currentFixturePath().isNull()) << "the second mode is gone, and the first was never chosen";

    list.selectFixture(path);
    list.selectFixture(folder.filePath("Zephora/Dimmer 2.zfl2"));
    replaceBy(folder.filePath("Zephora/lasers/Spot 1.5K.ZFL2"));
    // The result speaks only of the chosen fixture, yet the rows of the others are refreshed too,
    // as the next check shows.
    EXPECT_FALSE(list.updateModes()) << "the chosen lamp is as it was";
    EXPECT_EQ(list.model()->rowCount(fixture), 2) << "another one was corrected";
}

TEST_F(QControlFixtureListTest, PullingAtAFixtureWithModesSelectsNothingElse)
{
    QControlFixtureList list;
    // Without animation the tree is fully open when expandAll returns, and visualRect gives the
    // final place.
    list.setAnimated(false);
    list.resize(300, 400);
    list.expandAll();
    const QModelIndex spot = list.model()->index(0, 0, list.model()->index(0, 0));
    const QPoint start = list.visualRect(spot).center();
    QTest::mousePress(list.viewport(), Qt::LeftButton, {}, start);
    // Built by hand so that the movement carries the left button as held. A view may answer such a
    // pull by selecting the rows it passes, and the lamp, having modes, cannot be dragged instead.
    QMouseEvent pull(QEvent::MouseMove, start + QPoint(0, 100), Qt::NoButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(list.viewport(), &pull);
    QTest::mouseRelease(list.viewport(), Qt::LeftButton, {}, start + QPoint(0, 100));
    EXPECT_EQ(list.currentIndex(), spot);
}

TEST(QControlFixtureListDragTest, OnlyItsOwnDragsHoldAFixture)
{
    CZFLFixture fixture;
    // The caller owns the drag data but not the fixture, which comes back as the same object and
    // has to outlive the drag.
    const std::unique_ptr<QMimeData> own(QControlFixtureList::dragData(&fixture));
    EXPECT_TRUE(own->hasFormat("ZFLFixture"));
    EXPECT_EQ(QControlFixtureList::draggedFixture(own.get()), &fixture);

    QMimeData foreign;
    // Both the format and the length fit a pointer, so neither is enough to accept the data. Taken
    // as an address, these bytes would give a result other than null.
    foreign.setData("ZFLFixture", QByteArray(sizeof(void*), '\x41'));
    EXPECT_EQ(QControlFixtureList::draggedFixture(&foreign), nullptr);
}

} // namespace
