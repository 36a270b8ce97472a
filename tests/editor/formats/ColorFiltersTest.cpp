/*
 * Checks the reader of filter colours and a small XML parser. The parser tests pass text straight
 * in; the catalogue tests write it as the colour file of a temporary installation and load that.
 * Broken XML, a foreign author and another version end differently, so the tests look at the
 * warnings as well as the list.
 */
#include "editor/formats/ColorFilters.h"
#include "editor/formats/MiniXml.h"
#include "tests/editor/support/TemporaryInstallation.h"

#include <gtest/gtest.h>

namespace zephora {
namespace {

ColorFilterCatalogue load(const QByteArray& text)
{
    const TemporaryInstallation here;
    here.write("Zephora/icon/Presets/ColorFilter.xml", text);
    return loadColorFilters(applicationFolder());
}

TEST(MiniXml, AcceptsOnlyItsSubset)
{
    for (const char* text : {" <a/> ", "<a x = \"1\"y='2'></A >", "<a>text<b/>more</a>"})
        EXPECT_TRUE(miniXmlParse(text)) << text;
    for (const char* text : {"", "<?xml version='1.0'?><a/>", "<!-- c --><a/>", "<a/><b/>", "<a", "<a>", "<a x/>",
                             "<a x=1/>", "<a x='1/>", "<a x=", "<a></ab>", "<a><b></a>", "< a/>"})
        EXPECT_FALSE(miniXmlParse(text)) << text;
    // Deep nesting must be refused, not followed until the stack runs out.
    EXPECT_FALSE(miniXmlParse(QByteArray("<a>").repeated(100000)));

    // References are decoded once, and numeric ones stay as they are.
    EXPECT_EQ(miniXmlParse("<a> x &amp; y &amp;lt; &#65; &lt;</a>")->text, " x & y &lt; &#65; <");
    EXPECT_EQ(miniXmlParse("<a>text<b/></a>")->text, "");
}

TEST(ColorFilters, AreReadByManufacturer)
{
    const ColorFilterCatalogue catalogue =
        load("<Any author='Corvane' Version='1.0'><Manufacturer><Color/></Manufacturer>"
             "<Manufacturer Name='Empty'><color/></Manufacturer><Manufacturer name='Gels'>"
             "<Color Index='26x' Name='Red' RGB='#FF8001'/><Other/><Color rgb='GREEN'/><Color RGB='#ff0000'/>"
             "<Color RGB='orange'/><Color RGB='#'/></Manufacturer></Any>");
    EXPECT_TRUE(catalogue.warnings.isEmpty());
    // A manufacturer without a name or without a Color element, spelt so, is left out; attribute
    // names match in either case.
    ASSERT_EQ(catalogue.colorManufacturers.size(), 1);
    const QVector<CColorParam>& filters = catalogue.colorManufacturers[0].colors;
    QVector<ColorRef> colors;
    for (const CColorParam& filter : filters)
        colors += filter.color;
    // Lower-case hex digits and the unknown name give white, a bare # gives 0.
    ASSERT_EQ(colors, (QVector<ColorRef>{makeColorRef(255, 128, 1), makeColorRef(0, 255, 0), kWhite, kWhite, 0}));
    EXPECT_EQ(filters[0].name, "Red");
    EXPECT_EQ(filters[0].index, 26);
    // Other is not counted, so the second Color has number 1.
    EXPECT_EQ(filters[1].number, 1);
}

TEST(ColorFilters, WarnAboutAuthorAndVersion)
{
    const QByteArray rest = "><Manufacturer Name='Gels'><Color/></Manufacturer></a>";
    const ColorFilterCatalogue foreign = load("<a Author='Other' Version='1.0'" + rest);
    EXPECT_EQ(foreign.warnings.value(0).caption, "Author error");
    EXPECT_EQ(foreign.colorManufacturers.size(), 1);
    // The version is compared as text: 1.00 is not 1.0, and nothing is loaded. A foreign author
    // just gives a warning.
    const ColorFilterCatalogue newer = load("<a Author='Corvane' Version='1.00'" + rest);
    EXPECT_EQ(newer.warnings.value(0).text, "Wrong version!");
    EXPECT_TRUE(newer.colorManufacturers.isEmpty());
    EXPECT_TRUE(load("<a").warnings.isEmpty());
}

} // namespace
} // namespace zephora
