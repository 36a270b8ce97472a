/*
 * Checks the arithmetic behind fixture pictures, then the pictures themselves. The first tests
 * call the colour and mask functions with fixed numbers. The others share a class that builds a
 * temporary library folder, makes it the current directory and reads a fixture from XML text,
 * after which they compare single pixels or picture sizes.
 */
#include "Core/library/FixturePicture.h"
#include "Core/library/CZFLFixture.h"
#include "Core/patch/ColorTools.h"
#include "support/ScrambledResource.h"
#include "tests/Core/TestHost.h"

#include <QDir>
#include <QTemporaryDir>
#include <QXmlStreamReader>

#include <gtest/gtest.h>

namespace {

QColor centerOf(const QPixmap& icon)
{
    return icon.toImage().pixelColor(22, 22);
}

TEST(ColorTools, InterpolatesTowardTheFirstValue)
{
    EXPECT_EQ(interpolate(3, 0, 10, 100, 0), 70);
    // The exact value is 49.8 here and 50.2 in the next line; each is rounded toward the first of
    // the two end values, to 49 and to 51.
    EXPECT_EQ(interpolate(127, 0, 255, 0, 100), 49);
    EXPECT_EQ(interpolate(127, 0, 255, 100, 0), 51);
    // An empty range has no slope to follow, so the result is the mean of 10 and 20.
    EXPECT_EQ(interpolate(1, 4, 4, 10, 20), 15);
    EXPECT_EQ(interpolateRange(0, 0, 255, 10, 100), 25);
    EXPECT_EQ(interpolateRange(0, 0, 255, 300, 300), 1);
    EXPECT_EQ(interpolateRange(0, 0, 255, 0, 100), -1);
}

TEST(ColorTools, MixesAsFiltersDo)
{
    EXPECT_EQ(mixColors(Qt::red, Qt::yellow), QColor(Qt::red));
    // Each part is the sum less 255, but at least 0: 200 + 100 - 255 = 45, and 100 + 100 - 255
    // falls below 0. The alpha of 0 is dropped.
    EXPECT_EQ(mixRgb(qRgba(200, 100, 255, 0), qRgb(100, 100, 255)), qRgb(45, 0, 255));
    EXPECT_EQ(colorFromColorRef(colorToColorRef(QColor(1, 2, 3))), QColor(1, 2, 3));
    EXPECT_EQ(colorToColorRef(Qt::red), int(0xFF0000FF));
}

TEST(FixturePicture, CutsADiscOutOfThePicture)
{
    QImage picture(45, 45, QImage::Format_ARGB32);
    picture.fill(Qt::white);
    drawBeamMask(picture, 100);
    EXPECT_EQ(qAlpha(picture.pixel(0, 0)), 255);
    drawBeamMask(picture, 50);
    // This pixel is 9 rows above the centre and the next one 13, so the edge of the disc lies
    // between them.
    EXPECT_EQ(qAlpha(picture.pixel(22, 13)), 255);
    EXPECT_EQ(qAlpha(picture.pixel(22, 9)), 0);
}

// A fixture with a dimmer, a shutter, red, green, blue and a gobo wheel, and a library folder with one gobo that is
// smaller than the icon.
class MakeFixtureIcon : public testing::Test
{
protected:
    void SetUp() override
    {
        formerFolder_ = QDir::currentPath();
        ASSERT_TRUE(QDir(folder_.path()).mkpath("Zephora/icon"));
        // Must come after mkpath and before storeGobo, which writes to relative names.
        QDir::setCurrent(folder_.path());
        storeGobo("Zephora/icon/GBar.evg");
        storeGobo("outside.evg");
        storeGobo("Zephora/icon/huge.evg", QSize(4001, 30));

        // The channels stand in the order of the level lists in the tests. The icon name differs
        // from GBar.evg in letter case, slashes and ending, and must be found all the same.
        QXmlStreamReader reader(R"(<ZFLLIBRARY><ZFLPROPERTIES/><ZFLMODES><ZFLMODE>
            <ZFLCHANNEL ZFLCHANNELTYPE="7"><ZFLPRESETS>
              <ZFLPRESET ZFLPRESETTYPE="4" ZFLPRESETDMXEND="255" ZFLPRESETPARAMMAX="100"/></ZFLPRESETS></ZFLCHANNEL>
            <ZFLCHANNEL ZFLCHANNELTYPE="15"><ZFLPRESETS>
              <ZFLPRESET ZFLPRESETTYPE="20" ZFLPRESETDMXEND="9"/>
              <ZFLPRESET ZFLPRESETTYPE="19" ZFLPRESETDMXSTART="10" ZFLPRESETDMXEND="255"/></ZFLPRESETS></ZFLCHANNEL>
            <ZFLCHANNEL ZFLCHANNELTYPE="25"/><ZFLCHANNEL ZFLCHANNELTYPE="26"/><ZFLCHANNEL ZFLCHANNELTYPE="27"/>
            <ZFLCHANNEL ZFLCHANNELTYPE="8"><ZFLPRESETS>
              <ZFLPRESET ZFLPRESETTYPE="7" ZFLPRESETICON="zephora\Icon\gbar" ZFLPRESETDMXEND="255"/>
            </ZFLPRESETS></ZFLCHANNEL>
            </ZFLMODE></ZFLMODES></ZFLLIBRARY>)");
        reader.readNextStartElement();
        fixture_.ReadXml(reader);
    }

    // Runs before folder_ is destroyed, so the temporary folder is no longer the current directory
    // when it is deleted.
    void TearDown() override { QDir::setCurrent(formerFolder_); }

    // A white bar.
    static void storeGobo(const QString& fileName, const QSize& size = {90, 30})
    {
        QImage bar(size, QImage::Format_ARGB32);
        bar.fill(Qt::white);
        bar.save("bar.png");
        QFile picture("bar.png");
        ASSERT_TRUE(picture.open(QIODevice::ReadOnly));
        QByteArray content = picture.readAll();
        scrambleResource(content);
        QFile file(fileName);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
    }

    QString formerFolder_;
    QTemporaryDir folder_;
    CZFLFixture fixture_;
};

TEST_F(MakeFixtureIcon, ShowsColorAndBrightness)
{
    // A level of -1 leaves its channel out. In the first case 200 of 255 is 78 percent, a grey of
    // 198, and green becomes 128 + 198 - 255 = 71.
    const struct
    {
        QVector<short> levels;
        QColor expected;
    } cases[] = {{{200, -1, 255, 128, 0, -1}, QColor(198, 71, 0)},
                 {{127, -1, -1, -1, -1, -1}, QColor(124, 124, 124)},
                 {{-1, 255, 255, 0, 0, -1}, Qt::red},
                 {{-1, 0, 255, 255, 255, -1}, Qt::black},
                 {{}, Qt::white}};
    for (const auto& [levels, expected] : cases)
        EXPECT_EQ(centerOf(makeFixtureIcon(fixture_, levels)), expected);
}

TEST_F(MakeFixtureIcon, CentersASmallGobo)
{
    const CZFLPreset* gobo = fixture_.GetChannel(5)->GetPreset(0);
    EXPECT_EQ(gobo->GetEvgImage().size(), QSize(45, 15));

    const QImage icon = makeFixtureIcon(fixture_, {-1, -1, -1, -1, -1, 0}).toImage();
    // The 15 rows of the bar fill rows 15 to 29 of 45, so row 22 is lit while rows 5 and 40 stay
    // dark.
    EXPECT_EQ(icon.pixelColor(22, 22), QColor(Qt::white));
    EXPECT_EQ(icon.pixelColor(22, 5), QColor(Qt::black));
    EXPECT_EQ(icon.pixelColor(22, 40), QColor(Qt::black));
}

TEST_F(MakeFixtureIcon, TellsApartGobosThatDifferOnlyInLetterCase)
{
    storeGobo("Zephora/icon/GTwin.evg");
    storeGobo("Zephora/icon/Gtwin.evg", {30, 90});
    CZFLPreset preset;
    preset.icon = R"(Zephora\icon\GTwin)";
    EXPECT_EQ(preset.GetEvgImage().size(), QSize(45, 15));
    preset.icon = R"(Zephora\icon\Gtwin)";
    EXPECT_EQ(preset.GetEvgImage().size(), QSize(15, 45));
}

TEST_F(MakeFixtureIcon, TakesNoPictureFromOutsideTheLibraryAndNoHugeOne)
{
    CZFLPreset preset;
    // outside.evg is a valid picture, so it is refused for its place and not for its content.
    for (const char* icon : {"Zephora\\..\\outside", "outside", "Zephora\\icon\\huge", "Zephora\\icon\\missing"}) {
        preset.icon = icon;
        EXPECT_EQ(preset.GetEvgImage().size(), QSize(45, 45)) << icon;
        EXPECT_TRUE(preset.GetIcoImage().isNull()) << icon;
    }

    // A picture that was missing is found now, in the library folder of the program wherever that was started from.
    storeGobo("Zephora/icon/missing.evg");
    // The preset still names the missing picture from the last pass of the loop. The failed lookup
    // must not be remembered, or the file would not be found below.
    QDir::setCurrent(formerFolder_);
    EXPECT_EQ(preset.GetEvgImage().size(), QSize(45, 45));
    TestHost host;
    host.folder = folder_.path() + "/Zephora/";
    EXPECT_EQ(preset.GetEvgImage().size(), QSize(45, 15));
}

} // namespace
