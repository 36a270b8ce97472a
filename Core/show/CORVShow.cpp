/*
 * Holds the editable model of a light show: patch, fixtures, levels of free channels, and scenes
 * with their steps and selection. A channel with an owner is handled by that fixture, a free one
 * by the show's own level tables, so most channel methods first ask the patch who owns the place.
 * Plain pointer lists give the order, and parallel lists of shared pointers keep the objects
 * alive. Deleting returns what was taken out, and the matching restore method puts it back.
 * Choosing a scene or step ends in HoldSelectedStep, which loads the step's light unless the show
 * is playing.
 */
#include "Core/show/CORVShow.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/QORVTimerLocker.h"
#include "Core/show/ShowHost.h"

#include <algorithm>
#include <unordered_map>

namespace {

constexpr int kChannels = CDmxAddr::kChannelsPerUniverse;

// What an interface's memory needs besides the levels: for each scene and for the show, and for each step.
constexpr int kSceneHeaderSize = 12;
constexpr int kStepHeaderSize = 4;

// The vector may move its unique pointers when it grows, but the objects stay where they are, so
// the returned pointer remains valid for as long as the vector keeps the entry.
template <typename T>
T* keep(std::vector<std::unique_ptr<T>>& kept, std::unique_ptr<T> object)
{
    kept.push_back(std::move(object));
    return kept.back().get();
}

// Takes out everything whose shortcut holds the key's text; the last one taken, or null.
template <typename T, typename ShortcutOf>
T* unselect(QVector<T*>& selection, const QString& keyText, ShortcutOf shortcutOf)
{
    T* last = nullptr;
    // Captures by reference because std::remove_if may copy the predicate; each copy still writes
    // to the same last.
    const auto isNamed = [&](T* item) {
        if (!shortcutOf(item).contains(keyText)) return false;
        last = item;
        return true;
    };
    selection.erase(std::remove_if(selection.begin(), selection.end(), isNamed), selection.end());
    return last;
}

// This and the fixture variant give the unselect template one way to ask for a shortcut text,
// whichever kind of object is in the selection.
QString shortcutOfChannel(const CPatchChannel* channel)
{
    return channel->keyShortcut.keyText();
}

QString shortcutOfFixture(const CORVFixture* fixture)
{
    return fixture->GetShortcut();
}

// The order of the show's fixtures, whatever was done and undone before. A file keeps it, too.
bool standsBefore(const CORVFixture* a, const CORVFixture* b)
{
    // Fixtures share no channel once patched, so the start address alone is enough to order them.
    return a->GetAddress() < b->GetAddress();
}

// Takes lists of plain or of shared pointers. The steps come back as plain pointers, so the caller
// has to keep the scenes alive while using them.
template <typename Scenes>
QList<CORVStep*> stepsOf(const Scenes& scenes)
{
    QList<CORVStep*> steps;
    for (const auto& scene : scenes)
        steps += scene->GetSteps();
    return steps;
}

// Counted from 1; 0 when all are dark.
int lastLitChannel(const CDmxUniverses& levels, int universes)
{
    // Searches backwards and stops at the first lit channel. With 512 channels per universe, a
    // last lit channel 5 in the second universe gives 1 * 512 + 5 = 517. A universe without level
    // data counts as dark.
    for (int universe = universes - 1; universe >= 0; --universe) {
        const uchar* first = levels.GetUniverse(universe);
        int channel = first ? kChannels : 0;
        while (channel > 0 && first[channel - 1] == 0)
            --channel;
        if (channel > 0) return universe * kChannels + channel;
    }
    return 0;
}

} // namespace

// Everything DeleteUnivers takes out, in the form RestoreUnivers needs. The shared pointers keep
// fixtures and steps alive in between, even when the show has let go of them.
struct CORVShow::RemovedUniverse
{
    int universe;
    std::vector<std::shared_ptr<CORVFixture>> fixtures;
    std::vector<StepValues> stepValues;
    CDmxPatch::Channels channels;
    std::vector<uchar> levels;
    std::vector<uchar> outModeLevels;
    std::unordered_map<std::shared_ptr<const CORVStep>, std::vector<uchar>> stepLevels;
};

CORVShow::CORVShow()
{
    // A show has at least one universe from the start, and DeleteUnivers refuses to take the last
    // one.
    patch_.InsertUniverse(0);
}

CORVShow::~CORVShow() = default;

CORVFixtureGroup* CORVShow::Keep(std::unique_ptr<CORVFixtureGroup> group)
{
    return keep(keptGroups_, std::move(group));
}

CZFLFixture* CORVShow::Keep(std::unique_ptr<CZFLFixture> libraryFixture)
{
    return keep(libraryFixtures_, std::move(libraryFixture));
}

// --- Fixtures ---

bool CORVShow::isReachable() const
{
    // True when no lock is needed, when this caller holds it, or when this isn't the show that the
    // host is running. The editing methods only assert this, so taking the lock remains the
    // caller's duty.
    return !QORVTimerLocker::isNeeded() || QORVTimerLocker::isHeld() || ShowHost::instance()->currentShow() != this;
}

bool CORVShow::areChannelsFree(const CDmxAddr& address, int count) const
{
    for (int i = 0; i < count; ++i) {
        // A place outside the patch has no channel and counts as taken, so a fixture can't reach
        // past the last universe.
        const CPatchChannel* channel = patch_.GetChannel(address.GetIndex() + i);
        if (!channel || channel->owner) return false;
    }
    return true;
}

bool CORVShow::IsAddressFree(const CDmxAddr& address, int count) const
{
    // Where the channels don't fit behind the address, the start of the next universe is tested
    // instead. That start must exist in the patch, even for a count of 0.
    const CDmxAddr start = address.HasRoomFor(count) ? address : address.StartOfNextUniverse();
    return patch_.GetChannel(start) && areChannelsFree(start, count);
}

// Refuses a fixture that is already patched or whose channels are not all free, and changes
// nothing then. The fixture must already be held by a shared pointer, since shared_from_this is
// used to share its ownership.
bool CORVShow::InsertFixture(CORVFixture* fixture)
{
    Q_ASSERT(isReachable());
    if (fixture->IsPatched() || !areChannelsFree(fixture->GetAddress(), fixture->GetNbChannel())) return false;
    // upper_bound finds the place that keeps the list sorted by address, so no sort is needed
    // afterwards. The owning list has its own order.
    fixtures_.insert(std::upper_bound(fixtures_.begin(), fixtures_.end(), fixture, standsBefore), fixture);
    ownedFixtures_.push_back(fixture->shared_from_this());
    setPatchOwner(*fixture, fixture);
    fixture->SetPatched(true);
    return true;
}

bool CORVShow::DeleteFixture(CORVFixture* fixture)
{
    if (!fixture->IsPatched()) return false;
    // The temporary list holds a shared pointer, so the fixture outlives the call even if the show
    // was its last owner.
    DeleteFixtures({fixture->shared_from_this()});
    return true;
}

bool CORVShow::DeleteFixture(const CDmxAddr& address)
{
    CORVFixture* fixture = GetFixtureByAddress(address);
    return fixture && DeleteFixture(fixture);
}

// Works in two passes: first each fixture is released from selections and patch and marked as
// unpatched, then the lists are purged by that mark. Fixtures that aren't patched are skipped. The
// result holds the values taken out of the steps, for RestoreStepValues.
std::vector<CORVShow::StepValues> CORVShow::DeleteFixtures(const std::vector<std::shared_ptr<CORVFixture>>& fixtures)
{
    Q_ASSERT(isReachable());
    for (const std::shared_ptr<CORVFixture>& fixture : fixtures) {
        if (!fixture->IsPatched()) continue;
        // The selections hold plain pointers, so they must let go of the fixture and its channels
        // before its last owner may release it.
        selectedFixtures_.removeAll(fixture.get());
        for (int i = 0; i < fixture->GetNbChannel(); ++i)
            selectedChannels_.removeAll(fixture->GetPatchChannel(i));
        setPatchOwner(*fixture, nullptr);
        fixture->SetPatched(false);
    }
    const auto isLeaving = [](const auto& fixture) { return !fixture->IsPatched(); };
    fixtures_.erase(std::remove_if(fixtures_.begin(), fixtures_.end(), isLeaving), fixtures_.end());
    ownedFixtures_.erase(std::remove_if(ownedFixtures_.begin(), ownedFixtures_.end(), isLeaving), ownedFixtures_.end());

    std::vector<StepValues> taken;
    // Needs to be a named variable: it keeps the scenes alive during the loop, whereas a temporary
    // passed to stepsOf would be gone before the first step is used.
    const std::vector<std::shared_ptr<CORVScene>> scenes = followedScenes();
    for (CORVStep* step : stepsOf(scenes))
        if (auto values = step->GetFixtureDmx().TakeUnpatched(); !values.empty())
            taken.push_back({step->shared_from_this(), std::move(values)});
    return taken;
}

// The fixtures should be back in the patch first, as in RestoreUnivers, where InsertFixture runs
// before this.
void CORVShow::RestoreStepValues(const std::vector<StepValues>& values)
{
    for (const StepValues& ofStep : values)
        ofStep.step->GetFixtureDmx().PutBack(ofStep.values);
}

// Doesn't check whether the new channels are free; it takes them over. The caller has to make sure
// that no two fixtures overlap once the moves are done.
void CORVShow::ChangeAddress(CORVFixture* fixture, const CDmxAddr& address)
{
    Q_ASSERT(isReachable());
    if (address.GetAddress() < 1 || address.GetAddress() > kChannels) return;
    // The old channels must be released before the address changes, because setPatchOwner finds
    // them through the fixture's address.
    setPatchOwner(*fixture, nullptr);
    fixture->SetAddress(address);
    setPatchOwner(*fixture, fixture);
    std::stable_sort(fixtures_.begin(), fixtures_.end(), standsBefore);
}

// Sets to 0 what the steps of the listed scenes hold as free levels in the fixture's range. Only
// levels above 0 are recorded, so RestoreFreeLevels writes back just those and the other channels
// need no entry.
std::vector<CORVShow::StepLevel> CORVShow::ClearFreeLevelsUnder(const CORVFixture& fixture)
{
    std::vector<StepLevel> lit;
    QVarLengthArray<uchar, 64> levels(fixture.GetNbChannel());
    for (const CORVScene* scene : qAsConst(scenes_))
        for (CORVStep* step : scene->GetSteps()) {
            qAsConst(*step).GetLevels().GetValues(fixture.GetAddress(), levels.data(), levels.size());
            for (int i = 0; i < levels.size(); ++i) {
                if (levels[i] == 0) continue;
                const CDmxAddr address = fixture.GetAddress() + i;
                lit.push_back({step, address, levels[i]});
                step->GetLevels().SetValue(address, 0);
            }
        }
    return lit;
}

void CORVShow::RestoreFreeLevels(const std::vector<StepLevel>& levels)
{
    for (const StepLevel& lit : levels)
        lit.step->GetLevels().SetValue(lit.address, lit.level);
}

// With an owner, the channels are taken unconditionally; with null, only those that still belong
// to the fixture are released. Say A on 1-4 and B on 5-8 both move up by 4: A takes 5-8 first,
// then B finds none of its old channels left to release and takes 9-12, so A keeps 5-8.
void CORVShow::setPatchOwner(const CORVFixture& fixture, CORVFixture* owner)
{
    for (int i = 0; i < fixture.GetNbChannel(); ++i) {
        CPatchChannel* channel = patch_.GetChannel(fixture.GetAddress().GetIndex() + i);
        // While several fixtures move, one may stand already where another one leaves.
        if (channel && (owner || channel->owner == &fixture)) channel->owner = owner;
    }
}

CORVFixture* CORVShow::GetFixtureByAddress(const CDmxAddr& address) const
{
    const CPatchChannel* channel = patch_.GetChannel(address);
    return channel ? channel->owner : nullptr;
}

// Compares pointers without reading through them, so the fixture itself isn't touched. std::find
// accepts the pointer to const, which the list's own contains would not.
bool CORVShow::ContainsFixture(const CORVFixture* fixture) const
{
    return std::find(fixtures_.begin(), fixtures_.end(), fixture) != fixtures_.end();
}

// --- Channels ---

CPatchChannel* CORVShow::GetPatchChannel(int index) const
{
    CPatchChannel* channel = patch_.GetChannel(index);
    // An owned place in the patch only leads to its fixture, which has the channel object with the
    // settings. A free place is its own channel. The result is null outside the patch.
    return channel && channel->owner ? channel->owner->GetPatchChannel(channel->address) : channel;
}

// Returns the patch's own places, not the fixtures' channels that GetPatchChannel would lead to.
QVector<CPatchChannel*> CORVShow::GetUniverseChannels(int universe) const
{
    QVector<CPatchChannel*> channels;
    for (int i = 0; i < kChannels; ++i)
        channels.append(patch_.GetChannel(universe * kChannels + i));
    return channels;
}

void CORVShow::SetDmxValue(const CDmxAddr& address, uchar level)
{
    Q_ASSERT(isReachable());
    if (CORVFixture* fixture = GetFixtureByAddress(address))
        fixture->SetDmxValue(address, level);
    else
        levels_.SetValue(address, level);
}

void CORVShow::SetOutModeValue(const CDmxAddr& address, int level)
{
    Q_ASSERT(isReachable());
    if (CORVFixture* fixture = GetFixtureByAddress(address))
        fixture->SetOutModeValue(address, static_cast<short>(level));
    else
        outModeLevels_.SetValue(address, static_cast<uchar>(level));
}

uchar CORVShow::GetOutModeValue(const CDmxAddr& address) const
{
    const CORVFixture* fixture = GetFixtureByAddress(address);
    return fixture ? fixture->GetOutModeValue(address) : outModeLevels_.GetValue(address);
}

// Each fixture keeps the list for its own channels; the show's list has only free ones, each of
// them once.
void CORVShow::AddOutModeChannel(CPatchChannel* channel)
{
    if (channel->owner)
        channel->owner->AddOutModeChannel(channel);
    else if (!outModeChannels_.contains(channel))
        outModeChannels_.append(channel);
}

void CORVShow::RemoveOutModeChannel(CPatchChannel* channel)
{
    if (channel->owner) {
        channel->owner->RemoveOutModeChannel(channel);
        return;
    }
    outModeChannels_.removeAll(channel);
    channel->outMode = CPatchChannel::NoOutMode;
}

// Choosing the mode that is already set returns early, so a level the user has adjusted since
// isn't overwritten by the present output.
void CORVShow::SetOutMode(CPatchChannel* channel, int outMode)
{
    Q_ASSERT(isReachable());
    if (channel->outMode == outMode) return;
    // The light stays as it is: a fixed level begins with the one that goes out, a lowest level with 0.
    const uchar level = outMode == CPatchChannel::FixedLevel ? GetOutputValue(channel->address) : 0;
    channel->outMode = outMode;
    if (outMode == CPatchChannel::NoOutMode) {
        RemoveOutModeChannel(channel);
    } else {
        AddOutModeChannel(channel);
        SetOutModeValue(channel->address, level);
    }
}

// Packs levels, modes and fixture values one after the other, without lengths or separators. One
// universe of 512 levels, 512 channel modes and a fixture of 10 channels with its dimming make 512
// + 512 + 10 + 1 = 1035 bytes. Two states can therefore only be matched byte by byte while
// universes and fixtures are the same.
QByteArray CORVShow::GetOutModeState() const
{
    Q_ASSERT(isReachable());
    QByteArray state;
    const auto append = [&state](const uchar* levels, int count) {
        state.append(reinterpret_cast<const char*>(levels), count);
    };
    for (int universe = 0; universe < outModeLevels_.GetCount(); ++universe)
        append(outModeLevels_.GetUniverse(universe), kChannels);
    for (int i = 0; i < GetNbPatchChannel(); ++i)
        state += static_cast<char>(GetPatchChannel(i)->outMode);
    for (const CORVFixture* fixture : fixtures_) {
        append(fixture->GetOutModeDmx().GetOutputData(), fixture->GetNbChannel());
        state += fixture->GetOutModeDmx().GetDimming();
    }
    return state;
}

// --- Universes ---

void CORVShow::SetNbUnivers(int count)
{
    Q_ASSERT(isReachable());
    // Larger counts are cut to the limit without notice. The patch then grows at its end, so
    // existing channels keep their index.
    count = std::min(count, kMaxUniverses);
    frame_.Resize(count);
    levels_.Resize(count);
    while (GetNbUnivers() < count)
        patch_.InsertUniverse(GetNbUnivers());
}

// Returns null and changes nothing for a universe that isn't there or for the only one. Otherwise
// the fixtures go first, the ones behind move down, and then patch and level tables close the gap.
std::shared_ptr<CORVShow::RemovedUniverse> CORVShow::DeleteUnivers(int universe)
{
    Q_ASSERT(isReachable());
    if (universe < 0 || universe >= GetNbUnivers() || GetNbUnivers() == 1) return nullptr;

    auto removed = std::make_shared<RemovedUniverse>();
    removed->universe = universe;
    // Also a fixture that begins in the universe before and reaches into this one.
    for (int i = 0; i < kChannels; ++i)
        if (CORVFixture* fixture = patch_.GetChannel(universe * kChannels + i)->owner) {
            // A fixture's channels are adjacent, so comparing with the last one found is enough to
            // list each fixture once.
            if (removed->fixtures.empty() || removed->fixtures.back().get() != fixture)
                removed->fixtures.push_back(fixture->shared_from_this());
        }
    // Has to come before the move, which goes through the fixtures in the list: those taken out
    // keep their old address and return to it later.
    removed->stepValues = DeleteFixtures(removed->fixtures);
    moveFixturesFrom(universe + 1, -1);

    removed->channels = patch_.RemoveUniverse(universe);
    // The channels leave the patch with their out mode intact. Only the show's plain pointers to
    // them are dropped, and RestoreUnivers uses the mode to fill the list again.
    for (const auto& channel : removed->channels) {
        outModeChannels_.removeAll(channel.get());
        selectedChannels_.removeAll(channel.get());
    }
    removed->levels = levels_.RemoveUniverse(universe);
    removed->outModeLevels = outModeLevels_.RemoveUniverse(universe);
    // Also those of scenes outside the list, such as the steps on the clipboard.
    const std::vector<std::shared_ptr<CORVScene>> scenes = followedScenes();
    for (CORVStep* step : stepsOf(scenes))
        removed->stepLevels[step->shared_from_this()] = step->GetLevels().RemoveUniverse(universe);
    return removed;
}

// Uses up the removed state, since its channels are moved into the patch, so one state can be
// restored only once. The number of universes in front of it should be the same as when it was
// taken.
void CORVShow::RestoreUnivers(std::shared_ptr<RemovedUniverse> removed)
{
    Q_ASSERT(isReachable());
    if (!removed) return;
    const int universe = removed->universe;
    // Makes room before the removed fixtures return; they still have their old addresses and must
    // not be shifted.
    moveFixturesFrom(universe, 1);
    // Must run before the channels are moved away in the next step.
    for (const auto& channel : removed->channels)
        if (channel->outMode != CPatchChannel::NoOutMode) outModeChannels_.append(channel.get());
    patch_.InsertUniverse(universe, std::move(removed->channels));
    levels_.InsertUniverse(universe, removed->levels);
    outModeLevels_.InsertUniverse(universe, removed->outModeLevels);
    const std::vector<std::shared_ptr<CORVScene>> scenes = followedScenes();
    // A step that was added after the removal has no entry; the lookup then hands over an empty
    // vector.
    for (CORVStep* step : stepsOf(scenes))
        step->GetLevels().InsertUniverse(universe, removed->stepLevels[step->shared_from_this()]);
    // Needs the universe back in the patch, because InsertFixture only accepts channels that exist
    // and are free. The step values follow once the fixtures are patched.
    for (const std::shared_ptr<CORVFixture>& fixture : removed->fixtures)
        InsertFixture(fixture.get());
    RestoreStepValues(removed->stepValues);
}

// Their places in the patch move with the universes; only the addresses have to follow.
void CORVShow::moveFixturesFrom(int universe, int offset)
{
    for (CORVFixture* fixture : qAsConst(fixtures_)) {
        const CDmxAddr address = fixture->GetAddress();
        // Only fixtures that begin at or behind the universe move. The index counts from 0 and the
        // address from 1, hence the + 1: index 600 with offset -1 gives address 600 - 512 + 1 =
        // 89, which is index 88.
        if (address.GetIndex() >= universe * kChannels)
            fixture->SetAddress(CDmxAddr(address.GetIndex() + offset * kChannels + 1));
    }
}

// --- Scenes ---

std::shared_ptr<CORVScene> CORVShow::Follow(std::shared_ptr<CORVScene> scene)
{
    // Expired entries are swept out whenever a new scene comes in, so the list doesn't grow with
    // scenes that are long gone. Weak pointers let a scene die although it is followed.
    const auto isGone = [](const std::weak_ptr<CORVScene>& followed) { return followed.expired(); };
    followedScenes_.erase(std::remove_if(followedScenes_.begin(), followedScenes_.end(), isGone),
                          followedScenes_.end());
    followedScenes_.push_back(scene);
    return scene;
}

std::vector<std::shared_ptr<CORVScene>> CORVShow::followedScenes() const
{
    // Locks each scene for as long as the caller keeps the result. Scenes outside the show's list,
    // which somebody still holds, are included.
    std::vector<std::shared_ptr<CORVScene>> scenes;
    for (const std::weak_ptr<CORVScene>& followed : followedScenes_)
        if (std::shared_ptr<CORVScene> scene = followed.lock()) scenes.push_back(std::move(scene));
    return scenes;
}

CORVScene* CORVShow::InsertScene()
{
    return appendScene(std::make_shared<CORVScene>());
}

// Also follows the scene, so that its steps take part when fixtures or universes are removed.
CORVScene* CORVShow::appendScene(std::shared_ptr<CORVScene> scene)
{
    Q_ASSERT(isReachable());
    ownedScenes_.push_back(Follow(std::move(scene)));
    currentScene_ = ownedScenes_.back().get();
    scenes_.append(currentScene_);
    return currentScene_;
}

// A scene that is already listed stays where it is. A negative position means the end and a larger
// one is cut: with 3 scenes, position 7 becomes 3. The scene must already be held by a shared
// pointer.
CORVScene* CORVShow::InsertScene(CORVScene* scene, int position)
{
    if (scenes_.contains(scene)) return scene;
    scenes_.insert(position < 0 ? scenes_.size() : std::min(position, scenes_.size()), scene);
    ownedScenes_.push_back(scene->shared_from_this());
    // While the show plays, the scene that is running stays the current one.
    if (!playing_) SetCurrentScene(scene);
    return scene;
}

void CORVShow::MoveScene(CORVScene* scene, int position)
{
    Q_ASSERT(isReachable());
    const int from = scenes_.indexOf(scene);
    if (from < 0) return;
    // The position is the index after the move, cut to the list: with 4 scenes, 9 becomes 3.
    scenes_.move(from, std::clamp(position, 0, scenes_.size() - 1));
    // A scene that is already current isn't set again, because that would reset its time and the
    // step selection.
    if (!playing_ && scene != currentScene_) SetCurrentScene(scene);
}

bool CORVShow::DeleteScene(CORVScene* scene)
{
    Q_ASSERT(isReachable());
    const int position = scenes_.indexOf(scene);
    if (position < 0 || scenes_.size() == 1) return false;
    scenes_.removeAt(position);
    // Keeps the scene alive to the end of the method: SetCurrentScene below still resets the time
    // of the old current scene, after the show has given up its ownership.
    const std::shared_ptr<CORVScene> leaving = scene->shared_from_this();
    ownedScenes_.erase(std::find(ownedScenes_.begin(), ownedScenes_.end(), leaving));
    if (scene == currentScene_) {
        // The scene that moved up takes over, or the one before when the last was deleted: taking
        // index 2 out of 3 scenes leaves 2, and min(2, 1) selects index 1.
        SetCurrentScene(scenes_.at(std::min(position, scenes_.size() - 1)));
        if (mode_ == Live) LeaveDisabledScene();
    }
    return true;
}

// The given scene itself doesn't count, so it can keep its own name. If "Intro" is taken, "Intro
// (2)" is tried, then "Intro (3)" and so on.
QString CORVShow::GetFreeSceneName(const QString& name, const CORVScene* scene) const
{
    const auto isTaken = [this, scene](const QString& wanted) {
        return std::any_of(scenes_.begin(), scenes_.end(),
                           [&](const CORVScene* other) { return other != scene && other->GetName() == wanted; });
    };
    QString free = name;
    for (int number = 2; isTaken(free); ++number)
        free = QStringLiteral("%1 (%2)").arg(name, QString::number(number));
    return free;
}

QList<CORVScene*> CORVShow::GetScenes(bool enabledOnly) const
{
    if (!enabledOnly) return scenes_;
    QList<CORVScene*> enabled;
    std::copy_if(scenes_.begin(), scenes_.end(), std::back_inserter(enabled),
                 [](const CORVScene* scene) { return scene->IsEnable(); });
    return enabled;
}

// The result is an index into the full list, also when only enabled scenes are searched. Of
// several scenes with the same name the first one counts; -1 means none.
int CORVShow::GetSceneIndex(const QString& name, bool enabledOnly) const
{
    for (int i = 0; i < scenes_.size(); ++i)
        if (scenes_.at(i)->GetName() == name && (scenes_.at(i)->IsEnable() || !enabledOnly)) return i;
    return -1;
}

QList<CORVScene*> CORVShow::GetPreviousScenes(const CORVScene* scene) const
{
    QList<CORVScene*> previous;
    // Scenes are linked by name, and a name leads to the first scene that has it. A later scene of
    // the same name is therefore never the one meant, and gets an empty list.
    if (GetScene(GetSceneIndex(scene->GetName())) != scene) return previous;
    std::copy_if(scenes_.begin(), scenes_.end(), std::back_inserter(previous), [scene](const CORVScene* other) {
        return other != scene && other->GetNextScene() == scene->GetName();
    });
    return previous;
}

CORVScene* CORVShow::GetSceneByPort(int port) const
{
    // Port value 0 stands for no port, so asking for 0 finds the first scene without one.
    const auto hasPort = [port](const CORVScene* scene) { return scene->GetPort() == port; };
    const auto found = std::find_if(scenes_.begin(), scenes_.end(), hasPort);
    return found == scenes_.end() ? nullptr : *found;
}

bool CORVShow::ContainsScene(const CORVScene* scene) const
{
    return std::find(scenes_.begin(), scenes_.end(), scene) != scenes_.end();
}

// Resets both the scene that is left and the one that is entered. The new scene has to be in place
// before a step is selected, since the selection works on the current scene. A scene without steps
// still goes through HoldSelectedStep, which loads darkness when nothing plays.
void CORVShow::SetCurrentScene(CORVScene* scene)
{
    Q_ASSERT(isReachable());
    if (currentScene_) currentScene_->ClearCurrentTime();
    currentScene_ = scene;
    selectedSteps_.clear();
    if (!scene) return;

    scene->ClearCurrentTime();
    if (CORVStep* first = scene->GetStep(0))
        SelectSteps({first});
    else
        HoldSelectedStep();
}

void CORVShow::SelectSteps(const QList<CORVStep*>& steps)
{
    Q_ASSERT(isReachable());
    selectedSteps_ = steps;
    // The last step of the selection is the one being edited; the others are only selected along
    // with it.
    if (currentScene_ && !steps.isEmpty()) currentScene_->SetCurrentStep(steps.last());
    HoldSelectedStep();
}

void CORVShow::SelectStep(CORVStep* step, bool add)
{
    Q_ASSERT(isReachable());
    if (!add) selectedSteps_.clear();
    if (!step) return;
    QList<CORVStep*> steps = selectedSteps_;
    // Taking the step out and appending it makes it the edited one: with A, B and C selected,
    // adding A gives B, C, A.
    steps.removeOne(step);
    SelectSteps(steps << step);
}

// Brings selection, current step and output in line again after steps have come or gone. While the
// show plays, the levels belong to the playback, so only the selection is repaired.
void CORVShow::HoldSelectedStep()
{
    Q_ASSERT(isReachable());
    keepStepSelected();
    if (playing_) return;
    CORVStep* step = selectedSteps_.isEmpty() ? nullptr : selectedSteps_.last();
    if (step && currentScene_->GetCurrentStep() != step) currentScene_->SetCurrentStep(step);
    LoadStep(step);
}

// Steps leave with an undo command, or by the choice of another scene.
void CORVShow::keepStepSelected()
{
    const auto isElsewhere = [this](const CORVStep* step) { return step->GetScene() != currentScene_; };
    // Looks through const iterators first, because the mutable ones would detach a list that
    // shares its data, even when nothing has to go.
    if (std::any_of(selectedSteps_.cbegin(), selectedSteps_.cend(), isElsewhere))
        selectedSteps_.erase(std::remove_if(selectedSteps_.begin(), selectedSteps_.end(), isElsewhere),
                             selectedSteps_.end());
    if (!selectedSteps_.isEmpty() || !currentScene_) return;
    // With nothing left selected, the scene's current step is chosen, or its first one; a scene
    // without steps leaves the selection empty.
    CORVStep* current = currentScene_->GetCurrentStep();
    if (CORVStep* step = current ? current : currentScene_->GetStep(0)) selectedSteps_.append(step);
}

QList<CORVStep*> CORVShow::GetRecordedSteps() const
{
    if (!IsRecording()) return {};
    // In Setup only the edited step is recorded: of 3 selected steps, mid(2) returns just the
    // last. The other modes record into the whole selection.
    return mode_ == Setup ? selectedSteps_.mid(selectedSteps_.size() - 1) : selectedSteps_;
}

void CORVShow::LoadStep(const CORVStep* step)
{
    Q_ASSERT(isReachable());
    // Stands in for a missing step, so that null takes the same path and leaves everything dark.
    static const CORVStep dark(nullptr);
    if (!step) step = &dark;
    levels_ = step->GetLevels();
    // Every fixture goes dark first; otherwise one without values in this step would keep the
    // light of the step before.
    for (CORVFixture* fixture : qAsConst(fixtures_))
        fixture->SetDmx(fixture->GetDarkDmx());
    for (const CFixtureDmx& values : step->GetFixtureDmx())
        if (values.GetFixture()->IsPatched()) values.GetFixture()->SetDmx(values);
}

// --- Selection by keys ---

CPatchChannel* CORVShow::SelectChannelsByShortcut(const QString& keyText)
{
    CPatchChannel* last = nullptr;
    for (int i = 0; i < GetNbPatchChannel(); ++i) {
        CPatchChannel* channel = GetPatchChannel(i);
        // The key's text only has to occur somewhere in the shortcut's text. An empty key text
        // occurs in every text and would match all channels.
        if (!shortcutOfChannel(channel).contains(keyText) || selectedChannels_.contains(channel)) continue;
        selectedChannels_.append(channel);
        last = channel;
    }
    return last;
}

CORVFixture* CORVShow::SelectFixturesByShortcut(const QString& keyText)
{
    for (CORVFixture* fixture : qAsConst(fixtures_))
        if (shortcutOfFixture(fixture).contains(keyText) && !selectedFixtures_.contains(fixture))
            selectedFixtures_.append(fixture);
    // This is the last of the whole selection, which can be a fixture that was selected earlier.
    return selectedFixtures_.isEmpty() ? nullptr : selectedFixtures_.last();
}

CPatchChannel* CORVShow::UnselectChannelsByShortcut(const QString& keyText)
{
    return unselect(selectedChannels_, keyText, shortcutOfChannel);
}

CORVFixture* CORVShow::UnselectFixturesByShortcut(const QString& keyText)
{
    return unselect(selectedFixtures_, keyText, shortcutOfFixture);
}

void CORVShow::DeleteFixtureGroup(int index)
{
    // Only the list entry goes. A group handed to Keep lives on, so pointers to it stay valid.
    if (index >= 0 && index < groups_.size()) groups_.removeAt(index);
}

// --- Stand-alone memory ---

int CORVShow::GetNumberofPortScene() const
{
    // Disabled scenes aren't written to the interface, so they don't count here or in the two
    // methods below.
    const QList<CORVScene*> written = GetScenes(true);
    return static_cast<int>(
        std::count_if(written.begin(), written.end(), [](const CORVScene* scene) { return scene->GetPort() != 0; }));
}

int CORVShow::GetNumberofTimeTriggerScene() const
{
    const QList<CORVScene*> written = GetScenes(true);
    return static_cast<int>(
        std::count_if(written.begin(), written.end(), [](const CORVScene* scene) { return scene->IsTimeTriggerOn(); }));
}

int CORVShow::GetNumberofEnabledStep() const
{
    int steps = 0;
    for (const CORVScene* scene : GetScenes(true))
        steps += scene->GetNumberofStep();
    return steps;
}

// The highest channel in use, counted from 1: a fixture of 4 channels at index 10 gives 14. Steps
// of disabled scenes count, too.
int CORVShow::GetNbUsedChannel() const
{
    int used = 0;
    for (const CORVFixture* fixture : fixtures_)
        used = std::max(used, fixture->GetAddress().GetIndex() + fixture->GetNbChannel());

    // Behind the last fixture there are only free channels.
    for (const CORVStep* step : stepsOf(scenes_))
        used = std::max(used, lastLitChannel(step->GetLevels(), GetNbUnivers()));
    return used;
}

// Each enabled scene, and the show once, costs a header plus the size of one step. With 10000
// bytes, steps of 100 and 3 scenes, 4 * 112 = 448 go to headers and 9552 / 104 leaves room for 91
// steps. Memory too small for the headers gives 0.
int CORVShow::GetNbStepCapacity(int memorySize, int stepSize) const
{
    if (memorySize == 0) return 0;
    const int headers = (GetNumberofScene(true) + 1) * (stepSize + kSceneHeaderSize);
    return std::max(0, (memorySize - headers) / (stepSize + kStepHeaderSize));
}
