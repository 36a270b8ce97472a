// Whole, damaged and odd library files in the hands of both programs.
#include "Core/library/CZFLFixture.h"
#include "editor/formats/LibraryFile.h"
#include "editor/formats/TextLibraryFile.h"
#include "editor/support/WholeFile.h"
#include "support/ARACrypt.h"
#include "tests/editor/model/SampleFixtures.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <random>

namespace {

// A line for each mode, with the channels' types, names and presets.
std::string inTheEditor(const QByteArray& content)
{
    zephora::CLibZFL fixture;
    bool isTextLibrary = false;
    // Refused content and text libraries both give an empty string, the same result as a fixture
    // without modes in the main program, so the two functions can be compared directly.
    if (!readZfl2(fixture, content, &isTextLibrary) || isTextLibrary) return {};
    QString text;
    for (const auto& mode : fixture.modes) {
        for (const auto& channel : mode->channels) {
            // Type 7 named “é” with one preset of function 4 over the range 0 to 255 becomes "7
            // “é” 4:0-255, ". inTheMainProgram has to build exactly the same text.
            text += QString("%1 %2").arg(int(channel->type)).arg(channel->name);
            for (const auto& preset : channel->presets)
                text += QString(" %1:%2-%3").arg(int(preset->function)).arg(preset->dmxStart).arg(preset->dmxEnd);
            text += ", ";
        }
        text += '\n';
    }
    return text.toStdString();
}

std::string inTheMainProgram(const QByteArray& content)
{
    // One folder serves all calls and is removed when the program ends; every call replaces the
    // content of the same file, since this reader takes a path instead of bytes.
    static const QTemporaryDir folder;
    const QString path = folder.filePath("Lamp.zfl2");
    EXPECT_TRUE(zephora::replaceFileContent(path, content));
    const CZFLFixture fixture(path);
    QString text;
    for (int mode = 0; mode < fixture.GetNbMode(); ++mode) {
        for (int i = 0; i < fixture.GetNbChannel(mode); ++i) {
            const CZFLChannel& channel = *fixture.GetChannel(i, mode);
            text += QString("%1 %2").arg(channel.GetType()).arg(channel.GetName());
            for (int j = 0; j < channel.GetNbPreset(); ++j) {
                const CZFLPreset& preset = *channel.GetPreset(j);
                text += QString(" %1:%2-%3").arg(preset.type).arg(preset.dmxStart).arg(preset.dmxEnd);
            }
            text += ", ";
        }
        text += '\n';
    }
    return text.toStdString();
}

QByteArray scrambled(QByteArray text, const QString& key = ARACrypt::legacyKey())
{
    ARACrypt().ApplyKeyStream(key, text);
    return text;
}

TEST(BothPrograms, ReadTheSameFromOddFiles)
{
    // The ZFLMODES nested in Other must not be taken for the library's own, nor may the second,
    // empty ZFLLIBRARY in `end` displace the first.
    const QByteArray start = "<KWMFILE><Other/><ZFLLIBRARY><Other><ZFLMODES/></Other><ZFLPROPERTIES/>";
    // Sloppy values are read leniently: ' 7x' gives 7, '255.5' gives 255 and the absent start
    // gives 0. The bytes 93, E9 and 94 are “é” in Windows-1252.
    const QByteArray modes =
        "<ZFLMODES><Other/><ZFLMODE><ZFLCHANNEL ZFLCHANNELTYPE=' 7x' ZFLCHANNELNAME='\x93\xE9\x94'>"
        "<ZFLPRESETS><Other/><ZFLPRESET ZFLPRESETTYPE='4' ZFLPRESETDMXEND='255.5'/></ZFLPRESETS>"
        "</ZFLCHANNEL></ZFLMODE></ZFLMODES>";
    const QByteArray end = "</ZFLLIBRARY><ZFLLIBRARY/></KWMFILE>";
    const QByteArray whole = start + modes + end;
    const QByteArray rest = whole.right(50) + QByteArray(2 << 20, '\x80'); // left over from a longer file
    // Either key has to work, and neither a false encoding declaration nor anything after the
    // closing root tag may change the result.
    for (const QString& key : {ARACrypt::legacyKey(), ARACrypt::showFileKey()})
        for (const QByteArray& odd :
             {whole, "<?xml version='1.0' encoding='UTF-16'?>\n" + whole, whole + '\n', whole + whole, whole + rest}) {
            EXPECT_EQ(inTheMainProgram(scrambled(odd, key)), "7 “é” 4:0-255, \n") << odd.constData();
            EXPECT_EQ(inTheEditor(scrambled(odd, key)), "7 “é” 4:0-255, \n") << odd.constData();
        }

    // Refused in turn: nothing at all, plain text, a foreign key, a cut-off end, no root, a root
    // without a library, modes outside a library, a library without properties and a root of
    // another name.
    for (const QByteArray& other :
         {QByteArray(), whole, scrambled(whole, "another key"), scrambled(start + modes), scrambled(modes),
          scrambled("<KWMFILE><SCENES/></KWMFILE>"), scrambled("<KWMFILE>" + modes + "</KWMFILE>"),
          scrambled("<KWMFILE><ZFLLIBRARY>" + modes + end), scrambled(QByteArray(whole).replace("KWMFILE", "OTHER"))}) {
        EXPECT_EQ(inTheMainProgram(other), "") << other.constData();
        EXPECT_EQ(inTheEditor(other), "") << other.constData();
    }
}

// The main program takes what it imports from the editor's reader. Its own is only less strict about names.
TEST(BothPrograms, ReadDamagedFilesAlikeOrNotAtAll)
{
    zephora::CLibZFL head = zephora::sampleHead();
    const QByteArray whole = writeZfl2(head);
    const std::string content = inTheEditor(whole);
    // Without this, two readers that both return nothing would pass the comparisons below.
    ASSERT_FALSE(content.empty());
    EXPECT_EQ(inTheMainProgram(whole), content);

    // The fixed seed repeats the same damage on each run, so a reported place can be reproduced.
    std::mt19937 random(1);
    for (int round = 0; round < 300; ++round) {
        // The remainder stays below the size, so left(place) always lacks at least the last byte.
        const int place = int(random() % whole.size());
        EXPECT_EQ(inTheMainProgram(whole.left(place)), "") << place;
        EXPECT_EQ(inTheEditor(whole.left(place)), "") << place;

        QByteArray altered = whole;
        altered[place] = char(random());
        const std::string read = inTheEditor(altered);
        // One-sided on purpose: where the editor refuses the file, `read` is compared with itself
        // and the main program is not asked. Where the editor accepts it, both must agree.
        EXPECT_EQ(read.empty() ? read : inTheMainProgram(altered), read) << place;
    }
}

} // namespace
