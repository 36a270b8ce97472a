/*
 * Applies the white and the black look to a plain "windows" style and checks what the application
 * then has: resources, style sheet, fonts and attributes. The parameterized tests run once for
 * each look, with SetUp applying it and TearDown clearing the sheet. The others make their own
 * styles and, where they apply a look, clear the sheet themselves, because it belongs to the
 * application and would outlast the test.
 */
#include "support/style/QORVStyle.h"

#include <QApplication>
#include <QCommonStyle>
#include <QFile>
#include <QFontMetrics>
#include <QIcon>
#include <QListView>
#include <QPixmap>
#include <QRegularExpression>
#include <QStyle>
#include <QStyleFactory>
#include <gtest/gtest.h>

#include <memory>

namespace {

struct Look
{
    void (*apply)(QStyle*);
    const char* sheet;
    const char* otherSheet;
};

class LookTest : public testing::TestWithParam<Look>
{
protected:
    void SetUp() override { GetParam().apply(style_.get()); }
    void TearDown() override { qApp->setStyleSheet({}); }

    std::unique_ptr<QStyle> style_{QStyleFactory::create("windows")};
};

QByteArray read(const QString& name)
{
    QFile file(name);
    // A file that can't be opened gives an empty array, which the caller's check for an empty
    // sheet reports.
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

TEST_P(LookTest, PicturesOfOneLookOnly)
{
    EXPECT_TRUE(QFile::exists(GetParam().sheet));
    // Finding the other sheet too would mean that the resources of both looks are registered at
    // once.
    EXPECT_FALSE(QFile::exists(GetParam().otherSheet));
    // Widgets cut these at fixed places.
    EXPECT_EQ(QPixmap(":/Resources/handle.png").size(), QSize(22, 30));
    EXPECT_EQ(QPixmap(":/Resources/fixtureBack.png").size(), QSize(100, 25));
    EXPECT_FALSE(QPixmap("://Resources/Icon/record.png").isNull());
}

TEST_P(LookTest, SheetIsWholeAndItsPicturesExist)
{
    const QString sheet = QString::fromUtf8(read(GetParam().sheet));
    ASSERT_FALSE(sheet.isEmpty());
    EXPECT_FALSE(sheet.contains(": ;")) << "a colour of the look is missing";
    // Captures what stands between the parentheses as it is, so a quoted name would be looked up
    // with its quotes and not be found.
    static const QRegularExpression picture("url\\(([^)]+)\\)");
    for (auto i = picture.globalMatch(sheet); i.hasNext();) {
        const QString name = i.next().captured(1);
        EXPECT_TRUE(QFile::exists(name)) << name.toStdString();
    }
}

TEST_P(LookTest, LinesOfTextDontTouch)
{
    QFont font = QApplication::font();
    font.setPixelSize(11);
    EXPECT_GE(QFontMetrics(font).lineSpacing(), 13);
}

INSTANTIATE_TEST_SUITE_P(
    Both, LookTest,
    testing::Values(Look{QORVStyle::applyWhiteLook, ":/Resources/styleWhite.css", ":/Resources/styleBlack.css"},
                    Look{QORVStyle::applyBlackLook, ":/Resources/styleBlack.css", ":/Resources/styleWhite.css"}));

TEST(QORVStyle, LooksDiffer)
{
    const std::unique_ptr<QStyle> style(QStyleFactory::create("windows"));
    QORVStyle::applyWhiteLook(style.get());
    // The same name is loaded under both looks, and each picture is taken before the next look is
    // applied. A picture kept from the first look would make the two images equal.
    const QImage white = QPixmap(":/save.png").toImage();
    QORVStyle::applyBlackLook(style.get());
    const QImage black = QPixmap(":/save.png").toImage();
    qApp->setStyleSheet({});
    EXPECT_EQ(white.size(), black.size());
    EXPECT_NE(white, black);
}

TEST(QORVStyle, MenusStayInTheWindowAlsoOnKde)
{
    // As KDE's theme does while the application is made.
    QCoreApplication::setAttribute(Qt::AA_DontUseNativeMenuBar, false);
    const std::unique_ptr<QStyle> style(QStyleFactory::create("windows"));
    QORVStyle::applyWhiteLook(style.get());
    qApp->setStyleSheet({});
    EXPECT_TRUE(QCoreApplication::testAttribute(Qt::AA_DontUseNativeMenuBar));
}

TEST(QORVStyle, DisabledIconsAreFaint)
{
    const QORVStyle style(QStyleFactory::create("windows"));
    QPixmap icon(8, 8);
    icon.fill(Qt::white);
    // With a ratio of 2 the 8 by 8 pixels measure only 4 by 4 in logical units. Fading just that
    // area would leave the corner (7, 7) at its full alpha of 255, hence the check of both
    // corners.
    icon.setDevicePixelRatio(2);
    const QPixmap disabled = style.generatedIconPixmap(QIcon::Disabled, icon, nullptr);
    EXPECT_EQ(disabled.size(), icon.size());
    EXPECT_EQ(disabled.devicePixelRatio(), 2);
    for (const QPoint corner : {QPoint(0, 0), QPoint(7, 7)})
        EXPECT_LT(disabled.toImage().pixelColor(corner).alpha(), 128);
}

TEST(QORVStyle, ListsOpenWithADoubleClickAlsoOnKde)
{
    struct OneClickStyle : QCommonStyle
    {
        int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                      QStyleHintReturn* data) const override
        {
            return hint == SH_ItemView_ActivateItemOnSingleClick || QCommonStyle::styleHint(hint, option, widget, data);
        }
    };
    // Declared before the list, so that it outlives it: setStyle() on a widget doesn't take
    // ownership.
    QORVStyle style(new OneClickStyle);
    QListView list;
    list.setStyle(&style);
    // A widget with a sheet of its own gets a style that wraps the one set, so the hint has to
    // come through that wrapper as well.
    for (const char* sheet : {"", "QListView { padding: 1px; }"}) {
        list.setStyleSheet(sheet);
        EXPECT_FALSE(list.style()->styleHint(QStyle::SH_ItemView_ActivateItemOnSingleClick, nullptr, &list)) << sheet;
    }
}

TEST(QORVStyle, MarkingColorsRepeat)
{
    EXPECT_EQ(QORVStyle::getPaletteColor(8), QColor(0, 155, 196));
    EXPECT_EQ(QORVStyle::getPaletteColor(15), QColor(136, 136, 136));
}

} // namespace
