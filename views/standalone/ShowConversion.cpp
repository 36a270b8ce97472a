/*
 * Converts between the show that the user edits and the computed show that an interface holds.
 * Writing goes through the enabled scenes in order, gives them the numbers of the model's scene
 * index, and then adds the settings and fades of the channels. Reading creates the scenes first
 * and links them in a second pass. An image doesn't hold the whole show: names of scenes are made
 * anew, and fixtures aren't restored. Channels count from 0 in the computed show and from 1 in a
 * DMX address.
 */
#include "views/standalone/ShowConversion.h"

#include "Core/file/ShowFile.h"
#include "Core/library/CZFLChannel.h"
#include "Core/show/Crossfade.h"
#include "StandAlone/computed/VAK_CsaShow.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "StandAlone/transfer/VAK_CsaSpecification.h"

#include <algorithm>
#include <map>

namespace {

constexpr int kFirstChannelOffset = 1; // DMX channel 1, as an image counts

// Red is the lowest byte: red 255, green 128 and blue 0 give 255 + 128 * 256 = 33023, or 0x80FF.
std::uint32_t packed(const QColor& color)
{
    return color.red() | color.green() << 8 | color.blue() << 16;
}

// 0 when the scene has none, or one that isn't written.
int nextSceneNumber(const CORVScene& scene, const QList<CORVScene*>& enabled, const VAK_SceneIndex& index)
{
    if (scene.GetNbLoop() == 0 || scene.GetNextScene().isEmpty()) return 0;
    // Scenes refer to each other by name, so the first enabled scene with that name is taken. Its
    // position in the list is what the index translates into a number.
    const auto next = std::find_if(enabled.begin(), enabled.end(),
                                   [&](const CORVScene* other) { return other->GetName() == scene.GetNextScene(); });
    // A scene for which the index has no number gives a negative value, which is told as 0, no
    // next scene.
    return next == enabled.end() ? 0 : std::max(0, index.sceneNumberAt(unsigned(next - enabled.begin())));
}

std::unique_ptr<VAK_CsaStep> toComputedStep(const CORVStep& step, const VAK_CsaShow& show)
{
    auto computed = std::make_unique<VAK_CsaStep>(show);
    computed->setFadeTime(step.GetFadeTime().toMSecs());
    computed->setWaitTime(step.GetWaitTime().toMSecs());
    VAK_ByteArray levels(show.channelCount());
    // The buffer is as long as the computed show is wide, so channels above the chosen last one
    // are left out.
    step.GetDmxData().GetValues(CDmxAddr(1), levels.data(), int(levels.size()));
    for (unsigned channel = 0; channel < levels.size(); ++channel)
        computed->setValue(channel, levels[channel]);
    return computed;
}

// Fills in what the scene knows by itself. The next scene and the time trigger depend on the other
// scenes and on limits of the model, so toComputedShow adds them.
std::unique_ptr<VAK_CsaScene> toComputedScene(const CORVScene& scene, const VAK_CsaShow& show)
{
    auto computed = std::make_unique<VAK_CsaScene>(show);
    computed->setName(scene.GetName().toStdWString());
    computed->setLoopCount(scene.GetNbLoop());
    computed->setFlag1(scene.GetParamBit1());
    computed->setFlag2(scene.GetParamBit2());
    if (scene.GetPort() > 0) computed->setPort(scene.GetPort());
    for (const CORVStep* step : scene.GetSteps())
        computed->addStep(toComputedStep(*step, show));
    return computed;
}

// The two trigger classes meet in the byte record: one writes it, the other is created from it.
// The buffer has the largest size at first and is cut to the length written, so that no unused
// bytes are parsed.
std::unique_ptr<VAK_TimeTrigger> toComputedTrigger(const CTimeTrigger& trigger)
{
    VAK_ByteArray record(CTimeTrigger::kMaxBytes);
    record.resize(trigger.ToBytes(record.data()));
    std::size_t position = 0;
    return VAK_TimeTrigger::createFromByteArray(record, position, VAK_TimeTrigger::NoSceneNumber);
}

void copyChannelSetting(const CORVShow& show, int channel, VAK_CsaShow& computed)
{
    // An interface may have more channels than the show.
    const CPatchChannel* patch = show.GetPatchChannel(channel);
    if (!patch) return;
    VAK_ChannelSetting& setting = computed.channelSetting(channel);
    // Set before the fixture is looked up, so a channel without a fixture keeps its intensity flag
    // too. fromComputedShow reads it back.
    setting.setFlag6(patch->IsIntensity());

    const CDmxAddr address(channel + 1);
    const CORVFixture* fixture = show.GetFixtureByAddress(address);
    if (!fixture) return;
    const CZFLChannel& library = *fixture->GetZFLChannel(address);
    if (library.IsColorMixing()) setting.setChannelType(library.GetType());
    // The two colours and the name are stored for this type alone; other colour channels get just
    // their type.
    if (library.GetType() == CZFLChannel::MixColor) {
        setting.setColorMin(packed(library.GetColorMin()));
        setting.setColorMax(packed(library.GetColorMax()));
        setting.setName(library.GetName().toStdWString());
    }
}

// The interface fades what the Live tab fades.
void copyFades(const CORVShow& show, VAK_CsaShow& computed)
{
    const auto fade = [&computed](const CDmxAddr& address) {
        // The crossfade covers the whole show, while the computed one may end at a lower channel.
        // Addresses beyond it are skipped.
        if (unsigned(address.GetIndex()) < computed.channelCount())
            computed.channelSetting(address.GetIndex()).setFlag7(true);
    };
    Crossfade crossfade;
    crossfade.begin(show);
    for (const CDmxAddr& address : crossfade.channels())
        fade(address);
    // Both halves of a pair get the flag, and the patch ties the fine channel to its coarse one.
    for (const auto& [coarse, fine] : crossfade.pairs()) {
        fade(coarse);
        fade(fine);
        computed.setChannelPatch(coarse.GetIndex(), fine.GetIndex());
    }
}

void restoreScene(const VAK_CsaScene& computed, CORVScene& scene)
{
    for (std::size_t i = 0; i < computed.stepCount(); ++i) {
        const VAK_CsaStep& stored = *computed.step(i);
        CORVStep* step = scene.InsertStep(false);
        step->SetFadeTime(ORVTime(int(stored.fadeTime())));
        step->SetWaitTime(ORVTime(int(stored.waitTime())));
        step->GetLevels().SetValues(CDmxAddr(1), stored.values().data(), int(stored.valueCount()));
    }
    // The views expect a step in every scene.
    if (!computed.hasSteps()) scene.InsertStep(false);

    scene.SetNbLoop(computed.loopCount());
    scene.SetParamBit1(computed.flag1());
    scene.SetParamBit2(computed.flag2());
    if (computed.port() != 0) scene.SetPort(computed.port());
    VAK_ByteArray record;
    // toComputedShow writes one trigger per scene at most, so the first is the one to restore. If
    // it can't be exported, the scene stays without a trigger.
    if (computed.timeTriggerCount() > 0 &&
        computed.timeTrigger(0)->exportToByteArray(record, VAK_TimeTrigger::NoSceneNumber)) {
        scene.SetTimeTrigger(CTimeTrigger(record.data()));
        scene.SetTimeTriggerOn(true);
    }
}

} // namespace

std::unique_ptr<VAK_CsaShow> ShowConversion::toComputedShow(const CORVShow& show, int lastChannel,
                                                            const VAK_CsaSpecification& model)
{
    auto computed = std::make_unique<VAK_CsaShow>(lastChannel, kFirstChannelOffset);
    const std::unique_ptr<VAK_SceneIndex> index = model.createSceneIndex();
    const QList<CORVScene*> enabled = show.GetScenes(true);
    unsigned triggers = 0;
    for (const CORVScene* scene : enabled) {
        // Scenes for which the model has no number left are dropped. MemoryUse reports too many
        // scenes beforehand.
        if (!index->hasNext()) break;
        std::unique_ptr<VAK_CsaScene> written = toComputedScene(*scene, *computed);
        // The next scene may come later in the list and not be converted yet. Its number is
        // therefore worked out from its position, not looked up in the computed show.
        written->setNextScene(nextSceneNumber(*scene, enabled, *index));
        // Otherwise the interface would go on to a scene that it hasn't got.
        written->setFlag0(written->nextScene() != 0);
        // The counter moves only for scenes whose trigger is on. With a limit of 2, the third such
        // scene is written without its trigger.
        if (scene->IsTimeTriggerOn() && triggers++ < model.getMaxTimeTriggers())
            written->addTimeTrigger(toComputedTrigger(scene->GetTimeTrigger()));
        computed->setScene(index->next(), std::move(written));
    }
    for (int channel = 0; channel < lastChannel; ++channel)
        copyChannelSetting(show, channel, *computed);
    copyFades(show, *computed);
    return computed;
}

std::unique_ptr<CORVShow> ShowConversion::fromComputedShow(const VAK_CsaShow& computed)
{
    // An image without scenes gives the program's new show instead of a CORVShow with nothing in
    // it. The channel settings are applied to either.
    auto show = computed.sceneCount() == 0 ? ShowFile::createNew() : std::make_unique<CORVShow>();
    for (unsigned channel = 0; channel < computed.channelCount(); ++channel) {
        CPatchChannel* patch = show->GetPatchChannel(int(channel));
        // The image may be wider than the show, and from the first missing channel on there is
        // nothing to set.
        if (!patch) break;
        patch->fade = computed.channelSetting(channel).flag7();
        patch->intensity = computed.channelSetting(channel).flag6();
    }
    std::map<unsigned, CORVScene*> restored;
    for (const auto& [number, stored] : computed.scenes()) {
        CORVScene* scene = restored[number] = show->InsertScene();
        // The scene is already in the map, so the first one is called "Scene (1)". Numbering makes
        // the names unique, which the links below need, as they go by name.
        scene->SetName(QString("Scene (%1)").arg(restored.size()));
        restoreScene(*stored, *scene);
    }
    // A second pass, because a scene may lead to one with a higher number, which has its name only
    // after the first. Links that are switched off or lead to a number not in the image are left
    // out.
    for (const auto& [number, scene] : restored) {
        const VAK_CsaScene& stored = *computed.scene(number);
        const auto next = restored.find(stored.nextScene());
        if (!stored.flag0() || next == restored.end()) continue;
        scene->SetNextScene(next->second->GetName());
        show->SetPlayCycle(true); // as the interface does
    }
    show->SetCurrentScene(show->GetScene(0));
    return show;
}
