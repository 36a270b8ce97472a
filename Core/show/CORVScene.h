// A scene of the show: named steps in play order, what starts the scene, and where it stands while it plays. The
// playback tick calls GetLiveDmxData once every 40 ms; the views edit the same object. Everything happens with the
// playback mutex held.
#pragma once

#include "Core/patch/CDmxUniverses.h"
#include "Core/show/CControlMessage.h"
#include "Core/show/CORVStep.h"
#include "Core/show/CTimeTrigger.h"
#include "Core/show/Crossfade.h"
#include "Core/show/ORVTime.h"

#include <QList>
#include <QPoint>
#include <QString>

#include <memory>

class CORVShow;
class ShowReader;
class QXmlStreamWriter;

// What the user edits of a scene.
struct CORVSceneParam
{
    bool enabled = true;
    QString name;
    int nbLoop = 0;
    QString nextScene;
    bool firstFade = false;
    bool jump = false;
    bool timeTriggerOn = false;
    CTimeTrigger timeTrigger;
    CControlMessage keyShortcut;
    CControlMessage midiShortcut;
    CControlMessage remoteShortcut; // neither filled nor applied by a scene: only the app teaches it
    CControlMessage port;

    bool operator==(const CORVSceneParam& other) const;
    bool operator!=(const CORVSceneParam& other) const { return !(*this == other); }
};

class CORVScene : public std::enable_shared_from_this<CORVScene>
{
public:
    CORVScene();
    ~CORVScene();
    CORVScene(const CORVScene&) = delete;
    CORVScene& operator=(const CORVScene&) = delete;

    // Takes over steps, name, loops and triggers; place, colour, MIDI and remote trigger stay.
    void Copy(const CORVScene& other);

    // Appends a new step and makes it current. It copies the last step when asked to and there are at least two.
    CORVStep* InsertStep(bool copyLast);
    // Puts a step that somebody holds at the index, or at the end for a negative one, and makes it current. A step is
    // there only once.
    void InsertStep(CORVStep* step, int index);
    // Takes the step out and returns it; null if it isn't there. It lives for as long as somebody holds it.
    std::shared_ptr<CORVStep> DeleteStep(CORVStep* step);
    void DeleteAllStep();
    void AppendSteps(CORVStepList steps);
    // Merges similar steps: for a scene that no view and no command knows. Only callers outside the programs use it;
    // the scene builder merges steps while it makes them.
    void OptimizeSteps(uchar tolerance);

    // Null outside the list.
    CORVStep* GetStep(int index) const { return steps_.value(index); }
    int GetStepIndex(const CORVStep* step) const { return steps_.indexOf(const_cast<CORVStep*>(step)); }
    const QList<CORVStep*>& GetSteps() const { return steps_; }
    int GetNumberofStep() const { return steps_.size(); }
    // The step being edited, which is independent of the one that plays.
    CORVStep* GetCurrentStep() const { return currentStep_; }
    // Playback goes on from this step, too.
    void SetCurrentStep(CORVStep* step);

    // Moves the scene on by one tick. Takes the levels that went out last, which a new fade starts from, and turns them
    // into the levels of this tick. The show has the patch, which says what fades.
    void GetLiveDmxData(const CORVShow& show, CDmxUniverses& levels);
    // The time played so far, and that of one pass. A scene can play for years; the times to show end with a day,
    // the numbers of ticks don't.
    ORVTime GetCurrentTime() const;
    qint64 GetCurrentTicks() const;
    void ClearCurrentTime() { startAt(0); }
    ORVTime GetTotalTime() const;
    qint64 GetTotalTicks() const;
    // Whether the coming tick completes the last of the passes that the loop count asks for.
    bool IsLastPassDone() const;
    // "001 / 004 -  Fade time 00m01s00 / 00m02s00": what the last tick played.
    QString GetStatusText() const;

    QString GetName() const { return name_; }
    void SetName(const QString& name) { name_ = name; }
    // Place of the scene's button on the grid, null when it was never placed.
    QPoint GetPosition() const { return position_; }
    void SetPosition(const QPoint& position) { position_ = position; }
    int GetColor() const { return color_; }
    void SetColor(int color) { color_ = static_cast<uchar>(color); }
    bool IsEnable() const { return enabled_; }
    void SetEnable(bool enabled) { enabled_ = enabled; }
    // The number of passes, 0 for endless.
    int GetNbLoop() const { return nbLoop_; }
    void SetNbLoop(int nbLoop) { nbLoop_ = static_cast<uchar>(nbLoop); }
    // The name of the scene that follows, empty for none.
    QString GetNextScene() const { return nextScene_; }
    void SetNextScene(const QString& name);

    // PARAM: bit 0 a next scene is set, bit 1 NEXT and PREVIOUS jump over the scene, here and on an interface that
    // plays alone, bit 2 the first fade is played.
    int GetParam() const;
    void SetParam(int param);
    bool GetParamBit0() const { return hasNextScene_; }
    bool GetParamBit1() const { return jump_; }
    bool GetParamBit2() const { return firstFade_; }
    void SetParamBit0(bool set) { hasNextScene_ = set; }
    void SetParamBit1(bool set) { jump_ = set; }
    void SetParamBit2(bool set) { firstFade_ = set; }

    void GetParameters(CORVSceneParam& parameters) const;
    void SetParameters(const CORVSceneParam& parameters);

    bool IsTimeTriggerOn() const { return timeTriggerOn_; }
    void SetTimeTriggerOn(bool on) { timeTriggerOn_ = on; }
    const CTimeTrigger& GetTimeTrigger() const { return timeTrigger_; }
    CTimeTrigger& GetTimeTrigger() { return timeTrigger_; }
    void SetTimeTrigger(const CTimeTrigger& trigger) { timeTrigger_ = trigger; }
    const CControlMessage& GetKeyShortcut() const { return keyShortcut_; }
    const CControlMessage& GetMidiShortcut() const { return midiShortcut_; }
    const CControlMessage& GetRemoteShortcut() const { return remoteShortcut_; }
    void SetKeyShortcut(const CControlMessage& message) { keyShortcut_.set(message); }
    void SetMidiShortcut(const CControlMessage& message) { midiShortcut_.set(message); }
    void SetRemoteShortcut(const CControlMessage& message) { remoteShortcut_.set(message); }
    QString GetKeyShortcutText() const { return keyShortcut_.keyText(); }
    // The value at the interface's input ports that starts the scene, 0 for none.
    int GetPort() const { return port_.getKey(); }
    void SetPort(int value) { port_.setInterfaceInput(value); }
    // What starts the scene, for the lists: "Jump - Key: A".
    QString GetTriggerText() const;

    // The SCENE element of the show file. Fixtures are looked up in the show that is being read.
    // False when something was damaged; the scene has the rest.
    bool ReadXml(std::string_view element, const CORVShow& show);
    bool ReadStepXml(const std::vector<std::string_view>& elements, const CORVShow& show);
    // Only the start; the steps and the end follow.
    void WriteXml(QXmlStreamWriter& xml) const;

private:
    enum class Phase { None, Fade, Hold };

    void readAttributes(const ShowReader& attributes);
    void startAt(int index);
    // Whether the coming tick is the last one of the step at the play index.
    bool isLastTick() const;
    void startNextStep();
    void setStatus(const CORVStep& step);
    QString timeTriggerText() const;
    QString portText() const;

    QList<CORVStep*> steps_;
    CORVStepList ownedSteps_; // the same ones
    CORVStep* currentStep_ = nullptr;

    CDmxUniverses fadeStart_; // what the running fade started from
    Crossfade crossfade_;
    // Where the scene stands. Steps can come, go and change while it plays.
    qint64 passes_ = 0; // that are through
    int playIndex_ = 0;
    int stepTicks_ = 0; // played of the step at the play index
    int fadeTicks_ = 0; // of that step; a fade that is running keeps its length
    bool isAtStart_ = true;

    // The status text is built on demand, not in every tick.
    struct Status
    {
        Phase phase = Phase::None;
        int step = 0;
        int numberOfSteps = 0;
        int ticks = 0;
        ORVTime length;
    };
    Status status_;

    QPoint position_;
    uchar color_ = 0;
    QString name_;
    uchar nbLoop_ = 0;
    bool hasNextScene_ = false;
    bool jump_ = false;
    bool firstFade_ = false;
    bool enabled_ = true;
    bool timeTriggerOn_ = false;
    QString nextScene_;
    CTimeTrigger timeTrigger_;
    CControlMessage keyShortcut_;
    CControlMessage midiShortcut_;
    CControlMessage remoteShortcut_;
    CControlMessage port_;
};
