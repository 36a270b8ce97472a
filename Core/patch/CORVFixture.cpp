/*
 * Builds a fixture's channels and beams from its library fixture and moves levels between the
 * universes, the live values and the show file. Three sets of values stand side by side: dark_ is
 * the state at rest, live_ is what is put out, and outMode_ is what the Live tab lays over the
 * scene. An out mode is spread over the level in outMode_, the mode in the channel and the list
 * outModeChannels_; hasOutMode_ sums them up, so changes end with UpdateHasOutMode. Channels are
 * found by their distance from address_, which must therefore be set before anything is looked up
 * by address.
 */
#include "Core/patch/CORVFixture.h"

#include "Core/file/ShowAttributes.h"
#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLFixture.h"
#include "support/QtTralex.h"

#include <QStringList>
#include <QXmlStreamWriter>

#include <algorithm>
#include <initializer_list>

namespace {

// Starting values for a channel; a FLAG run in the show file replaces them.
struct ChannelFlags
{
    bool fade;
    bool intensity;
};

// What moves or mixes smoothly is crossfaded; wheels, gobos, shutters and the like jump.
ChannelFlags flagsOf(const CZFLChannel& channel, bool fixtureHasDimmer)
{
    // A mixing channel that is no filter gives {true, true} on a fixture without a dimmer channel
    // and {true, false} on one that has it. A mixing filter gives {true, false} on both.
    switch (channel.GetType()) {
    case CZFLChannel::Pan:
    case CZFLChannel::Tilt:
    case CZFLChannel::RollerX:
    case CZFLChannel::RollerY:
    case CZFLChannel::Iris:
    case CZFLChannel::Zoom:
    case CZFLChannel::Focus:
        return {true, false};
    case CZFLChannel::Dimmer:
        return {true, true};
    default:
        // Without a dimmer channel the colours are dimmed themselves. Filters can't be: at a lower level they let more
        // light through.
        return {channel.IsColorMixing(), channel.IsColorMixing() && !channel.IsFilter() && !fixtureHasDimmer};
    }
}

} // namespace

CORVFixture::CORVFixture(CZFLFixture* libraryFixture) : libraryFixture_(libraryFixture)
{
    createChannels();
    for (int i = 0; i < libraryFixture->GetNbBeam(); ++i) {
        ownedBeams_.push_back(std::make_unique<CORVFixtureBeam>(this, &libraryFixture->GetBeam(i), i));
        // beams_ only points to what ownedBeams_ holds. The pointers stay good while the vector
        // grows, since each beam is allocated by itself.
        beams_.append(ownedBeams_.back().get());
    }
    dark_.SetFixture(this);
    dark_.UpdateBeamColor();
    // The copy takes over the fixture and the beam colours that dark_ has just been given.
    live_ = dark_;
    outMode_.SetFixture(this);
}

CORVFixture::~CORVFixture() = default;

void CORVFixture::createChannels()
{
    for (int i = 0; i < libraryFixture_->GetNbChannel(); ++i)
        libraryChannels_.push_back(libraryFixture_->GetChannel(i));
    // Has to be known before the first channel gets its flags, as the dimmer may come after the
    // colours. One dimmer channel anywhere counts for the whole fixture, whichever beam it belongs
    // to.
    const bool hasDimmer =
        std::any_of(libraryChannels_.begin(), libraryChannels_.end(),
                    [](const CZFLChannel* channel) { return channel->GetType() == CZFLChannel::Dimmer; });
    for (const CZFLChannel* libraryChannel : libraryChannels_) {
        auto channel = std::make_unique<CPatchChannel>();
        const ChannelFlags flags = flagsOf(*libraryChannel, hasDimmer);
        channel->fade = flags.fade;
        channel->intensity = flags.intensity;
        channel->owner = this;
        channels_.push_back(std::move(channel));
    }
}

void CORVFixture::SetShortcut(const QString& shortcut)
{
    // The first beam alone decides. A text that is turned down is dropped without notice to the
    // caller.
    if (libraryFixture_->BeamHasPanTilt(0)) shortcut_ = shortcut;
}

void CORVFixture::GetParameters(CORVFixtureParam& parameters) const
{
    // Filled in the order of the struct's fields. Name and shortcut are both strings, so
    // exchanging them there would still compile and mix them up here.
    parameters = {address_, name_, position_, shortcut_};
}

void CORVFixture::SetParameters(const CORVFixtureParam& parameters)
{
    SetName(parameters.name);
    SetPosition(parameters.position);
    SetShortcut(parameters.shortcut);
}

QString CORVFixture::GetToolTip() const
{
    const auto line = [](const char* label, const QString& value) {
        return QtTralex::tr(QString::fromLatin1(label)) + QStringLiteral(": ") + value;
    };
    return QStringList{line("Name", name_), line("Library", libraryFixture_->GetName()),
                       line("Universe", QString::number(address_.GetUniverse())),
                       line("Address", QString::number(address_.GetAddress())),
                       line("Number of channels", QString::number(GetNbChannel()))}
        .join(QLatin1Char('\n'));
}

void CORVFixture::SetAddress(const CDmxAddr& address)
{
    address_ = address;
    // The counterpart of GetChannelAt: channel i lies i addresses after the first, and both must
    // keep to that.
    for (int i = 0; i < GetNbChannel(); ++i)
        channels_[i]->address = address + i;
}

bool CORVFixture::ContainsAddress(const CDmxAddr& address) const
{
    return GetPatchChannel(address) != nullptr;
}

CPatchChannel* CORVFixture::GetPatchChannel(const CDmxAddr& address) const
{
    // GetChannelAt doesn't check its result. For a fixture of 4 channels starting at index 10,
    // index 9 gives -1 and index 14 gives 4, and both end as null here. The other lookups by
    // address index directly, so their callers must know that the address is covered.
    const int channel = GetChannelAt(address);
    return channel >= 0 && channel < GetNbChannel() ? GetPatchChannel(channel) : nullptr;
}

uchar CORVFixture::GetDmxValue(const CZFLChannel* channel) const
{
    return GetDmxValue(channel->GetIndex());
}

void CORVFixture::SetDmxValue(int channel, uchar level)
{
    live_.SetValue(channel, level);
}

void CORVFixture::SetAllLevels(uchar level)
{
    live_.SetAllLevels(level);
    // The beam colours are derived from the levels, so they are taken again after the levels have
    // changed.
    for (CORVFixtureBeam* beam : qAsConst(beams_))
        beam->UpdateColor();
}

void CORVFixture::SetDmxFromUniverse(const CDmxUniverses& levels)
{
    live_.SetValuesFrom(levels, address_);
    for (CORVFixtureBeam* beam : qAsConst(beams_))
        beam->UpdateColor();
}

CZFLPreset* CORVFixture::GetCurrentPreset(const CDmxAddr& address) const
{
    // The address must lie within the fixture. The preset is chosen with the levels of all
    // channels at hand, not just this one's.
    return GetZFLChannel(address)->GetSelectedPreset(live_.GetOutputData());
}

void CORVFixture::OpenBeam(int beam)
{
    live_.OpenBeam(beam);
}

void CORVFixture::SetOutModeValue(int channel, short level)
{
    // The reason for a signed short: 0 to 255 are all real levels, so the end of the out mode
    // needs a number outside them.
    if (level == -1) {
        RemoveOutModeChannel(GetPatchChannel(channel));
        return;
    }
    // The beam's dimmer goes on dimming the channels that follow the scene.
    outMode_.SetValueOnly(channel, static_cast<uchar>(level));
    AddOutModeChannel(GetPatchChannel(channel));
}

void CORVFixture::SetOutModePreset(const CZFLChannel& channel, const CZFLPreset& preset, uchar level)
{
    // The partner in a two-list pair is left alone when its live level already fits, so it goes on
    // following the scene. With the partner live at 40, a preset that wants 40 there adds nothing,
    // while one that wants 80 fixes it at 80.
    for (const auto& [each, wanted] : levelsOfPreset(channel, preset, level, live_.GetOutputData()))
        if (each != channel.GetTwoListPartner() || wanted != GetDmxValue(each))
            SetOutModeValue(each->GetIndex(), wanted);
}

void CORVFixture::AddOutModeChannel(CPatchChannel* channel)
{
    // A mode that was chosen before, such as AtLeastLevel, is kept; only a channel without one
    // becomes fixed.
    if (channel->outMode == CPatchChannel::NoOutMode) channel->outMode = CPatchChannel::FixedLevel;
    if (!outModeChannels_.contains(channel)) outModeChannels_.append(channel);
    UpdateHasOutMode();
}

void CORVFixture::AddToOutMode(const CFixtureDmx::Channels& channels)
{
    for (const CZFLChannel* channel : channels) {
        AddOutModeChannel(GetPatchChannel(channel->GetIndex()));
        // The low byte has to come along, or it would go on following the scene under a fixed high
        // byte.
        if (channel->IsCoarse() && channel->GetPairChannel())
            AddOutModeChannel(GetPatchChannel(channel->GetPairChannel()->GetIndex()));
    }
    // Not covered by the calls above when the list is empty: a beam without a dimmer channel
    // changes only the dimming in outMode_.
    UpdateHasOutMode();
}

void CORVFixture::RemoveOutModeChannel(CPatchChannel* channel)
{
    // The level stays in outMode_. HasOutMode can remain true through other channels or a dimmed
    // beam.
    outModeChannels_.removeAll(channel);
    channel->outMode = CPatchChannel::NoOutMode;
    UpdateHasOutMode();
}

void CORVFixture::ClearOutMode()
{
    outMode_.SetAllLevels(0);
    // Goes through all channels and not just the listed ones, so a mode that was set on the
    // channel directly ends, too.
    for (const auto& channel : channels_)
        channel->outMode = CPatchChannel::NoOutMode;
    outModeChannels_.clear();
    UpdateHasOutMode();
}

bool CORVFixture::ReadXml(QXmlStreamReader& xml)
{
    const ShowReader attributes(xml);
    attributes("NAME", name_);
    attributes("INDEX", index_);
    // Comes before the child elements, because readShortcuts counts channels from this address.
    SetAddress(attributes.address());
    SetPosition(attributes.position());
    attributes("COLOR", color_);
    QString shortcut;
    attributes("SHORTCUT", shortcut);
    SetShortcut(shortcut);
    attributes("IPAN", invertPan_);
    attributes("ITILT", invertTilt_);
    attributes("SWAP_PANTILT", swapPanTilt_);

    // One byte a channel; a run of another length was meant for another fixture.
    const auto readChannels = [&](const char* name, auto set) {
        const QByteArray bytes = attributes.bytes(QLatin1String(name));
        // With 5 channels, a run of 4 or 6 bytes or an empty one leaves the settings as they were.
        if (bytes.size() != GetNbChannel()) return;
        for (int i = 0; i < bytes.size(); ++i)
            set(i, static_cast<uchar>(bytes.at(i)));
    };
    readChannels("OUTMODE", [this](int channel, uchar mode) { channels_[channel]->SetOutMode(mode); });
    readChannels("OUTMODELEVEL", [this](int channel, uchar level) { outMode_.SetValue(channel, level); });
    outMode_.SetDimming(attributes.bytes(QStringLiteral("OUTMODEDIMMING")));
    readChannels("FLAG", [this](int channel, uchar flag) { channels_[channel]->SetFlag(flag); });
    // Follows the levels and the dimming, so the colours are worked out from the complete values.
    outMode_.UpdateBeamColor();
    UpdateHasOutMode();

    while (xml.readNextStartElement()) {
        const ShowReader child(xml);
        if (xml.name() == QLatin1String("BEAM")) {
            // An index without a beam gives null, and the element is passed over.
            if (CORVFixtureBeam* beam = GetBeam(child.number("INDEX"))) beam->SetPosition(child.position());
        } else if (xml.name() == QLatin1String("CHANNEL")) {
            readShortcuts(child);
        }
        // Moves to the end of the child. Without it, the next readNextStartElement would meet that
        // end, return false and finish the loop after one child.
        xml.skipCurrentElement();
    }
    // False only for XML that can't be parsed; elements of other names and runs of a wrong length
    // don't count as errors.
    return !xml.hasError();
}

// The address within the universe alone names the channel.
void CORVFixture::readShortcuts(const ShowReader& element)
{
    const int address = element.address().GetAddress();
    if (address == 0) return;
    // In a universe of 512, a fixture of 6 channels at 510 reaches address 2 of the next one: 2 -
    // 510 = -508, and adding 512 gives channel 4.
    int channel = address - address_.GetAddress();
    // A fixture may pass the end of its universe.
    if (channel < 0) channel += CDmxAddr::kChannelsPerUniverse;
    if (channel >= GetNbChannel()) return;
    CPatchChannel& settings = *GetPatchChannel(channel);
    element.shortcuts(settings.keyShortcut, settings.midiShortcut, settings.remoteShortcut);
}

void CORVFixture::WriteXml(QXmlStreamWriter& xml) const
{
    xml.writeStartElement(QStringLiteral("FIXTURE"));
    const ShowWriter out(xml);
    out("NAME", name_);
    out("INDEX", index_);
    out.address(address_);
    if (invertPan_) out("IPAN", 1);
    if (invertTilt_) out("ITILT", 1);
    if (swapPanTilt_) out("SWAP_PANTILT", 1);
    out.shortcut(shortcut_);
    out.position(position_);
    out("COLOR", color_);

    const auto writeChannels = [&](const char* name, auto get) {
        QByteArray bytes;
        for (int i = 0; i < GetNbChannel(); ++i)
            bytes += static_cast<char>(get(i));
        out.bytes(QLatin1String(name), bytes);
    };
    writeChannels("OUTMODE", [this](int channel) { return channels_[channel]->outMode; });
    writeChannels("FLAG", [this](int channel) { return channels_[channel]->GetFlag(); });
    writeChannels("OUTMODELEVEL", [this](int channel) { return outMode_.GetOutputValue(channel); });
    const QByteArray dimming = outMode_.GetDimming();
    if (!dimming.isEmpty()) out.bytes(QStringLiteral("OUTMODEDIMMING"), dimming);

    // All attributes must be out by now, since QXmlStreamWriter takes none once a child element
    // has begun.
    for (const CORVFixtureBeam* beam : beams_) {
        xml.writeStartElement(QStringLiteral("BEAM"));
        out("INDEX", beam->GetIndex());
        // Nothing is lost by the casts, as SetPosition of the beam has already cut the place to
        // whole units.
        out.position({static_cast<int>(beam->GetPosition().x()), static_cast<int>(beam->GetPosition().y())});
        xml.writeEndElement();
    }
    for (const auto& channel : channels_)
        out.channel(*channel);
    xml.writeEndElement();
}
