/*
 * Plays a list of steps tick by tick and keeps the settings that start, repeat and store the
 * scene. A call of GetLiveDmxData() plays one tick: it blends the step's levels with those found
 * at the step's first tick, then moves stepTicks_, playIndex_ and passes_ on. InsertStep() and
 * DeleteStep() correct these counters, so that editing doesn't disturb the step being played.
 * steps_ and ownedSteps_ hold the same steps in the same order, as plain pointers and as owners,
 * and have to change together.
 */
#include "Core/show/CORVScene.h"

#include "Core/file/CTimingLog.h"
#include "Core/file/ShowAttributes.h"
#include "Core/file/SplitText.h"
#include "Core/file/StepReader.h"
#include "support/QtTralex.h"

#include <QStringList>
#include <QXmlStreamWriter>

#include <algorithm>
#include <tuple>
#include <utility>

namespace {

// PARAM
constexpr int kNextSceneBit = 0x01;
constexpr int kJumpBit = 0x02;
constexpr int kFirstFadeBit = 0x04;

constexpr int kMinutesOfNoon = 12 * 60;

QString tr(const char* text)
{
    return QtTralex::tr(QString::fromLatin1(text));
}

QString clockText(const CTimeTrigger::TimeOfDay& time)
{
    return QTime(time.hours, time.minutes).toString(QStringLiteral("hh:mm"));
}

// A clock ends with the day.
ORVTime displayTime(qint64 ticks)
{
    constexpr qint64 kTicksOfDay = 24 * 60 * 60 * 1000 / ORVTime::kTickMSecs;
    return ORVTime(static_cast<int>(std::min(ticks, kTicksOfDay - 1)));
}

} // namespace

bool CORVSceneParam::operator==(const CORVSceneParam& other) const
{
    // A field missing here would let two settings that differ only in it compare equal.
    const auto fields = [](const CORVSceneParam& each) {
        return std::tie(each.enabled, each.name, each.nbLoop, each.nextScene, each.firstFade, each.jump,
                        each.timeTriggerOn, each.timeTrigger, each.keyShortcut, each.midiShortcut, each.port);
    };
    return fields(*this) == fields(other);
}

CORVScene::CORVScene() : name_(tr("New Scene")) {}

// An undo command may still hold some of the steps.
CORVScene::~CORVScene()
{
    DeleteAllStep();
}

void CORVScene::Copy(const CORVScene& other)
{
    nbLoop_ = other.nbLoop_;
    SetParam(other.GetParam());
    name_ = other.name_;
    enabled_ = other.enabled_;
    nextScene_ = other.nextScene_;
    keyShortcut_ = other.keyShortcut_;
    port_ = other.port_;
    timeTriggerOn_ = other.timeTriggerOn_;
    timeTrigger_ = other.timeTrigger_;

    // `other` has to be a different scene, as the own steps go before its steps are read.
    DeleteAllStep();
    CORVStepList copies;
    for (const CORVStep* step : other.steps_)
        copies.push_back(std::make_unique<CORVStep>(*step));
    AppendSteps(std::move(copies));
    currentStep_ = GetStep(0);
}

CORVStep* CORVScene::InsertStep(bool copyLast)
{
    const bool copies = copyLast && steps_.size() >= 2;
    // Inserting takes ownership through shared_from_this(), which needs a shared_ptr that already
    // owns the step.
    const auto step = copies ? std::make_shared<CORVStep>(*steps_.last()) : std::make_shared<CORVStep>(this);
    InsertStep(step.get(), -1);
    return step.get();
}

void CORVScene::InsertStep(CORVStep* step, int index)
{
    if (!steps_.contains(step)) {
        const int place = index < 0 ? steps_.size() : std::min(index, steps_.size());
        steps_.insert(place, step);
        ownedSteps_.insert(ownedSteps_.begin() + place, step->shared_from_this());
        // Stays with the step being played: at index 2, an insertion at 1 moves it to 3. An
        // insertion at 2 itself moves it only if that step has begun; otherwise the new one plays
        // first.
        if (place < playIndex_ || (place == playIndex_ && stepTicks_ > 0)) ++playIndex_;
    }
    step->SetScene(this);
    currentStep_ = step;
}

std::shared_ptr<CORVStep> CORVScene::DeleteStep(CORVStep* step)
{
    const int index = steps_.indexOf(step);
    if (index < 0) return nullptr;
    if (index == playIndex_) stepTicks_ = 0; // the next one begins
    if (index < playIndex_) --playIndex_;
    // Keeps the step alive for SetScene() below, then passes this ownership to the caller.
    std::shared_ptr<CORVStep> leaving = std::move(ownedSteps_[static_cast<size_t>(index)]);
    ownedSteps_.erase(ownedSteps_.begin() + index);
    steps_.removeAt(index);
    step->SetScene(nullptr);
    if (step == currentStep_) {
        // The following step becomes current, or the new last one: of five steps, removing index 4
        // selects 3. If fewer than two remain, none is current.
        currentStep_ = steps_.size() >= 2 ? steps_.at(std::min(index, steps_.size() - 1)) : nullptr;
    }
    return leaving;
}

void CORVScene::DeleteAllStep()
{
    // Other owners may keep a step longer than the scene does, so its pointer back is cut first.
    // playIndex_ stays, and the next tick that has steps brings it into range.
    for (CORVStep* step : qAsConst(steps_))
        step->SetScene(nullptr);
    steps_.clear();
    ownedSteps_.clear();
    currentStep_ = nullptr;
}

void CORVScene::AppendSteps(CORVStepList steps)
{
    for (std::shared_ptr<CORVStep>& step : steps) {
        step->SetScene(this);
        steps_.append(step.get());
        ownedSteps_.push_back(std::move(step));
    }
}

void CORVScene::OptimizeSteps(uchar tolerance)
{
    // Merging may destroy steps, so the plain pointers to them are dropped as well. AppendSteps()
    // fills both lists again, but no step is current afterwards.
    CORVStepList steps = std::exchange(ownedSteps_, {});
    steps_.clear();
    currentStep_ = nullptr;
    AppendSteps(mergeSimilarSteps(std::move(steps), tolerance));
}

void CORVScene::SetCurrentStep(CORVStep* step)
{
    currentStep_ = step;
    startAt(steps_.indexOf(step));
}

void CORVScene::startAt(int index)
{
    passes_ = 0;
    playIndex_ = std::max(index, 0);
    stepTicks_ = 0;
    // Only a start at the first step can skip its fade; one further on fades in as usual.
    isAtStart_ = playIndex_ == 0;
}

qint64 CORVScene::GetTotalTicks() const
{
    qint64 total = 0;
    for (const CORVStep* step : steps_)
        total += step->GetTotalTicks();
    return total;
}

qint64 CORVScene::GetCurrentTicks() const
{
    // After 2 passes of 100 ticks, with 30 ticks of earlier steps and 5 of this one, the result is
    // 235.
    qint64 ticks = passes_ * GetTotalTicks() + stepTicks_;
    for (int i = 0; i < std::min(playIndex_, steps_.size()); ++i)
        ticks += steps_.at(i)->GetTotalTicks();
    return ticks;
}

ORVTime CORVScene::GetCurrentTime() const
{
    return displayTime(GetCurrentTicks());
}

ORVTime CORVScene::GetTotalTime() const
{
    return displayTime(GetTotalTicks());
}

// A fade of 10 and a hold of 5 are ticks 0 to 14, and 14 is the last. Once a step has begun, the
// fade length noted at its start counts, while a changed hold time applies at once. playIndex_ has
// to be in range.
bool CORVScene::isLastTick() const
{
    const CORVStep& step = *steps_.at(playIndex_);
    const int fadeTicks = stepTicks_ > 0 ? fadeTicks_ : step.GetFadeTime().toTicks();
    return stepTicks_ + 1 >= fadeTicks + step.GetWaitTime().toTicks();
}

bool CORVScene::IsLastPassDone() const
{
    // With 0 loops the scene repeats without end. The comparison of playIndex_ comes before
    // isLastTick(), which reads the step at that index.
    return nbLoop_ != 0 && passes_ + 1 >= nbLoop_ && playIndex_ + 1 == steps_.size() && isLastTick();
}

void CORVScene::GetLiveDmxData(const CORVShow& show, CDmxUniverses& levels)
{
    const CTimingLog timing("CORVScene::GetLiveDmxData()", 0);
    if (GetTotalTicks() == 0) return;
    // The last steps may have been taken out since the last tick.
    if (playIndex_ >= steps_.size()) playIndex_ = 0;
    const CORVStep& step = *steps_.at(playIndex_);
    if (stepTicks_ == 0) {
        fadeTicks_ = step.GetFadeTime().toTicks();
        // The fade starts from the levels that the caller passes in, so they are copied before the
        // step writes over them.
        fadeStart_ = levels;
        crossfade_.reset();
    }
    // The flag is used up here whether or not the fade is skipped. Skipping starts the count at
    // the hold: at 10 for a fade of 10 ticks.
    if (std::exchange(isAtStart_, false) && !firstFade_) stepTicks_ = fadeTicks_;

    const bool isStepDone = isLastTick();
    setStatus(step);
    step.GetDmxData(levels);
    // In a fade of 10 ticks, ticks 0 to 9 blend with 0.0 to 0.9. Without a hold, tick 9 is the
    // step's last and isn't blended, so the step still reaches its full levels.
    if (stepTicks_ < fadeTicks_ && !isStepDone) {
        if (stepTicks_ == 0) crossfade_.begin(show);
        crossfade_.apply(fadeStart_, double(stepTicks_) / fadeTicks_, levels);
    }

    // At the end of the last pass the counters stand still, and further calls keep showing the
    // last step.
    if (!isStepDone)
        ++stepTicks_;
    else if (!IsLastPassDone())
        startNextStep();
    else
        fadeTicks_ = std::min(fadeTicks_, stepTicks_); // its fade is over, also if the step is made longer now
}

// isAtStart_ stays false on the way round, so the first step fades in on later passes even when
// firstFade_ is off.
void CORVScene::startNextStep()
{
    stepTicks_ = 0;
    if (++playIndex_ < steps_.size()) return;
    playIndex_ = 0;
    ++passes_;
}

void CORVScene::setStatus(const CORVStep& step)
{
    const bool fades = stepTicks_ < fadeTicks_;
    // A finished step without a hold keeps its last status; otherwise a fade at 10 of 10 would
    // turn into a hold at 1 of 0.
    if (!fades && stepTicks_ >= fadeTicks_ + step.GetWaitTime().toTicks()) return;
    status_.phase = fades ? Phase::Fade : Phase::Hold;
    status_.step = playIndex_ + 1;
    status_.numberOfSteps = steps_.size();
    status_.ticks = stepTicks_ + 1 - (fades ? 0 : fadeTicks_);
    status_.length = fades ? step.GetFadeTime() : step.GetWaitTime();
}

QString CORVScene::GetStatusText() const
{
    if (status_.phase == Phase::None) return {};
    const QString phase = status_.phase == Phase::Fade ? tr("Fade time") : tr("Hold time");
    const auto number = [](int value) { return QStringLiteral("%1").arg(value, 3, 10, QLatin1Char('0')); };
    return QStringLiteral("%1 / %2 - %3 %4 / %5")
        .arg(number(status_.step), number(status_.numberOfSteps), phase.rightJustified(10),
             ORVTime(status_.ticks).toString(), status_.length.toString());
}

void CORVScene::SetNextScene(const QString& name)
{
    nextScene_ = name;
    hasNextScene_ = !name.isEmpty();
}

int CORVScene::GetParam() const
{
    return (hasNextScene_ ? kNextSceneBit : 0) | (jump_ ? kJumpBit : 0) | (firstFade_ ? kFirstFadeBit : 0);
}

void CORVScene::SetParam(int param)
{
    hasNextScene_ = param & kNextSceneBit;
    jump_ = param & kJumpBit;
    firstFade_ = param & kFirstFadeBit;
}

void CORVScene::GetParameters(CORVSceneParam& parameters) const
{
    parameters.enabled = enabled_;
    parameters.name = name_;
    parameters.nbLoop = nbLoop_;
    parameters.nextScene = nextScene_;
    parameters.firstFade = firstFade_;
    parameters.jump = jump_;
    parameters.timeTriggerOn = timeTriggerOn_;
    parameters.timeTrigger = timeTrigger_;
    parameters.keyShortcut = keyShortcut_;
    parameters.midiShortcut = midiShortcut_;
    parameters.port = port_;
}

void CORVScene::SetParameters(const CORVSceneParam& parameters)
{
    enabled_ = parameters.enabled;
    name_ = parameters.name;
    SetNbLoop(parameters.nbLoop);
    SetNextScene(parameters.nextScene);
    firstFade_ = parameters.firstFade;
    jump_ = parameters.jump;
    timeTriggerOn_ = parameters.timeTriggerOn;
    timeTrigger_ = parameters.timeTrigger;
    keyShortcut_.set(parameters.keyShortcut);
    midiShortcut_.set(parameters.midiShortcut);
    port_.set(parameters.port);
}

QString CORVScene::GetTriggerText() const
{
    QStringList triggers;
    if (jump_) triggers << tr("Jump");
    if (!GetKeyShortcutText().isEmpty()) triggers << tr("Key") + QStringLiteral(": ") + GetKeyShortcutText();
    if (GetPort() != 0) triggers << portText();
    if (timeTriggerOn_) triggers << timeTriggerText();
    // A time trigger of another kind gives an empty text, which would leave a stray separator.
    triggers.removeAll(QString());
    return triggers.join(QStringLiteral(" - "));
}

QString CORVScene::portText() const
{
    const int port = GetPort();
    // 4 reads "Port: 3 (Address: 4)", while 5, inputs 1 and 3 together, stays "Address: 5".
    const QString address = QStringLiteral("%1: %2").arg(tr("Address"), QString::number(port));
    // The value of a single input is its bit; other values are combinations.
    for (int input = 1; input <= 8; ++input)
        if (port == 1 << (input - 1))
            return QStringLiteral("%1: %2 (%3)").arg(tr("Port"), QString::number(input), address);
    return address;
}

QString CORVScene::timeTriggerText() const
{
    switch (timeTrigger_.GetTimeKind()) {
    case CTimeTrigger::AppointedTime:
        return tr("Time") + QLatin1Char(' ') + clockText(timeTrigger_.GetTime1());
    case CTimeTrigger::RepeatedSlot:
        return QStringList{tr("Time"),
                           tr("From"),
                           clockText(timeTrigger_.GetTime1()),
                           tr("To"),
                           clockText(timeTrigger_.GetTime2()),
                           tr("Each"),
                           clockText(timeTrigger_.GetTime3())}
            .join(QLatin1Char(' '));
    case CTimeTrigger::SunEvent: {
        const CTimeTrigger::TimeOfDay time = timeTrigger_.GetTime1();
        // The offset is stored as a time around noon: 11:30 means 30 minutes before the event,
        // 13:15 means 75 after it.
        const int offset = time.hours * 60 + time.minutes - kMinutesOfNoon;
        return tr(timeTrigger_.GetSun() == CTimeTrigger::Sunrise ? "Sunrise" : "Sunset") +
               QLatin1String(offset < 0 ? " -" : " +") + clockText({std::abs(offset) / 60, std::abs(offset) % 60});
    }
    default:
        return {};
    }
}

bool CORVScene::ReadXml(std::string_view element, const CORVShow& show)
{
    const SplitText split(element, "SCENE", "STEP");
    QXmlStreamReader xml(QString::fromUtf8(split.rest));
    if (xml.readNextStartElement()) {
        readAttributes(ShowReader(xml));
        xml.skipCurrentElement();
    }
    // The steps come first in the condition, so they are read even if the scene's own element is
    // damaged.
    return ReadStepXml(split.children, show) && !hasDamage(xml);
}

void CORVScene::readAttributes(const ShowReader& attributes)
{
    attributes("NAME", name_);
    SetParam(attributes.number("PARAM"));
    QString nextScene;
    attributes("NEXTSCENE", nextScene);
    // This replaces the bit from PARAM: the name decides whether there is a next scene.
    SetNextScene(nextScene);
    attributes("ENABLE", enabled_);
    attributes("NBLOOP", nbLoop_);

    attributes.shortcuts(keyShortcut_, midiShortcut_, remoteShortcut_);
    if (const int key = attributes.number("KEYSHORTCUT")) keyShortcut_.setKeyboard(key);
    SetPort(attributes.number("PORT"));
    QString timeTrigger;
    attributes("TIMETRIGGER", timeTrigger);
    timeTriggerOn_ = !timeTrigger.isEmpty();
    if (!timeTriggerOn_) attributes("TIMETRIGGEROFF", timeTrigger);
    if (!timeTrigger.isEmpty()) timeTrigger_.FromString(timeTrigger);

    position_ = attributes.position();
    attributes("COLOR", color_);
}

bool CORVScene::ReadStepXml(const std::vector<std::string_view>& elements, const CORVShow& show)
{
    // A step that can't be read is left out and makes the result false, but the others are kept.
    bool isWhole = true;
    for (const std::string_view element : elements) {
        auto step = std::make_shared<CORVStep>(this);
        if (!StepReader(*step, show).read(element)) {
            isWhole = false;
            continue;
        }
        // GetLiveDmxData() plays nothing if all steps together last 0 ticks, so each gets at least
        // one.
        if (step->GetTotalTicks() == 0) step->SetWaitTime(ORVTime(1));
        currentStep_ = step.get();
        steps_.append(currentStep_);
        ownedSteps_.push_back(std::move(step));
    }
    return isWhole;
}

void CORVScene::WriteXml(QXmlStreamWriter& xml) const
{
    // The element is still open on return, and the steps aren't written here.
    xml.writeStartElement(QStringLiteral("SCENE"));
    const ShowWriter out(xml);
    out("NAME", name_);
    out("PARAM", GetParam());
    out("NEXTSCENE", nextScene_);
    out("ENABLE", enabled_);
    out("NBLOOP", nbLoop_);
    out("PORT", port_);
    out("KEYSHORTCUT", keyShortcut_.getKey());
    out("MIDISHORTCUT", midiShortcut_);
    out("TAPDKSHORTCUT", remoteShortcut_);
    out("NBSTEP", GetNumberofStep());
    // One that is switched off has another name: whoever reads TIMETRIGGER starts the scene by it.
    if (timeTriggerOn_)
        out("TIMETRIGGER", timeTrigger_.ToString());
    else if (timeTrigger_ != CTimeTrigger())
        out("TIMETRIGGEROFF", timeTrigger_.ToString());
    out.position(position_);
    out("COLOR", color_);
}
