// Small library fixtures and shows for tests and benchmarks.
#pragma once

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"

#include <QXmlStreamReader>

#include <initializer_list>
#include <memory>

namespace ShowBuilder {

inline QString channel(int type, const QString& attributes = {}, const QString& presets = {})
{
    return QStringLiteral("<ZFLCHANNEL ZFLCHANNELTYPE=\"%1\" %2><ZFLPRESETS>%3</ZFLPRESETS></ZFLCHANNEL>")
        .arg(QString::number(type), attributes, presets);
}

// The coarse or fine byte of a pair whose other byte is the channel of that index.
inline QString coarse(int type, int fine, const QString& presets = {})
{
    return channel(type, QStringLiteral("ZFLCHANNELMSB=\"1\" ZFLCHANNEL16BITSINDEX=\"%1\"").arg(fine), presets);
}
inline QString fine(int type, int coarse)
{
    return channel(type, QStringLiteral("ZFLCHANNELLSB=\"1\" ZFLCHANNEL16BITSINDEX=\"%1\"").arg(coarse));
}

// The colour is as library files store it: red in the low byte.
inline QString preset(int type, int start, int end, int color = 0)
{
    return QStringLiteral("<ZFLPRESET ZFLPRESETTYPE=\"%1\" ZFLPRESETDMXSTART=\"%2\" ZFLPRESETDMXEND=\"%3\" "
                          "ZFLPRESETDMXDEFAULT=\"%2\" ZFLPRESETCOLOR=\"%4\"/>")
        .arg(type)
        .arg(start)
        .arg(end)
        .arg(color);
}

inline std::unique_ptr<CZFLFixture> library(std::initializer_list<QString> channels, int beams = 1,
                                            const QString& name = QStringLiteral("Maker/Wash.zfl2"))
{
    QString text = QStringLiteral("<ZFLLIBRARY ZFLNAME=\"%1\"><ZFLPROPERTIES><ZFLBEAMS>").arg(name);
    text += QStringLiteral("<ZFLBEAM/>").repeated(beams);
    text += QStringLiteral("</ZFLBEAMS></ZFLPROPERTIES><ZFLMODES><ZFLMODE ZFLNUMMODE=\"0\">");
    for (const QString& each : channels)
        text += each;
    QXmlStreamReader reader(text + QStringLiteral("</ZFLMODE></ZFLMODES></ZFLLIBRARY>"));
    reader.readNextStartElement();
    auto fixture = std::make_unique<CZFLFixture>();
    fixture->ReadXml(reader);
    return fixture;
}

// Dimmer, red, green, blue.
inline std::unique_ptr<CZFLFixture> dimmedRgb()
{
    return library({channel(CZFLChannel::Dimmer, {}, preset(CZFLPreset::Dimmer, 0, 255)), channel(CZFLChannel::Red),
                    channel(CZFLChannel::Green), channel(CZFLChannel::Blue)});
}

// A channel whose presets are the first ones while channel 0 is below a level, and the others from there on.
inline QString twoLists(int type, int level, const QString& presets, const QString& others)
{
    return QStringLiteral("<ZFLCHANNEL ZFLCHANNELTYPE=\"%1\" ZFLCHANNEL2PRESETS=\"1\" ZFLCHANNEL2PRESETSINDEX=\"0\">"
                          "<ZFLCHANNELDMXRANGES><ZFLCHANNELDMXRANGE ZFLCHANNELRANGEMAX=\"%2\"/>"
                          "<ZFLCHANNELDMXRANGE ZFLCHANNELRANGEMIN=\"%3\" ZFLCHANNELRANGEMAX=\"255\"/>"
                          "</ZFLCHANNELDMXRANGES><ZFLPRESETS>%4</ZFLPRESETS><ZFLPRESETS2>%5</ZFLPRESETS2></ZFLCHANNEL>")
        .arg(QString::number(type), QString::number(level - 1), QString::number(level), presets, others);
}

// A wheel of two gobos, which stand at the levels 0 and 10 and turn at 20 and 30; and the channel that turns them, from
// 128 on, but only those.
inline std::unique_ptr<CZFLFixture> turningGobos()
{
    using P = CZFLPreset;
    return library({channel(CZFLChannel::GoboWheel, {},
                            preset(P::Gobo, 0, 9, 1) + preset(P::Gobo, 10, 19, 2) + preset(P::Gobo, 20, 29, 1) +
                                preset(P::Gobo, 30, 39, 2)),
                    twoLists(CZFLChannel::GoboRotation, 20, preset(P::NoFunction, 0, 255),
                             preset(P::RotationOff, 0, 127) + preset(P::GoboRotation, 128, 255))});
}

// The channel for one beam only.
inline QString ofBeam(int beam, QString channel)
{
    const QString beams = QStringLiteral("<ZFLBEAMS><ZFLBEAM ZFLBEAMINDEX=\"%1\"/></ZFLBEAMS></ZFLCHANNEL>");
    return channel.replace(QStringLiteral("</ZFLCHANNEL>"), beams.arg(beam));
}

// Two red pixels that share a green.
inline std::unique_ptr<CZFLFixture> twoPixels()
{
    return library(
        {ofBeam(0, channel(CZFLChannel::Red)), ofBeam(1, channel(CZFLChannel::Red)), channel(CZFLChannel::Green)}, 2,
        QStringLiteral("Maker/Bar.zfl2"));
}

// A moving head that mixes colours; 32 of them fill a universe.
inline std::unique_ptr<CZFLFixture> sixteenChannels()
{
    using C = CZFLChannel;
    return library({coarse(C::Pan, 1), fine(C::Pan, 0), coarse(C::Tilt, 3), fine(C::Tilt, 2), channel(C::Dimmer),
                    channel(C::Shutter), channel(C::Red), channel(C::Green), channel(C::Blue), channel(C::MixColor),
                    channel(C::ColorWheel), channel(C::GoboWheel), channel(C::Iris), channel(C::Zoom),
                    channel(C::Focus), channel(C::Speed)});
}

// Null when its channels aren't free.
inline CORVFixture* patchFixture(CORVShow& show, CZFLFixture* libraryFixture, const CDmxAddr& address)
{
    const auto fixture = std::make_shared<CORVFixture>(libraryFixture);
    fixture->SetName(QStringLiteral("Wash"));
    fixture->SetAddress(address);
    return show.InsertFixture(fixture.get()) ? fixture.get() : nullptr;
}

inline CORVStep* addStep(CORVScene* scene, int fadeTicks, int waitTicks)
{
    CORVStep* step = scene->InsertStep(false);
    step->SetFadeTime(ORVTime(fadeTicks));
    step->SetWaitTime(ORVTime(waitTicks));
    return step;
}

inline void setLevels(CORVStep* step, CORVFixture* fixture, std::initializer_list<uchar> levels)
{
    step->SetFixtureValues(fixture, levels.begin(), static_cast<int>(levels.size()));
}

// Over the scenes, as in the Live tab.
inline void setOutModeColor(const CORVFixtureBeam& beam, const QColor& color)
{
    CORVFixture& fixture = *beam.GetFixture();
    fixture.AddToOutMode(fixture.GetOutModeDmx().ChooseBeamColor(color, beam.GetIndex()));
}
inline void setOutModeDimmer(const CORVFixtureBeam& beam, int level)
{
    CORVFixture& fixture = *beam.GetFixture();
    fixture.AddToOutMode(fixture.GetOutModeDmx().SetBeamDimmer(level, beam.GetIndex()));
}

} // namespace ShowBuilder
