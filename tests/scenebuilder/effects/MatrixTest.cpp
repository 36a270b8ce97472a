/*
 * Draws the matrix generators without a window and checks the pictures. A generator paints a frame
 * of 100 by 100 pixels for a tick, which image() and colorAt() stretch to the ratio that was set.
 * Some tests run over the whole registry, others pin down one generator, the heat field under the
 * fire, or the movie with its file dialog. Periods are given as seconds in a plain number or as
 * ticks in an ORVTime, so 5 means 125 ticks.
 */
#include "scenebuilder/effects/EffectRegistries.h"
#include "scenebuilder/effects/matrix/QEffectBalls.h"
#include "scenebuilder/effects/matrix/QEffectChasing.h"
#include "scenebuilder/effects/matrix/QEffectFire.h"
#include "scenebuilder/effects/matrix/QEffectMovie.h"
#include "scenebuilder/effects/matrix/QEffectPlasma.h"
#include "tests/support/dialogs/DialogUser.h"

#include <QPainter>
#include <QTemporaryDir>

namespace {

// Hands each registered generator, freshly made, to the check. The movie is left out before its
// factory runs, because that would open a file dialog. The cast holds as long as matrixEffects()
// lists nothing but QEffectMatrixColor types.
template <class Check>
void forEachPainter(Check check)
{
    for (const EffectEntry& entry : matrixEffects()) {
        if (entry.name == QString(QEffectMovie::kName)) continue;
        SCOPED_TRACE(entry.name);
        const std::unique_ptr<QEffect> effect = entry.factory();
        effect->setPeriod(5);
        check(static_cast<QEffectMatrixColor&>(*effect));
    }
}

// Set CORVANE_PICTURES to a folder to see each generator as a film strip.
TEST(Matrix, EveryGeneratorMoves)
{
    forEachPainter([](QEffectMatrixColor& effect) {
        QImage strip(1040, 100, QImage::Format_RGB32);
        strip.fill(Qt::darkGray);
        QImage last;
        for (int tick = 0; tick < 120; ++tick) {
            const QImage frame = effect.frame(tick);
            // Ten of the 120 frames are compared and drawn, 104 pixels apart, so the last one ends
            // at 1036 of the strip's 1040. The exchange makes each the one to differ from next
            // time; the first is compared with a null image.
            if (tick % 12 != 0) continue;
            EXPECT_NE(frame, std::exchange(last, frame)) << tick;
            QPainter(&strip).drawImage(tick / 12 * 104, 0, frame);
        }
        const QString folder = qEnvironmentVariable("CORVANE_PICTURES");
        if (!folder.isEmpty()) strip.save(folder + "/strip-" + effect.name() + ".png");
    });
}

TEST(Matrix, EveryGeneratorCopesWithTheEndsOfItsRanges)
{
    forEachPainter([](QEffectMatrixColor& effect) {
        // The number of colours is also the period in ticks, so tick 11 is the last of a period of
        // 12 but lies far beyond one of 1 or 2.
        for (const int colors : {1, 2, 12}) {
            effect.setColors(QVector<QColor>(colors, Qt::green));
            effect.setPeriod(ORVTime(colors));
            for (const auto end : {&EffectParameter::minimum, &EffectParameter::maximum}) {
                for (size_t i = 0; i < effect.parameters().size(); ++i)
                    effect.setParameter(int(i), effect.parameters()[i].*end);
                effect.frame(0);
                effect.frame(11);
                // With green as the one colour, any red would come from a wrong blend or a read
                // outside the list of colours.
                EXPECT_EQ(effect.colorAt({60, 60}).red(), 0);
            }
        }
    });
}

TEST(Matrix, ColorAtReadsTheStretchedFrame)
{
    QEffectPlasma plasma;
    plasma.setRatio(250, 50);
    const QImage image = plasma.image(0);
    ASSERT_EQ(image.size(), QSize(250, 50));
    plasma.setRatio(300, 100);
    const QImage wide = plasma.image(0);
    for (int x = 0; x < 300; ++x)
        ASSERT_EQ(plasma.colorAt({x, 7}), wide.pixelColor(x, 7)) << x;
    // Column 300 is the first beyond the picture, and outside it the colour is transparent.
    EXPECT_EQ(plasma.colorAt({300, 7}).alpha(), 0);
    plasma.setRatio(200, 50);
    // The picture keeps its ratio and is centred: (300 - 200) / 2 = 50 and (100 - 50) / 2 = 25.
    EXPECT_EQ(plasma.area({0, 0, 300, 100}), QRect(50, 25, 200, 50));
    EXPECT_TRUE(QEffectMatrixColor().image(3).isNull());
}

TEST(Matrix, FramesAreKeptUntilSomethingChanges)
{
    QEffectBalls balls;
    balls.setPeriod(ORVTime(3));
    const qint64 first = balls.frame(1).cacheKey();
    // In a period of three ticks, tick 4 is tick 1 again. An equal cache key means the same image
    // data, not a second drawing that looks alike.
    EXPECT_EQ(balls.frame(4).cacheKey(), first);
    balls.setColors({Qt::blue});
    EXPECT_EQ(balls.frame(1).pixelColor(50, 50), QColor(Qt::blue));
}

TEST(Matrix, ChasingSlidesOneCycleInAPeriod)
{
    QEffectChasing chasing;
    chasing.setPeriod(ORVTime(8));
    chasing.setParameter(QEffectChasing::Gradient, 100);
    chasing.setParameter(QEffectChasing::Angle, 90);
    EXPECT_EQ(chasing.frame(0).pixelColor(99, 15), QColor(Qt::red));
    // One tick is an eighth of the period: the red of row 15 has slid to row 45, and magenta has
    // followed it.
    EXPECT_EQ(chasing.frame(1).pixelColor(0, 45), QColor(Qt::red));
    EXPECT_EQ(chasing.frame(1).pixelColor(0, 15), QColor(Qt::magenta));
}

TEST(Matrix, PlasmaGivesTheWorkedPixel)
{
    QEffectPlasma plasma;
    EXPECT_EQ(plasma.image(0).pixelColor(10, 5), QColor(0, 255, 7));
}

TEST(Matrix, HeatRisesAsIfComputedColumnByColumn)
{
    HeatField field;
    // Squares cut to a byte give an uneven pattern that is the same in every run.
    for (int i = 100; i < 10000; ++i)
        field.row(0)[i] = uint8_t(i * i / 7);
    // Copied before propagate() changes the field in place.
    std::vector<uint8_t> heat(field.row(0), field.row(0) + 10000);
    field.propagate();
    // The order matters, since cells are overwritten while they are read: the columns to the left
    // already hold new heat, those to the right still the old. At the edges, i - 2 and i + 2 reach
    // into the neighbouring rows. Seven bytes divided by 7 fit a byte again.
    for (int x = 0; x < 100; ++x)
        for (int i = 100 + x; i < 9900; i += 100)
            heat[i + 100] = uint8_t(
                (heat[i - 100] + heat[i - 2] + heat[i - 1] + heat[i] + heat[i + 1] + heat[i + 2] + heat[i + 100]) / 7);
    EXPECT_TRUE(std::equal(heat.begin(), heat.end(), field.row(0)));
}

TEST(Matrix, FireLooksTheSameAfterAJump)
{
    QEffectFire fire;
    fire.setPeriod(ORVTime(600));
    for (int tick = 0; tick < 500; ++tick)
        fire.frame(tick);
    const QImage played = fire.frame(500);
    // Going back first makes the next call a real jump over 482 ticks; otherwise it would ask for
    // the tick just shown.
    fire.frame(17);
    const QImage jumped = fire.frame(500);
    // Some random fires keep a trace of heat from long ago, which no eye sees.
    constexpr int kShade = 20;
    for (int y = 0; y < played.height(); ++y)
        for (int x = 0; x < played.width(); ++x)
            EXPECT_NEAR(qGray(jumped.pixel(x, y)), qGray(played.pixel(x, y)), kShade);
}

TEST(Movie, SpreadsItsPicturesOverThePeriodAndKeepsEachOnce)
{
    // One pixel: red, then blue.
    const QTemporaryDir folder;
    QFile file(folder.filePath("clip.gif"));
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write(QByteArray::fromHex("474946383961 0100 0100 800000 ff0000 0000ff"
                                   "21f904000a000000 2c000000000100010000 0202440100"
                                   "21f904000a000000 2c000000000100010000 02024c0100 3b"));
    // Closed so that the bytes are on disk before the movie reads them.
    file.close();

    QEffectMovie movie(file.fileName());
    movie.setPeriod(5);
    EXPECT_EQ(movie.name(), "Movie: clip.gif");
    // Two pictures share 125 ticks, 62.5 each, so the change falls between 62 and 63. The single
    // pixel is stretched to the far corner.
    EXPECT_EQ(movie.image(62).pixelColor(99, 99), QColor(Qt::red));
    EXPECT_EQ(movie.image(63).pixelColor(99, 99), QColor(Qt::blue));
    const uchar* pixels = movie.frame(0).constBits();
    // The same address means that both ticks share one stored picture; constBits() does not detach
    // a copy.
    EXPECT_EQ(movie.frame(62).constBits(), pixels);
}

TEST(Movie, WarnsOfAFileThatIsNoPicture)
{
    DialogUser user;
    // The test program itself serves as a file that exists but holds no picture. Both answers are
    // lined up before the call that opens the dialogs.
    user.expectFileDialog(QCoreApplication::applicationFilePath());
    user.expectMessage(QMessageBox::Ok);
    EXPECT_FALSE(QEffectMovie::askForFile());
    EXPECT_EQ(user.lastMessage, "Unable to load the multimedia file !");
}

} // namespace
