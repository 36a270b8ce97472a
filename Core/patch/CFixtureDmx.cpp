/*
 * Keeps the levels of a fixture twice: as they go out, and as they would be with the beams' own
 * dimmers open. A level that is set goes out unchanged and its full level is worked back through
 * Undimmed; a colour or an own dimmer works the other way, from the full levels through Dimmed to
 * the output. Beam colours are read from the full levels, so dimming doesn't alter them. A fixture
 * has to be set before levels or beams are used.
 */
#include "Core/patch/CFixtureDmx.h"

#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLFixture.h"
#include "Core/patch/CDmxUniverses.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/DimmerScale.h"

#include <algorithm>

namespace {

// The indexes of the beam's channels that its own dimmer scales. The patch decides which are
// intensities, so the answer can change while the values exist; UpdateOutput then brings the
// output into line.
QVarLengthArray<int, 8> intensitiesOf(const CORVFixture& fixture, int beam)
{
    QVarLengthArray<int, 8> channels;
    for (const CZFLChannel* channel : fixture.GetBeam(beam)->GetChannels())
        if (fixture.GetPatchChannel(channel->GetIndex())->IsIntensity()) channels.append(channel->GetIndex());
    return channels;
}

// A channel that names no beams belongs to all of them. Beam indexes that the values have no state
// for are skipped.
template <class Visit>
void forEachBeamOf(const CZFLChannel& channel, int numberOfBeams, Visit visit)
{
    const QVector<quint8>& beams = channel.GetBeamIndexes();
    for (const int beam : beams)
        if (beam < numberOfBeams) visit(beam);
    for (int beam = 0; beams.isEmpty() && beam < numberOfBeams; ++beam)
        visit(beam);
}

} // namespace

void CFixtureDmx::SetFixture(CORVFixture* fixture)
{
    fixture_ = fixture;
    values_->beams.resize(fixture->GetNbBeam());
    const int count = fixture->GetNbChannel();
    for (Levels* levels : {&values_->output, &values_->full}) {
        // QVarLengthArray leaves added bytes uninitialised, so those behind the kept levels are
        // set to 0 below.
        const int kept = std::min(levels->size(), count);
        levels->resize(count);
        std::fill(levels->begin() + kept, levels->end(), uchar(0));
    }
}

int CFixtureDmx::channelAt(const CDmxAddr& address) const
{
    return fixture_->GetChannelAt(address);
}

bool CFixtureDmx::IsSameOutput(const CFixtureDmx& other) const
{
    return values_->output == other.values_->output;
}

bool CFixtureDmx::HasSameValues(const CFixtureDmx& other) const
{
    const auto hasSameDimmer = [](const CFixtureBeamState& a, const CFixtureBeamState& b) {
        return a.dimmer == b.dimmer;
    };
    // Copies that still share their data are equal without a look at the levels. The beams'
    // colours are left out of the comparison.
    return values_ == other.values_ ||
           (values_->output == other.values_->output && values_->full == other.values_->full &&
            std::equal(values_->beams.begin(), values_->beams.end(), other.values_->beams.begin(),
                       other.values_->beams.end(), hasSameDimmer));
}

// --- Levels ---

void CFixtureDmx::SetValue(int channel, uchar level)
{
    // A level that goes out already leaves the colour alone that a closed dimmer hides.
    if (GetOutputValue(channel) == level) return;
    // Only an intensity channel can get here, as the dimmer of others counts as 255. With a dimmer
    // of 100 and a level of 200, the beams that stand at 100, the brightest of the channel, go up
    // to 200; darker beams that share the channel stay.
    if (const int dimmer = dimmerOf(channel); level > dimmer)
        forEachBeamOf(*fixture_->GetZFLChannel(channel), values_->beams.size(), [&](int beam) {
            if (GetBeamDimmer(beam) == dimmer) raiseDimmer(beam, level);
        });
    SetValueOnly(channel, level);
}

void CFixtureDmx::SetValueOnly(int channel, uchar level)
{
    values_->output[channel] = level;
    // Above the dimmer this stops at 255: level 200 under a dimmer of 100 goes out as 200, with a
    // full level of 255. The colour comes last because it is read from the full levels.
    values_->full[channel] = Undimmed(channel, level);
    UpdateBeamColor(channel);
}

void CFixtureDmx::SetAllLevels(uchar level)
{
    std::fill(values_->output.begin(), values_->output.end(), level);
    openDimmers();
}

void CFixtureDmx::SetValues(const uchar* levels, int count)
{
    const int present = std::min(count, GetNbChannel());
    std::fill(std::copy_n(levels, present, values_->output.begin()), values_->output.end(), uchar(0));
    openDimmers();
}

void CFixtureDmx::SetValuesFrom(const CDmxUniverses& levels, const CDmxAddr& address)
{
    // Channels beyond the last universe come back as 0, so no old level remains.
    levels.GetValues(address, values_->output.data(), GetNbChannel());
    openDimmers();
}

// --- The beams' own dimmers ---

void CFixtureDmx::openDimmers()
{
    // With open dimmers both sets of levels are the same. The beams' colours stay as they were
    // until UpdateBeamColor is called.
    std::copy(values_->output.cbegin(), values_->output.cend(), values_->full.begin());
    for (CFixtureBeamState& state : values_->beams)
        state.dimmer = kFullDimmer;
}

bool CFixtureDmx::IsDimmed() const
{
    return std::any_of(values_->beams.cbegin(), values_->beams.cend(),
                       [](const CFixtureBeamState& state) { return state.dimmer != kFullDimmer; });
}

int CFixtureDmx::dimmerOf(int channel) const
{
    if (!fixture_->GetPatchChannel(channel)->IsIntensity()) return kFullDimmer;
    // Stays at -1 if no beam has the channel, which then counts as undimmed. Beams at 40 and 200
    // give 200.
    int brightest = -1;
    forEachBeamOf(*fixture_->GetZFLChannel(channel), values_->beams.size(),
                  [&](int beam) { brightest = std::max(brightest, GetBeamDimmer(beam)); });
    return brightest < 0 ? kFullDimmer : brightest;
}

uchar CFixtureDmx::Undimmed(int channel, int level) const
{
    const int dimmer = dimmerOf(channel);
    // Rounded up so that Dimmed leads back to the same level: 50 under a dimmer of 100 gives 128,
    // which comes out as 50, while 127 would come out as 49. A closed dimmer can't be divided by,
    // so the level is taken as it is.
    return static_cast<uchar>(dimmer == 0 ? level : std::min(255, (level * kFullDimmer + dimmer - 1) / dimmer));
}

void CFixtureDmx::raiseDimmer(int beam, int level)
{
    // The output stays and the full levels give way: an output of 50 has a full level of 128 under
    // a dimmer of 100, and of 64 once the dimmer is 200.
    values_->beams[beam].dimmer = level;
    for (const int channel : intensitiesOf(*fixture_, beam))
        values_->full[channel] = Undimmed(channel, GetOutputValue(channel));
}

void CFixtureDmx::setOwnDimmer(int beam, int level)
{
    const auto channels = intensitiesOf(*fixture_, beam);
    // In the short mode of a bar, one red drives all beams: they can only be dimmed together.
    for (int other = 0; other < values_->beams.size(); ++other)
        if (other == beam || intensitiesOf(*fixture_, other) == channels) values_->beams[other].dimmer = level;
    // Runs after all dimmers are set, because a shared channel goes by the brightest of its beams.
    // It starts from the full levels, so closing a dimmer and opening it again loses nothing.
    for (const int channel : channels)
        values_->output[channel] = Dimmed(channel, values_->full[channel]);
}

CFixtureDmx::Channels CFixtureDmx::SetBeamDimmer(int level, int beam)
{
    const CZFLChannel* dimmer = fixture_->GetZFLFixture()->GetBeamDimmerChannel(beam);
    if (!dimmer) {
        // No channels are returned for an own dimmer, though the output of the intensity channels
        // follows it.
        setOwnDimmer(beam, level);
        return {};
    }
    const DimmerScale scale(*dimmer);
    if (!scale.isValid()) return {};
    SetValue(dimmer->GetIndex(), scale.coarseLevel(level, GetOutputValue(dimmer->GetIndex())));
    if (scale.fineChannel() >= 0) SetValue(scale.fineChannel(), scale.fineLevel(level));
    return {dimmer};
}

void CFixtureDmx::UpdateOutput()
{
    // At full dimmer the scaling changes nothing. Otherwise a level that was set above its dimmer
    // comes down to it: 200 under a dimmer of 100, kept as 255 at full, becomes 100.
    if (!IsDimmed()) return;
    for (int channel = 0; channel < GetNbChannel(); ++channel)
        values_->output[channel] = Dimmed(channel, values_->full[channel]);
}

// A byte for each channel's level at full dimmer, then one for each beam's dimmer.
QByteArray CFixtureDmx::GetDimming() const
{
    QByteArray dimming;
    if (!IsDimmed()) return dimming;
    for (const uchar level : values_->full)
        dimming += static_cast<char>(level);
    for (const CFixtureBeamState& state : values_->beams)
        dimming += static_cast<char>(state.dimmer);
    return dimming;
}

void CFixtureDmx::SetDimming(const QByteArray& dimming)
{
    // The size must fit the fixture exactly: 6 channels and 2 beams take 8 bytes. Anything else,
    // such as the empty array of open dimmers, changes nothing. Set the levels first, because
    // SetValues opens the dimmers again; neither the output nor the colours are computed here.
    if (dimming.size() != GetNbChannel() + values_->beams.size()) return;
    const auto* bytes = reinterpret_cast<const uchar*>(dimming.constData());
    std::copy_n(bytes, GetNbChannel(), values_->full.begin());
    for (int beam = 0; beam < values_->beams.size(); ++beam)
        values_->beams[beam].dimmer = bytes[GetNbChannel() + beam];
}

// --- Colours ---

CFixtureDmx::Channels CFixtureDmx::SetBeamColor(const QColor& color, int beam)
{
    // Kept as it was asked for. setColorLevels reads only the colours of other beams anew, so
    // rounding in the levels doesn't change this one.
    values_->beams[beam].color = color;
    return setColorLevels(levelsOfColor(fixture_->GetZFLFixture()->GetBeam(beam), color, GetOutputData()), beam);
}

void CFixtureDmx::setFullLevel(int channel, uchar level)
{
    // Unlike SetValue this never raises a dimmer: the level goes out scaled.
    values_->full[channel] = level;
    values_->output[channel] = Dimmed(channel, level);
}

CFixtureDmx::Channels CFixtureDmx::setColorLevels(const ChannelLevels& levels, int beam)
{
    Channels changed;
    for (const auto& [channel, level] : levels) {
        setFullLevel(channel->GetIndex(), level);
        changed.append(channel);
    }
    // Beams that share a channel take on its part of the colour.
    for (const CZFLChannel* channel : changed)
        forEachBeamOf(*channel, values_->beams.size(), [&](int other) {
            if (other != beam) UpdateBeamColorOf(other);
        });
    return changed;
}

CFixtureDmx::Channels CFixtureDmx::ChooseBeamColor(const QColor& color, int beam)
{
    // Only a closed dimmer opens; one at 40 stays there and dims the new colour. Choosing black
    // leaves it closed.
    if (GetBeamDimmer(beam) == 0 && color.value() > 0) setOwnDimmer(beam, kFullDimmer);
    return SetBeamColor(color, beam);
}

QColor CFixtureDmx::GetSeenColor(int beam) const
{
    QColor color = GetBeamColor(beam);
    if (GetBeamDimmer(beam) == 0) setPart(color, ColorPart::Brightness, 0);
    return color;
}

CFixtureDmx::Channels CFixtureDmx::MoveBeamColor(const QColor& color, ColorPart part, int beam)
{
    const QColor own = GetSeenColor(beam);
    const bool isDark = own.value() == 0;
    // On a dark beam hue, saturation and brightness do nothing, while Light acts only on a dark
    // beam.
    switch (part) {
    case ColorPart::Hue:
    case ColorPart::Saturation:
        if (isDark) return {};
        break;
    case ColorPart::Brightness:
        if (isDark) return {};
        // Scaling keeps an unusual mix. Going to 0 takes the path below instead, because
        // scaleColor would read the colour back from dark levels, whereas SetBeamColor stores the
        // one it is given.
        if (color.value() > 0 && !hasUsualMix(own, beam)) return scaleColor(own.value(), color.value(), beam);
        break;
    case ColorPart::Light:
        if (!isDark || color.value() == 0) return {};
        // Only what was dimmed down to black still knows its colour, which may be white: it isn't kept as RGB.
        if (own.spec() == QColor::Rgb) return ChooseBeamColor(color, beam);
        break;
    default:
        break;
    }
    return ChooseBeamColor(withPartOf(color, part, own), beam);
}

// White alone, for instance, isn't how a colour is mixed, and a wheel between two filters not how it is chosen.
bool CFixtureDmx::hasUsualMix(const QColor& color, int beam) const
{
    const ChannelLevels levels = levelsOfColor(fixture_->GetZFLFixture()->GetBeam(beam), color, GetOutputData());
    return std::all_of(levels.begin(), levels.end(), [this](const ChannelLevel& each) {
        const CZFLChannel& channel = *each.channel;
        const uchar level = values_->full.at(channel.GetIndex());
        // Mixing channels must match exactly; a wheel may stand anywhere within the same preset.
        if (!channel.IsColorWheel()) return level == each.level;
        return channel.GetPresetByValue(level) == channel.GetPresetByValue(each.level);
    });
}

CFixtureDmx::Channels CFixtureDmx::scaleColor(int from, int to, int beam)
{
    const CZFLBeam& libraryBeam = fixture_->GetZFLFixture()->GetBeam(beam);
    const Channels changed = setColorLevels(levelsOfBrightness(libraryBeam, values_->full.constData(), from, to), beam);
    // setColorLevels leaves out the beam it works for, so its colour is read from the scaled
    // levels here.
    UpdateBeamColorOf(beam);
    return changed;
}

void CFixtureDmx::CopyBeamColor(const CFixtureDmx& other, int beam)
{
    const auto copy = [&](const CZFLChannel& channel) {
        // The levels are taken at full and go out through this fixture's own dimmers. Both values
        // must belong to the same fixture, since channel and beam indexes are used for both.
        setFullLevel(channel.GetIndex(), other.values_->full.at(channel.GetIndex()));
    };
    for (const CZFLChannel* channel : fixture_->GetBeam(beam)->GetChannels()) {
        if (!channel->GivesColor()) continue;
        copy(*channel);
        // It says which colours the wheel has.
        if (channel->HasTwoLists() && channel->GetTwoListPartner()) copy(*channel->GetTwoListPartner());
    }
    values_->beams[beam].color = other.GetBeamColor(beam);
    // Only a closed dimmer is taken over; any other setting of it is not copied.
    if (other.GetBeamDimmer(beam) == 0) setOwnDimmer(beam, 0);
}

void CFixtureDmx::TakeDimmerIntoColor(int beam)
{
    const int dimmer = GetBeamDimmer(beam);
    if (dimmer == kFullDimmer) return;
    QColor color = GetBeamColor(beam);
    setPart(color, ColorPart::Brightness, color.value() * dimmer / kFullDimmer);
    // Copied before the dimmer opens, because setOwnDimmer computes the output anew. With a dimmer
    // of 51, a full level of 200 goes out as 40, and 40 becomes the new full level.
    const Levels seen = values_->output;
    setOwnDimmer(beam, kFullDimmer);
    for (const int channel : intensitiesOf(*fixture_, beam)) {
        setFullLevel(channel, seen[channel]);
        UpdateBeamColor(channel);
    }
    // Set last, since UpdateBeamColor in the loop replaces it with what the levels give.
    values_->beams[beam].color = color; // black still knows its hue
}

void CFixtureDmx::OpenBeam(int beam)
{
    const CZFLBeam& libraryBeam = fixture_->GetZFLFixture()->GetBeam(beam);
    if (!libraryBeam.HasDimmer()) SetBeamDimmer(kFullDimmer, beam);
    for (const auto& [channel, level] : levelsOfOpenBeam(libraryBeam, GetOutputData()))
        SetValue(channel->GetIndex(), level);
    // A lamp of white, amber or UV emitters shines with those, and filters that let nothing through open.
    const bool isDark = GetOutputColor(beam) == Qt::black;
    // A mixing beam that already gives light keeps its colour; one that only has a wheel turns
    // white in any case.
    if (libraryBeam.HasColor() && (isDark || !libraryBeam.MixesColor())) SetBeamColor(Qt::white, beam);
}

void CFixtureDmx::UpdateBeamColor(int channel)
{
    const auto update = [this](int beam) { UpdateBeamColorOf(beam); };
    if (channel != kAllChannels) {
        const CZFLChannel& changed = *fixture_->GetZFLChannel(channel);
        // A channel that gives no colour can't change one, so the beams are left alone.
        if (changed.GivesColor()) forEachBeamOf(changed, values_->beams.size(), update);
        return;
    }
    for (int beam = 0; beam < values_->beams.size(); ++beam)
        update(beam);
}

SplitColor CFixtureDmx::colorOf(const Levels& levels, int beam) const
{
    return colorOfLevels(fixture_->GetZFLFixture()->GetBeam(beam), levels.constData());
}
