/*
 * Checks how stored paths, written with backslashes and in any case, are turned into files of the
 * current installation. The first tests work on text alone. The later ones put files into a
 * TemporaryInstallation, which becomes the application folder, and then look them up, create,
 * remove or load them by their stored names. Attempts to leave that folder have to fail.
 */
#include "editor/support/IconFiles.h"
#include "editor/support/ScrambledFile.h"
#include "editor/support/paths/CDirectoryPath.h"
#include "editor/support/paths/PathText.h"
#include "tests/editor/support/TemporaryInstallation.h"

#include <gtest/gtest.h>

namespace zephora {
namespace {

TEST(PathText, IsNormalizedAndJoined)
{
    // Blanks around the text go and slashes turn into backslashes; a folder also gets a backslash
    // at its end.
    EXPECT_EQ(CFilePath(" a/b.x\t").text(), R"(a\b.x)");
    EXPECT_EQ(CDirectoryPath(" a/b ").text(), R"(a\b\)");
    EXPECT_LT(CFilePath("  ").CompareTo(CFilePath("a")), 0);
    EXPECT_EQ(CFilePath("A.X").CompareTo(CFilePath("a.x")), 0);

    // A text that starts with a backslash keeps only the drive or host of the folder, so the share
    // is dropped too. A relative folder has neither, so the text is simply appended. A text with
    // its own drive replaces the folder, and an empty one gives an empty path.
    const char* const joins[][3] = {
        {R"(C:\a\)", R"(b\c)", R"(C:\a\b\c)"},        {R"(C:\a\)", R"(\b)", R"(C:\b)"}, {R"(C:\a\)", "D:/b", R"(D:\b)"},
        {R"(\\host\share\)", R"(\b)", R"(\\host\b)"}, {R"(a\)", R"(\b)", R"(a\b)"},     {R"(a\)", "", ""},
    };
    for (const auto& [folder, text, joined] : joins)
        EXPECT_EQ(joinPath(folder, text).toStdString(), joined);
    // The folder name is found in any case and even at the end of a longer name: the tail starts
    // inside "myZEPHORA".
    EXPECT_EQ(findKnownFolderTail(R"(C:\myZEPHORA\3D projects\a)"), R"(ZEPHORA\3D projects\a)");
}

TEST(PathText, IsValidated)
{
    for (const char* valid : {R"(C:\a\b.x)", R"(\\host\share\b)", "b"})
        EXPECT_TRUE(CFilePath(valid).IsValid()) << valid;
    // Refused are an empty name, a colon that isn't behind a single drive letter, a drive without
    // a backslash, a doubled backslash, a wildcard, a control character and a path that ends as a
    // folder.
    for (const char* invalid : {"", "ab:c", "1:\\a", "C:a", R"(a\\b)", "a*", "a\x01", R"(a\)"})
        EXPECT_FALSE(CFilePath(invalid).IsValid()) << invalid;
    for (const char* text : {R"(\\host)", R"(\\?\a)", R"(\\\a)"})
        EXPECT_FALSE(isUncPath(text)) << text;
}

TEST(StoredFile, IsFoundAgainInThisInstallation)
{
    const TemporaryInstallation here;
    here.write("VistaneLibrary/Fixtures/Heads/Head.x1", "head");
    here.write("Loose.x", "loose");
    here.write("Empty.x", "");
    // A path from another computer is tried by its part from the library folder on, or else by its
    // bare file name in the application folder. Steps upwards don't lead out of it. An empty file
    // counts as unreadable, like a missing one.
    const std::pair<QString, QByteArray> cases[] = {
        {R"(D:\Old\vistanelibrary\FIXTURES\Heads\head.x1)", "head"},
        {here.path("VistaneLibrary/Fixtures/Heads/Head.x1"), "head"},
        {R"(C:\Somewhere\Else\Loose.x)", "loose"},
        {R"(VistaneLibrary\Loose.x)", ""}, // the folder exists, so the file is simply missing
        {R"(Missing\..\..\..\..\etc\passwd)", ""},
        {"Empty.x", ""},
        {"", ""},
    };
    for (const auto& [stored, content] : cases) {
        // Filled beforehand to show that a failed read empties it.
        QByteArray data = "old";
        EXPECT_EQ(readWholeFile(CFilePath(stored), data), !content.isEmpty()) << qPrintable(stored);
        EXPECT_EQ(data, content) << qPrintable(stored);
    }
}

TEST(InstalledFiles, MayLieBehindALinkedLibraryFolder)
{
    const TemporaryInstallation elsewhere;
    elsewhere.writeIcon("shared/icon/GStar.ico", Qt::red);
    elsewhere.write("secret.ico", "secret");
    // Must come second: each installation makes itself the application folder, and the last one
    // made wins.
    const TemporaryInstallation here;
    ASSERT_TRUE(QFile::link(elsewhere.path("shared"), here.path("Zephora")));
    EXPECT_EQ(findIconFile(applicationFolder(), R"(zephora\Icon\gstar)"), here.path("Zephora/icon/GStar.ico"));
    EXPECT_TRUE(isIconLoadable(applicationFolder(), "GStar"));
    // Followed through the link, ".." would reach secret.ico beside the shared folder, so the name
    // is refused.
    EXPECT_TRUE(findIconFile(applicationFolder(), R"(Zephora\..\secret)").isEmpty());
}

TEST(StoredFolder, IsMadeAndRemovedWithoutLeavingIt)
{
    const TemporaryInstallation here;
    here.write("Keep/file", "kept");
    EXPECT_TRUE(CDirectoryPath(R"(A\B)").Create());
    // Finds the folders made just before despite the other case, and so makes no second pair.
    EXPECT_TRUE(CDirectoryPath(R"(a\b)").Create());
    EXPECT_FALSE(QFile::exists(here.path("a")));
    // Refused although C would lie inside the application folder: the ".." is enough.
    EXPECT_FALSE(CDirectoryPath(R"(A\..\C)").Create());
    EXPECT_FALSE(CDirectoryPath(R"(A\..\Keep)").Remove());
    EXPECT_FALSE(CDirectoryPath(".").Remove());

    // Removing a folder that holds a link, or a link itself, must take the link away and leave its
    // target alone.
    QFile::link(here.path("Keep"), here.path("A/link"));
    QFile::link(here.path("Keep"), here.path("Link"));
    EXPECT_TRUE(CDirectoryPath("A").Remove());
    EXPECT_TRUE(CDirectoryPath("Link").Remove());
    EXPECT_FALSE(CDirectoryPath("A").Exists());
    EXPECT_EQ(here.read("Keep/file"), "kept");

    EXPECT_TRUE(CFilePath(R"(keep\FILE)").Remove());
    // The file is gone by now, and removing it again still counts as success.
    EXPECT_TRUE(CFilePath(R"(keep\FILE)").Remove());
    EXPECT_FALSE(QFile::exists(here.path("Keep/file")));
}

TEST(ScrambledFile, LoadsScrambledAndPlain)
{
    const TemporaryInstallation here;
    QImage picture(4, 3, QImage::Format_RGB32);
    picture.fill(Qt::red);
    picture.save(here.path("plain.png"));
    ASSERT_TRUE(copyFileScrambled(here.path("plain.png"), here.path("scrambled.evg")));
    EXPECT_NE(here.read("scrambled.evg"), here.read("plain.png"));
    for (const char* name : {"plain.png", "scrambled.evg"})
        EXPECT_EQ(CEncrypted3DFile().LoadTexture(CFilePath(name)), picture) << name;

    ASSERT_TRUE(copyFileUnscrambled(here.path("scrambled.evg"), here.path("back.png")));
    // A copy whose source is missing fails without touching the target made one line earlier.
    EXPECT_FALSE(copyFileUnscrambled(here.path("missing"), here.path("back.png")));
    EXPECT_EQ(here.read("back.png"), here.read("plain.png"));
}

TEST(IconFiles, FollowOneRule)
{
    const TemporaryInstallation here;
    const QString folder = applicationFolder();
    const QString open = here.writeIcon("Zephora/icon/GOpen.ico", Qt::white);
    // A bare name is looked up in Zephora/icon, in any case and without its extension.
    EXPECT_EQ(findIconFile(folder, "gopen"), open);
    EXPECT_EQ(findIconFile(folder, R"(zephora\icon\GOpen)"), open);
    here.writeIcon("Zephora/icon/Presets/Undef.ico", Qt::white);
    // There is no folder Undef here; the icon of that name one level higher is used.
    EXPECT_TRUE(isIconLoadable(folder, R"(Zephora\icon\Presets\Undef\undef)"));

    here.write("Zephora/icon/GNew.ico", "no picture");
    EXPECT_FALSE(isIconLoadable(folder, "GNew"));
    here.writeIcon("Zephora/icon/GNew.ico", Qt::white);
    // The outcome of a probe is remembered, so without this call the failed one for GNew could
    // still be the answer.
    forgetIconProbes();
    EXPECT_TRUE(isIconLoadable(folder, "GNew"));
}

} // namespace
} // namespace zephora
