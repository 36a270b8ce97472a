/*
 * Checks how stored paths with backslashes and any letter case are matched to files below a root
 * folder. find() returns what exists, place() also names what is yet to be written, and a Placer
 * does the latter for several paths in a row. All of them answer with an empty string if a path
 * would lead out of the root.
 */
#include "support/StoredPath.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

class StoredPathTest : public testing::Test
{
protected:
    // The folders icon and Icon differ in case alone, so the tests need a file system that tells
    // them apart. The file secret.txt lies beside the root, as a target that must not be reached.
    void SetUp() override
    {
        root_ = folder_.filePath("Zephora");
        write("Zephora/Generic/Head Spot.zfl2");
        write("Zephora/icon/Presets/undef.ico");
        write("Zephora/Icon/Presets/Dimmer/Dimmer.ico");
        write("secret.txt");
    }

    // Creates an empty file and the folders above it. A failed assertion leaves only this
    // function; the test goes on, but counts as failed.
    void write(const QString& name)
    {
        QDir().mkpath(QFileInfo(folder_.filePath(name)).path());
        QFile file(folder_.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    }

    QTemporaryDir folder_;
    QString root_;
};

TEST_F(StoredPathTest, Find)
{
    struct Case
    {
        const char* stored;
        const char* found; // below the folder; null for nothing
    };
    const Case cases[] = {
        {"Generic\\Head Spot.zfl2", "/Generic/Head Spot.zfl2"},
        {"\\GENERIC\\\\head spot.ZFL2", "/Generic/Head Spot.zfl2"},
        {"Generic/.\\Head Spot.zfl2", "/Generic/Head Spot.zfl2"},
        {"generic", "/Generic"},
        {"", ""},
        // Two folders that differ in case alone: the one that has the file.
        {"icon\\presets\\UNDEF.ico", "/icon/Presets/undef.ico"},
        {"ICON\\Presets\\Dimmer\\dimmer.ico", "/Icon/Presets/Dimmer/Dimmer.ico"},
        {"icon\\Presets\\Dimmer\\Dimmer.ico", "/Icon/Presets/Dimmer/Dimmer.ico"},
        {"Generic\\Missing.zfl2", nullptr},
        {"..\\secret.txt", nullptr},
        {"Generic\\..\\..\\secret.txt", nullptr},
        {"..\\Zephora\\Generic", nullptr},
    };
    // An empty string in found means the root itself, a null pointer an empty result.
    for (const Case& c : cases)
        EXPECT_EQ(StoredPath::find(root_, c.stored), c.found ? root_ + c.found : QString()) << c.stored;
    // Added separately, because a null character within the literal would end the string there.
    EXPECT_TRUE(StoredPath::find(root_, QString("Generic") + QChar(0)).isEmpty());
}

TEST_F(StoredPathTest, Place)
{
    // Parts that exist take their spelling from the disk, so generic becomes Generic. New parts
    // keep theirs.
    EXPECT_EQ(StoredPath::place(root_, "generic\\New\\Par.zfl2"), root_ + "/Generic/New/Par.zfl2");
    EXPECT_EQ(StoredPath::place(root_, "GENERIC\\head spot.zfl2"), root_ + "/Generic/Head Spot.zfl2");
    EXPECT_TRUE(StoredPath::place(root_, "new\\..\\..\\secret.txt").isEmpty());
    EXPECT_TRUE(StoredPath::place(root_, "\\").isEmpty());
}

TEST_F(StoredPathTest, APlacerKnowsWhatItHasPlaced)
{
    StoredPath::Placer placer(root_);
    // The file appears only after this call. A name that differs in case alone must then lead to
    // it, not to a second file.
    EXPECT_EQ(placer.place("generic\\New.zfl2"), root_ + "/Generic/New.zfl2");
    write("Zephora/Generic/New.zfl2");
    EXPECT_EQ(placer.place("GENERIC\\NEW.zfl2"), root_ + "/Generic/New.zfl2");
    EXPECT_TRUE(placer.place("..\\secret.txt").isEmpty());
}

TEST_F(StoredPathTest, LinksLeadNowhereElse)
{
    ASSERT_TRUE(QFile::link(folder_.path(), root_ + "/out"));
    // Writing to a dangling link would create its target, which lies outside the root here.
    ASSERT_TRUE(QFile::link(folder_.filePath("absent"), root_ + "/dangling"));
    ASSERT_TRUE(QFile::link(root_ + "/Generic", root_ + "/inside"));
    EXPECT_TRUE(StoredPath::find(root_, "out\\secret.txt").isEmpty());
    EXPECT_TRUE(StoredPath::place(root_, "out\\new.txt").isEmpty());
    EXPECT_TRUE(StoredPath::place(root_, "dangling").isEmpty());
    // A link that stays within the root is followed, and the result keeps the link's name.
    EXPECT_EQ(StoredPath::find(root_, "Inside\\Head Spot.zfl2"), root_ + "/inside/Head Spot.zfl2");
}

} // namespace
