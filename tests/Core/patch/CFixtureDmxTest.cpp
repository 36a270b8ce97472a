/*
 * Checks how wishes for colour and brightness become channel levels, and how levels are read back
 * as colour and brightness. The tests describe a lamp as XML text, turn it into a fixture type
 * with library() and put a CORVFixture on it; the type is held in a local variable because the
 * fixture gets only a plain pointer. They then set beams or single levels and compare the output,
 * which lists the channels in the order of the description. Most of them are tables of lamps with
 * the levels expected for each.
 */
#include "Core/patch/CFixtureDmx.h"
#include "tests/Core/ShowBuilder.h"

#include <gtest/gtest.h>

using namespace ShowBuilder;

namespace {

// Red is in the lowest byte and blue in the third, the reverse of the usual web notation. Amber
// 0x00B0FF is thus red 255, green 176 and blue 0.
constexpr int kRed = 0x0000FF;
constexpr int kGreen = 0x00FF00;
constexpr int kBlue = 0xFF0000;
constexpr int kYellow = 0x00FFFF;
constexpr int kWhite = 0xFFFFFF;
constexpr int kAmber = 0x00B0FF;
constexpr int kUltraviolet = 0xFF006A;

// A channel that shines in a colour of its own.
QString emitter(int color)
{
    // The colour goes from black at the low end to the given one at the high end, written as a
    // decimal number: kWhite becomes 16777215.
    return channel(CZFLChannel::MixColor,
                   QStringLiteral("ZFLCHANNELCOLORMIN=\"0\" ZFLCHANNELCOLORMAX=\"%1\"").arg(color));
}

// A preset whose parameter goes from one percentage to another.
QString level(int type, int start, int end, int percentAtStart, int percentAtEnd)
{
    // The attributes are put in before the closing mark of the element. Since replace changes each
    // match, this works on the text of one preset, before presets are joined.
    return preset(type, start, end)
        .replace(QStringLiteral("/>"), QStringLiteral(" ZFLPRESETPARAMMIN=\"%1\" ZFLPRESETPARAMMAX=\"%2\"/>")
                                           .arg(percentAtStart)
                                           .arg(percentAtEnd));
}

// Widens the levels to int, so that they compare with the QVector<int> lists in the tables.
QVector<int> outputsOf(const CFixtureDmx& values)
{
    QVector<int> levels;
    for (const uchar level : values.GetOutput())
        levels.append(level);
    return levels;
}

} // namespace

// The lamps that people own, and what each sends for the same wishes.
TEST(CFixtureDmxTest, theChosenColourIsTheOneThatShines)
{
    using C = CZFLChannel;
    using P = CZFLPreset;
    const QString rgb = channel(C::Red) + channel(C::Green) + channel(C::Blue);
    const QString cmy = channel(C::Cyan) + channel(C::Magenta) + channel(C::Yellow);
    const QString white = emitter(kWhite);
    // The range with two colours comes first and also names red. Choosing red must still give 10,
    // the start of the full filter, and not 0.
    const QString wheel = channel(C::ColorWheel, {},
                                  preset(P::TwoColors, 0, 9, kRed) + preset(P::Color, 10, 19, kRed) +
                                      preset(P::Color, 20, 29, kGreen) + preset(P::Color, 30, 39, kWhite));
    // Its iris is open at level 0, and its dimmer begins closed.
    const QString spot =
        channel(C::Iris, {}, level(P::Iris, 0, 199, 100, 5)) +
        channel(C::Dimmer, {},
                level(P::FixedDimmer, 0, 7, 0, 0) + level(P::Dimmer, 8, 134, 0, 100) + preset(P::Strobe, 135, 255));
    // One row for each lamp, with the levels after white, red, a bluish red, half grey and Beam
    // On. White emitters join in as far as the weakest part of the colour allows: none for red,
    // 128 for half grey. Beam On leaves the extra emitters dark if red, green and blue already
    // give white.
    const struct
    {
        const char* name;
        QString channels;
        QVector<int> white, red, bluishRed, half, beamOn;
    } lamps[] = {
        {"RGB", rgb, {255, 255, 255}, {255, 0, 0}, {255, 0, 43}, {128, 128, 128}, {255, 255, 255}},
        {"RGBW",
         rgb + white,
         {255, 255, 255, 255},
         {255, 0, 0, 0},
         {255, 0, 43, 0},
         {128, 128, 128, 128},
         {255, 255, 255, 0}},
        {"RGBWA UV",
         rgb + white + emitter(kAmber) + emitter(kUltraviolet),
         {255, 255, 255, 255, 0, 0},
         {255, 0, 0, 0, 0, 0},
         {255, 0, 43, 0, 0, 0},
         {128, 128, 128, 128, 0, 0},
         {255, 255, 255, 0, 0, 0}},
        {"CMY with a wheel",
         cmy + wheel,
         {0, 0, 0, 30},
         {0, 255, 255, 30},
         {0, 255, 212, 30},
         {127, 127, 127, 30},
         {0, 0, 0, 0}},
        {"a wheel", wheel, {30}, {10}, {10}, {30}, {0}},
        {"two wheels", wheel + wheel, {30, 30}, {10, 30}, {10, 30}, {30, 30}, {0, 0}},
        {"warm and cold white",
         emitter(0xAAD6FF) + emitter(0xFFF0E0),
         {255, 255},
         {0, 0},
         {0, 0},
         {128, 128},
         {255, 255}},
        {"UV", emitter(kUltraviolet), {255}, {0}, {43}, {128}, {255}},
        {"a dimmer that begins closed", spot, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 134}},
        {"a dimmer that was read from a text library",
         channel(C::Dimmer, {}, level(P::Dimmer, 0, 7, 0, 0) + level(P::Dimmer, 8, 134, 0, 100)),
         {0},
         {0},
         {0},
         {0},
         {134}},
        {"a strobe without steady light",
         channel(C::Shutter, {}, preset(P::ShutterClosed, 0, 7) + preset(P::Strobe, 8, 255)),
         {0},
         {0},
         {0},
         {0},
         {8}},
        {"RGB in 16 bits",
         coarse(C::Red, 1) + fine(C::Red, 0) + coarse(C::Green, 3) + fine(C::Green, 2) + coarse(C::Blue, 5) +
             fine(C::Blue, 4),
         {255, 255, 255, 255, 255, 255},
         {255, 255, 0, 0, 0, 0},
         {255, 255, 0, 0, 43, 43},
         {128, 128, 128, 128, 128, 128},
         {255, 255, 255, 255, 255, 255}},
        {"an iris without parameters", channel(C::Iris, {}, preset(P::Iris, 40, 255)), {0}, {0}, {0}, {0}, {40}},
    };
    for (const auto& lamp : lamps) {
        const auto type = library({lamp.channels});
        // Each colour gets a fixture of its own, so levels left by an earlier colour cannot hide a
        // mistake.
        const auto levelsFor = [&type](const QColor& color) {
            CORVFixture fixture(type.get());
            fixture.GetFirstBeam()->SetColor(color);
            return outputsOf(fixture.GetDmx());
        };
        EXPECT_EQ(levelsFor(Qt::white), lamp.white) << lamp.name;
        EXPECT_EQ(levelsFor(Qt::red), lamp.red) << lamp.name;
        // Hue 350 is 10 degrees short of red, which gives blue 255 * 10 / 60, rounded to 43.
        // Colour-subtracting channels take the complement, so yellow is 255 - 43 = 212.
        EXPECT_EQ(levelsFor(QColor::fromHsv(350, 255, 255)), lamp.bluishRed) << lamp.name;
        EXPECT_EQ(levelsFor(QColor(128, 128, 128)), lamp.half) << lamp.name;
        // The dimmer is put to 0 first, so Beam On has to raise the light again. On the spot that
        // moves the dimmer to 134, the end of its linear range, while the iris stays at 0, where
        // it is open.
        CORVFixture dark(type.get());
        dark.GetFirstBeam()->SetDimmer(0);
        dark.OpenBeam(0);
        EXPECT_EQ(outputsOf(dark.GetDmx()), lamp.beamOn) << lamp.name;
    }
}

// Wheels and channels with ready-made colours, as libraries describe them: open, off, blackout and automatic changes
// may all be ranges without a function.
TEST(CFixtureDmxTest, aReadyMadeColourIsChosenWhereItShinesAndNoProgramStarts)
{
    using C = CZFLChannel;
    using P = CZFLPreset;
    // Both values go into one call of arg, so a percent sign in the name cannot be taken for the
    // second placeholder.
    const auto noFunction = [](int start, int end, const QString& name, bool isDefault = false) {
        return preset(P::NoFunction, start, end)
            .replace(QStringLiteral("/>"), QStringLiteral(" ZFLPRESETNAME=\"%1\" ZFLPRESETDEFAULTPRESET=\"%2\"/>")
                                               .arg(name, QString::number(isDefault)));
    };
    const auto wheel = [](const QString& presets) { return channel(C::ColorWheel, {}, presets); };
    const QString colors = preset(P::Color, 10, 19, kRed) + preset(P::Color, 20, 29, kGreen) +
                           preset(P::Color, 30, 39, kBlue) + preset(P::Color, 40, 49, kYellow);
    const QString white = preset(P::Color, 50, 59, kWhite);
    // This range, the next one and the black one cover the same levels and differ only in name or
    // colour. Black goes to level 0 if the range is called a blackout or has the colour black.
    // With the name "No function" nothing says that it is dark, so the wheel stays at 10, the red
    // chosen before.
    const QString blackout = noFunction(0, 9, QStringLiteral("Blackout"));
    const QString open = noFunction(0, 9, QStringLiteral("No function"));
    const QString black = preset(P::Color, 0, 9, 0);
    // A range that turns the wheel marks it as a set of filters in front of a white lamp. The
    // nameless range at 0 then counts as open, and white goes to 0 although no white preset
    // exists.
    const QString rotation = preset(P::ColorWheelRotation, 200, 255);
    // Must not be entered by a choice of colour or by Beam On, since the lamp would start changing
    // colours on its own.
    const QString changes = noFunction(200, 255, QStringLiteral("Automatic change"));
    const QString rgb = channel(C::Red) + channel(C::Green) + channel(C::Blue);
    const QString cmy = channel(C::Cyan) + channel(C::Magenta) + channel(C::Yellow);
    // Red, green, blue, yellow, pale pink, white, black; each after red. And Beam On with all levels at 0.
    const struct
    {
        const char* name;
        QString channels;
        // One list for each entry of colorsChosen, in the same order. Pale pink has 200 as its
        // weakest part, so a white emitter beside red, green and blue gets 200, and cyan, magenta
        // and yellow get 0, 55 and 55.
        std::array<QVector<int>, 7> chosen;
        QVector<int> beamOn;
    } lamps[] = {
        {"par, blackout by name", wheel(blackout + colors + white), {{{10}, {20}, {30}, {40}, {50}, {50}, {0}}}, {50}},
        {"par, blackout in black", wheel(black + colors + white), {{{10}, {20}, {30}, {40}, {50}, {50}, {0}}}, {50}},
        {"par without white", wheel(blackout + colors), {{{10}, {20}, {30}, {40}, {10}, {10}, {0}}}, {10}},
        {"par, unknown range first", wheel(open + colors + white), {{{10}, {20}, {30}, {40}, {50}, {50}, {10}}}, {50}},
        {"filters", wheel(open + colors + rotation), {{{10}, {20}, {30}, {40}, {0}, {0}, {10}}}, {0}},
        {"filters with changes", wheel(colors + changes), {{{10}, {20}, {30}, {40}, {10}, {10}, {10}}}, {0}},
        {"par, a channel without a type",
         channel(C::Undefined, {}, blackout + colors + white),
         {{{10}, {20}, {30}, {40}, {50}, {50}, {0}}},
         {50}},
        {"filters, two at once",
         wheel(preset(P::TwoColors, 0, 9, kGreen) + colors + white),
         {{{10}, {20}, {30}, {40}, {50}, {50}, {10}}},
         {0}},
        {"RGBW, off in black",
         rgb + emitter(kWhite) + wheel(black + colors + white + changes),
         {{{255, 0, 0, 0, 0},
           {0, 255, 0, 0, 0},
           {0, 0, 255, 0, 0},
           {255, 255, 0, 0, 0},
           {255, 200, 200, 200, 0},
           {255, 255, 255, 255, 0},
           {0, 0, 0, 0, 0}}},
         {255, 255, 255, 0, 0}},
        {"RGB, on at the end",
         rgb + wheel(blackout + colors + white + noFunction(60, 69, QStringLiteral("RGB"), true) + changes),
         {{{255, 0, 0, 60},
           {0, 255, 0, 60},
           {0, 0, 255, 60},
           {255, 255, 0, 60},
           {255, 200, 200, 60},
           {255, 255, 255, 60},
           {0, 0, 0, 60}}},
         {255, 255, 255, 60}},
        {"RGB, programs from 0 to 255",
         rgb + wheel(noFunction(0, 255, QStringLiteral("Programs"))
                         .replace(QStringLiteral("DEFAULT=\"0\" ZFLPRESETCOLOR"),
                                  QStringLiteral("DEFAULT=\"127\" ZFLPRESETCOLOR"))),
         {{{255, 0, 0, 0},
           {0, 255, 0, 0},
           {0, 0, 255, 0},
           {255, 255, 0, 0},
           {255, 200, 200, 0},
           {255, 255, 255, 0},
           {0, 0, 0, 0}}},
         {255, 255, 255, 0}},
        {"CMY with filters",
         cmy + wheel(colors + white + rotation),
         {{{0, 255, 255, 50},
           {255, 0, 255, 50},
           {255, 255, 0, 50},
           {0, 0, 255, 50},
           {0, 55, 55, 50},
           {0, 0, 0, 50},
           {255, 255, 255, 50}}},
         {0, 0, 0, 0}},
        {"derby with a white strobe and UV",
         wheel(blackout + colors + white) + emitter(kWhite) + emitter(kUltraviolet),
         {{{10, 0, 0}, {20, 0, 0}, {30, 0, 0}, {40, 0, 0}, {50, 200, 0}, {50, 255, 0}, {0, 0, 0}}},
         {50, 255, 0}},
    };
    const QColor colorsChosen[] = {Qt::red, Qt::green, Qt::blue, Qt::yellow, {255, 200, 200}, Qt::white, Qt::black};
    for (const auto& lamp : lamps) {
        const auto type = library({lamp.channels});
        for (size_t i = 0; i < lamp.chosen.size(); ++i) {
            CORVFixture fixture(type.get());
            // Gives the lamp a known state. Where a colour cannot be made, as white on a wheel
            // that has none, the expected level is that of red, 10, which shows that the wheel was
            // left alone.
            fixture.GetFirstBeam()->SetColor(Qt::red);
            fixture.GetFirstBeam()->SetColor(colorsChosen[i]);
            EXPECT_EQ(outputsOf(fixture.GetDmx()), lamp.chosen[i]) << lamp.name << ", " << i;
        }
        // A new fixture, because Beam On is expected to work without a colour chosen before.
        CORVFixture fixture(type.get());
        fixture.OpenBeam(0);
        EXPECT_EQ(outputsOf(fixture.GetDmx()), lamp.beamOn) << lamp.name;
    }
}

// After a show is opened, only the levels tell the colour.
TEST(CFixtureDmxTest, theLevelsTellTheChosenColour)
{
    using C = CZFLChannel;
    const QString rgb = channel(C::Red) + channel(C::Green) + channel(C::Blue);
    // The red filter is 0x0000F0, a little weaker than pure red. Two such wheels asked for red
    // therefore tell 240, the colour of the filter, and not the 255 that was asked for.
    const QString wheel = channel(
        C::ColorWheel, {}, preset(CZFLPreset::Color, 0, 9, kWhite) + preset(CZFLPreset::Color, 10, 19, 0x0000F0));
    const struct
    {
        QString channels;
        QColor chosen, told;
    } cases[] = {
        {rgb + emitter(kWhite), {255, 128, 100}, {255, 128, 100}},
        {rgb + emitter(0xAAD6FF) + emitter(kWhite) + emitter(kAmber), {255, 128, 100}, {255, 128, 100}},
        {channel(C::Cyan) + channel(C::Magenta) + channel(C::Yellow) + wheel, {255, 128, 100}, {255, 128, 100}},
        {wheel, Qt::white, Qt::white},
        {wheel + wheel, Qt::red, {240, 0, 0}},
    };
    for (const auto& each : cases) {
        const auto type = library({each.channels});
        CORVFixture fixture(type.get());
        CFixtureDmx values(&fixture);
        values.SetBeamColor(each.chosen, 0);
        // Works the colour out again from the levels, which is all there is to go by after
        // loading. The white emitter must not be added on top: with 255, 128, 100 chosen, the same
        // colour is told.
        values.UpdateBeamColor();
        EXPECT_EQ(values.GetBeamColor(0), each.told) << each.channels.toStdString();
    }
}

TEST(CFixtureDmxTest, theLevelsTellWhatAWheelMakesOfTheLight)
{
    using C = CZFLChannel;
    // The second colour is added to the last preset only, as replace is called on that text before
    // it is joined to the others.
    const QString wheel =
        channel(C::ColorWheel, {},
                preset(CZFLPreset::Color, 0, 9, 0) + preset(CZFLPreset::Color, 10, 19, kRed) +
                    preset(CZFLPreset::TwoColors, 20, 29, kRed)
                        .replace(QStringLiteral("/>"), QStringLiteral(" ZFLPRESETCOLOR2=\"%1\"/>").arg(kYellow)));
    const QString rgb = channel(C::Red) + channel(C::Green) + channel(C::Blue);
    const QString cmy = channel(C::Cyan) + channel(C::Magenta) + channel(C::Yellow);
    // On a lamp that mixes with red, green and blue, a wheel at level 0 leaves the mixed green
    // alone, and at 15 its red takes over. In front of cyan, magenta and yellow it works as a
    // filter: magenta light through the red and yellow halves comes out red on both sides.
    const struct
    {
        QString channels;
        QVector<uchar> levels;
        SplitColor color;
    } cases[] = {
        {wheel, {0}, Qt::black},
        {wheel, {25}, {Qt::red, Qt::yellow}},
        {wheel + wheel, {25, 15}, Qt::red},
        {rgb + wheel, {0, 255, 0, 0}, Qt::green},
        {rgb + wheel, {0, 255, 0, 15}, Qt::red},
        {cmy + wheel, {0, 255, 0, 25}, {Qt::red, Qt::red}},
        {wheel + emitter(kWhite), {0, 200}, QColor(200, 200, 200)},
    };
    for (const auto& each : cases) {
        const auto type = library({each.channels});
        CORVFixture fixture(type.get());
        CFixtureDmx values(&fixture);
        values.SetValues(each.levels.constData(), each.levels.size());
        EXPECT_EQ(values.GetOutputColor(0), each.color) << each.channels.toStdString();
        values.UpdateBeamColor();
        // A beam remembers a single colour, so two halves are told as their mean.
        EXPECT_EQ(values.GetBeamColor(0), each.color.mean());
    }
}

// A beam without a dimmer channel has a dimmer of its own.
TEST(CFixtureDmxTest, theDimmerNeverHoldsAFaderBack)
{
    const auto rgb = library({channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue)});
    CORVFixture fixture(rgb.get());
    CORVFixtureBeam& beam = *fixture.GetFirstBeam();
    const auto levels = [&fixture] { return outputsOf(fixture.GetDmx()); };

    beam.SetColor({255, 100, 0});
    beam.SetDimmer(0);
    EXPECT_EQ(levels(), (QVector<int>{0, 0, 0}));
    // 51 is a fifth of 255, so the mixed levels 255 and 100 go out as 51 and 20, while the colour
    // itself stays as chosen.
    beam.SetDimmer(51);
    EXPECT_EQ(levels(), (QVector<int>{51, 20, 0}));
    EXPECT_EQ(beam.GetColor(), QColor(255, 100, 0)) << "as on a lamp with a dimmer channel";

    // The fader sets what goes out, not the level before dimming. At a dimmer of 51, an output of
    // 40 stands for 40 * 255 / 51 = 200, which appears once the dimmer is full.
    fixture.SetDmxValue(2, 40);
    EXPECT_EQ(levels(), (QVector<int>{51, 20, 40}));
    EXPECT_EQ(beam.GetDimmer(), 51);
    beam.SetDimmer(255);
    EXPECT_EQ(levels(), (QVector<int>{255, 100, 200}));

    beam.SetDimmer(0);
    // With the dimmer at 0 a raised fader would stay dark if it were scaled. The dimmer takes the
    // level of the fader instead, and the other channels stay at 0 rather than lighting up with
    // it.
    fixture.SetDmxValue(1, 200);
    EXPECT_EQ(levels(), (QVector<int>{0, 200, 0}));
    EXPECT_EQ(beam.GetDimmer(), 200);
    beam.SetColor(Qt::red);
    EXPECT_EQ(levels(), (QVector<int>{200, 0, 0}));
}

TEST(CFixtureDmxTest, aLampThatNeverHadAColourLightsUpInThatOfThePicker)
{
    const auto par = library({channel(CZFLChannel::Red), channel(CZFLChannel::Green)});
    CORVFixture fixture(par.get());
    fixture.GetDmx().SetBeamDimmer(0, 0);
    // Only the light is moved, but there is no colour yet to apply it to, so the red of the picker
    // is taken as well.
    fixture.GetDmx().MoveBeamColor(Qt::red, ColorPart::Light, 0);
    EXPECT_EQ(fixture.GetDmx().GetOutput(), (QVector<uchar>{255, 0}));
}

// A channel that they share goes by the brightest.
TEST(CFixtureDmxTest, theDimmerOfAPixelLeavesTheOthersAlone)
{
    const auto bar = twoPixels();
    CORVFixture fixture(bar.get());
    const auto levels = [&fixture] { return outputsOf(fixture.GetDmx()); };
    fixture.GetBeam(0)->SetColor(Qt::yellow);
    fixture.GetBeam(1)->SetColor(Qt::yellow);
    // Channel 0 follows the first pixel, channel 2 the second, and channel 1 is the shared one. It
    // stays at 255 because the second pixel is still full, and falls to 200 only when that one
    // does.
    fixture.GetBeam(0)->SetDimmer(100);
    EXPECT_EQ(levels(), (QVector<int>{100, 255, 255}));
    fixture.GetBeam(1)->SetDimmer(200);
    EXPECT_EQ(levels(), (QVector<int>{100, 200, 200}));
    fixture.GetBeam(0)->SetDimmer(0);
    EXPECT_EQ(levels(), (QVector<int>{0, 200, 200}));
    fixture.SetDmxValue(2, 150);
    EXPECT_EQ(fixture.GetBeam(0)->GetDimmer(), 0);
    // 250 is above the dimmer of the second pixel, 200, so that dimmer rises with it. The 150
    // before was below it and could be shown without a change.
    fixture.SetDmxValue(2, 250);
    EXPECT_EQ(levels(), (QVector<int>{0, 200, 250}));
    EXPECT_EQ(fixture.GetBeam(1)->GetDimmer(), 250);
}

TEST(CFixtureDmxTest, theDimmerNeverOpensAFilter)
{
    const auto cmy = library({channel(CZFLChannel::Cyan), channel(CZFLChannel::Magenta), channel(CZFLChannel::Yellow)});
    CORVFixture fixture(cmy.get());
    fixture.GetFirstBeam()->SetColor(Qt::red);
    // These channels take light away. Scaling them down with the dimmer would open the filters and
    // turn red into white.
    fixture.GetFirstBeam()->SetDimmer(0);
    EXPECT_EQ(outputsOf(fixture.GetDmx()), (QVector<int>{0, 255, 255}));
}

TEST(CFixtureDmxTest, theDimmerSpansTheLinearPreset)
{
    // Brightness runs over the linear range only: 128 on 10 to 200 gives 10 + 190 * 128 / 255, cut
    // to 105. A range with falling percentages is followed backwards, so full light is level 0.
    // For 0 the level moves into a dark range if that touches the weak end; otherwise it stops at
    // the weak end itself.
    const struct
    {
        QString presets;
        int dimmer;
        int level;
    } cases[] = {
        {preset(CZFLPreset::Dimmer, 10, 200), 0, 10},
        {preset(CZFLPreset::Dimmer, 10, 200), 255, 200},
        {preset(CZFLPreset::FixedDimmer, 0, 9) + preset(CZFLPreset::Dimmer, 10, 200), 128, 105},
        {level(CZFLPreset::Dimmer, 0, 9, 0, 0) + level(CZFLPreset::Dimmer, 10, 200, 0, 100), 255, 200},
        {level(CZFLPreset::Dimmer, 0, 255, 100, 0), 255, 0},
        {preset(CZFLPreset::ShutterOpen, 0, 255), 128, 0},
        // The linear preset begins with the weakest light, beside a dark range.
        {preset(CZFLPreset::FixedDimmer, 0, 9) + preset(CZFLPreset::Dimmer, 10, 200), 0, 0},
        {preset(CZFLPreset::NoFunction, 0, 7) + preset(CZFLPreset::Dimmer, 8, 134), 0, 0},
        {level(CZFLPreset::Dimmer, 0, 199, 100, 0) + preset(CZFLPreset::ShutterClosed, 200, 255), 0, 200},
        // A fade to the dark range would flash.
        {preset(CZFLPreset::Dimmer, 8, 134) + preset(CZFLPreset::Strobe, 135, 249) +
             preset(CZFLPreset::ShutterClosed, 250, 255),
         0, 8},
    };
    for (const auto& each : cases) {
        const auto dimmer = library({channel(CZFLChannel::Dimmer, {}, each.presets)});
        CORVFixture fixture(dimmer.get());
        fixture.GetFirstBeam()->SetDimmer(each.dimmer);
        EXPECT_EQ(fixture.GetDmxValue(0), each.level) << each.dimmer;
        // The dimmer channel carries the brightness, so the dimmer kept for the beam stays full
        // and the light is not lowered twice.
        EXPECT_EQ(fixture.GetDmx().GetBeamDimmer(0), 255);
    }

    // The number given to coarse and fine is the index of the partner channel. Here 200 goes out
    // unchanged in both bytes, without being fitted to the range from 10 to 200, which would give
    // 159.
    const auto fineDimmer =
        library({coarse(CZFLChannel::Dimmer, 1, preset(CZFLPreset::Dimmer, 10, 200)), fine(CZFLChannel::Dimmer, 0)});
    CORVFixture fixture(fineDimmer.get());
    fixture.GetFirstBeam()->SetDimmer(200);
    EXPECT_EQ(outputsOf(fixture.GetDmx()), (QVector<int>{200, 200}));
    EXPECT_EQ(fixture.GetFirstBeam()->GetDimmer(), 200);
}

TEST(CFixtureDmxTest, aStrobeWithoutALinearPresetIsSwitchedOnAndOff)
{
    const auto strobe = library({channel(
        CZFLChannel::Dimmer, {}, preset(CZFLPreset::ShutterClosed, 0, 7) + preset(CZFLPreset::Strobe, 8, 255))});
    CORVFixture fixture(strobe.get());
    CORVFixtureBeam& beam = *fixture.GetFirstBeam();
    const auto levelAfter = [&](int dimmer) {
        beam.SetDimmer(dimmer);
        return fixture.GetDmxValue(0);
    };
    // There is no range between dark and flashing, so a dimmer of 100 switches to the start of the
    // strobe range. It reads back as 255, since such a lamp is either on or off.
    EXPECT_EQ(levelAfter(100), 8);
    fixture.SetDmxValue(0, 200);
    EXPECT_EQ(levelAfter(100), 200) << "the speed stays";
    EXPECT_EQ(beam.GetDimmer(), 255);
    EXPECT_EQ(levelAfter(0), 0);
    EXPECT_EQ(beam.GetDimmer(), 0);
}

TEST(CFixtureDmxTest, aWheelStaysBetweenTwoFiltersWhileTheBrightnessMoves)
{
    const auto wheel =
        library({channel(CZFLChannel::ColorWheel, {},
                         preset(CZFLPreset::Color, 0, 9, kWhite) + preset(CZFLPreset::TwoColors, 10, 19, kRed) +
                             preset(CZFLPreset::Color, 20, 29, kRed))});
    CORVFixture fixture(wheel.get());
    fixture.SetDmxValue(0, 15);
    // Level 15 shows two colours at once. A change of brightness cannot be made by the wheel, so
    // it must not push the wheel to a full filter; only the choice of a whole colour does, and
    // then to 20.
    fixture.GetDmx().MoveBeamColor(QColor(128, 128, 128), ColorPart::Brightness, 0);
    EXPECT_EQ(fixture.GetDmxValue(0), 15);
    fixture.GetDmx().MoveBeamColor(Qt::red, ColorPart::Whole, 0);
    EXPECT_EQ(fixture.GetDmxValue(0), 20);
}

TEST(CFixtureDmxTest, aReadyMadeColourIsMixedToDimIt)
{
    const auto par = library({channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue),
                              channel(CZFLChannel::ColorWheel, {},
                                      preset(CZFLPreset::NoFunction, 0, 9) + preset(CZFLPreset::Color, 10, 19, kRed))});
    CORVFixture fixture(par.get());
    fixture.SetDmxValue(3, 10);
    // The grey supplies only its brightness, 100. The hue comes from the wheel, which has one
    // fixed red, so the red channel takes over at 100 and the wheel returns to 0, where it shows
    // no colour.
    fixture.GetDmx().MoveBeamColor(QColor(100, 100, 100), ColorPart::Brightness, 0);
    EXPECT_EQ(fixture.GetDmx().GetOutput(), (QVector<uchar>{100, 0, 0, 0}));
}

TEST(CFixtureDmxTest, whiteAddsItsOwnColour)
{
    // The emitter 0x64C8FF is red 255, green 200 and blue 100.
    const auto rgbw = library(
        {channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue), emitter(0x64C8FF)});
    CORVFixture fixture(rgbw.get());
    fixture.SetDmxValue(3, 255);
    EXPECT_EQ(fixture.GetFirstBeam()->GetColor(), QColor(255, 200, 100));
    fixture.SetDmxValue(0, 255);
    // Red is already full from the white emitter, so adding the red channel is capped at 255.
    EXPECT_EQ(fixture.GetFirstBeam()->GetColor(), QColor(255, 200, 100));
}

TEST(CFixtureDmxTest, aColourWheelTakesTheNearestHue)
{
    const auto wheel =
        library({channel(CZFLChannel::ColorWheel, {},
                         preset(CZFLPreset::Color, 10, 19, kRed) + preset(CZFLPreset::Color, 20, 29, kGreen) +
                             preset(CZFLPreset::Color, 30, 39, kBlue) + preset(CZFLPreset::Color, 40, 49, kWhite))});
    // Level 99 is in none of the presets and shows that the wheel was not moved. Red is accepted
    // at 20 degrees away but not at 30, and distances run across 0, so 355 is 5 from red. Pale
    // colours and greys go to white; black has no match.
    const struct
    {
        QColor color;
        int level;
    } cases[] = {{QColor::fromHsv(20, 255, 255), 10},
                 {QColor::fromHsv(30, 255, 255), 99},
                 {QColor::fromHsv(355, 255, 255), 10},
                 {QColor::fromHsv(130, 255, 255), 20},
                 {QColor(255, 230, 230), 40},
                 {QColor(90, 90, 90), 40},
                 {Qt::black, 99}};
    for (const auto& each : cases) {
        CORVFixture fixture(wheel.get());
        fixture.SetDmxValue(0, 99);
        fixture.GetFirstBeam()->SetColor(each.color);
        EXPECT_EQ(fixture.GetDmxValue(0), each.level) << each.color.hue();
    }
}
