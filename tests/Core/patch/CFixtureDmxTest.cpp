#include "Core/patch/CFixtureDmx.h"
#include "tests/Core/ShowBuilder.h"

#include <gtest/gtest.h>

using namespace ShowBuilder;

namespace {

constexpr int kRed = 0x0000FF;
constexpr int kGreen = 0x00FF00;
constexpr int kBlue = 0xFF0000;
constexpr int kWhite = 0xFFFFFF;

QVector<int> outputsOf(const CFixtureDmx& values)
{
    QVector<int> levels;
    for (const uchar level : values.GetOutput())
        levels.append(level);
    return levels;
}

} // namespace

TEST(CFixtureDmxTest, aBeamWithoutDimmerChannelDimsItsColours)
{
    const auto rgb = library({channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue)});
    CORVFixture fixture(rgb.get());
    CFixtureDmx values(&fixture);
    values.SetValue(0, 255);
    values.SetBeamDimmer(128, 0);
    values.UpdateBeamColor();
    EXPECT_EQ(values.GetRequestedValue(0), 255);
    EXPECT_EQ(outputsOf(values), (QVector<int>{128, 0, 0}));
    EXPECT_EQ(values.GetBeamColor(0), QColor(128, 0, 0));
}

TEST(CFixtureDmxTest, theDimmerSpansTheLinearPreset)
{
    const struct
    {
        QString presets;
        int dimmer;
        int level;
    } cases[] = {
        {preset(CZFLPreset::Dimmer, 10, 200), 0, 10},
        {preset(CZFLPreset::Dimmer, 10, 200), 255, 200},
        {preset(CZFLPreset::FixedDimmer, 0, 9) + preset(CZFLPreset::Dimmer, 10, 200), 128, 105},
        {preset(CZFLPreset::ShutterOpen, 0, 255), 128, 0},
    };
    for (const auto& each : cases) {
        const auto dimmer = library({channel(CZFLChannel::Dimmer, {}, each.presets)});
        CORVFixture fixture(dimmer.get());
        fixture.GetFirstBeam()->SetDimmer(each.dimmer);
        EXPECT_EQ(fixture.GetDmxValue(0), each.level) << each.dimmer;
        EXPECT_EQ(fixture.GetDmx().GetBeamDimmer(0), 255);
    }

    const auto fineDimmer =
        library({coarse(CZFLChannel::Dimmer, 1, preset(CZFLPreset::Dimmer, 10, 200)), fine(CZFLChannel::Dimmer, 0)});
    CORVFixture fixture(fineDimmer.get());
    fixture.GetFirstBeam()->SetDimmer(200);
    EXPECT_EQ(outputsOf(fixture.GetDmx()), (QVector<int>{200, 200}));
    EXPECT_EQ(fixture.GetFirstBeam()->GetDimmer(), 200);
}

TEST(CFixtureDmxTest, coloursMixOnWhateverTheBeamHas)
{
    const auto cmy = library({channel(CZFLChannel::Cyan), channel(CZFLChannel::Magenta), channel(CZFLChannel::Yellow)});
    const auto rgbw =
        library({channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue),
                 channel(CZFLChannel::MixColor, "ZFLCHANNELCOLORMIN=\"0\" ZFLCHANNELCOLORMAX=\"6605055\"")});
    const struct
    {
        CZFLFixture* library;
        QColor color;
        QVector<int> levels;
    } cases[] = {
        {cmy.get(), Qt::red, {0, 255, 255}},
        {rgbw.get(), Qt::red, {255, 0, 0, 0}},
        {rgbw.get(), Qt::white, {255, 255, 255, 255}},
    };
    for (const auto& each : cases) {
        CORVFixture fixture(each.library);
        fixture.GetFirstBeam()->SetColor(each.color);
        EXPECT_EQ(outputsOf(fixture.GetDmx()), each.levels) << each.color.name().toStdString();
    }

    // The white channel's own colour adds to the others and stops at full.
    CORVFixture fixture(rgbw.get());
    fixture.SetDmxValue(3, 255);
    EXPECT_EQ(fixture.GetFirstBeam()->GetColor(), QColor(255, 200, 100));
    fixture.SetDmxValue(0, 255);
    EXPECT_EQ(fixture.GetFirstBeam()->GetColor(), QColor(255, 200, 100));
}

TEST(CFixtureDmxTest, aColourWheelTakesTheNearestHue)
{
    const auto wheel =
        library({channel(CZFLChannel::ColorWheel, {},
                         preset(CZFLPreset::Color, 10, 19, kRed) + preset(CZFLPreset::Color, 20, 29, kGreen) +
                             preset(CZFLPreset::Color, 30, 39, kBlue) + preset(CZFLPreset::Color, 40, 49, kWhite))});
    const struct
    {
        QColor color;
        int level;
    } cases[] = {{QColor::fromHsv(20, 255, 255), 10},
                 {QColor::fromHsv(30, 255, 255), 99},
                 {QColor::fromHsv(355, 255, 255), 99},
                 {QColor::fromHsv(130, 255, 255), 20},
                 {QColor(90, 90, 90), 10}};
    for (const auto& each : cases) {
        CORVFixture fixture(wheel.get());
        fixture.SetDmxValue(0, 99);
        fixture.GetFirstBeam()->SetColor(each.color);
        EXPECT_EQ(fixture.GetDmxValue(0), each.level) << each.color.hue();
    }
}
