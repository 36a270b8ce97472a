// The show: fixtures patched onto universes, groups of their beams, scenes of steps, the user's selection, and the
// frame that is computed for the interfaces every 40 ms. The application has one current show; a file is read into
// another one that nobody sees, which then takes its place.
//
// Everything here is used with the playback mutex held (QORVTimerLocker).
//
// The show owns what is part of it. Fixtures, scenes and steps that were taken out live on in the undo commands that
// can bring them back, and go with the last of these. Whatever else names such an object, another command or a
// step outside the show, goes before it, since the history is a line.
#pragma once

#include "Core/file/ShowSnapshot.h"
#include "Core/patch/CDmxOutBuffers.h"
#include "Core/patch/CDmxPatch.h"
#include "Core/patch/CDmxUniverses.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/CORVFixtureGroup.h"
#include "Core/show/CORVScene.h"
#include "Core/show/CORVStep.h"

#include <QList>
#include <QString>
#include <QVector>

#include <memory>
#include <string_view>
#include <vector>

class CZFLFixture;
class QXmlStreamReader;
class QXmlStreamWriter;

// Settings that are stored with the show. Of these only playCycle matters to the playback.
struct CORVShowConfig
{
    int nbChannel = 0;
    bool saveLtp = false;
    bool playCycle = false; // a scene that is through hands over to its next scene
    bool prioKey = false;
    bool ltp = false;
    bool htp = false;
    bool affTrig = false;
};

class CORVShow
{
public:
    // The main window's tabs, in their order.
    enum Mode { Setup = 0, Editor = 1, Live = 2, StandAlone = 3 };
    static constexpr int kMaxUniverses = 255;

    // One universe with free channels, no fixture, no scene.
    CORVShow();
    ~CORVShow();
    CORVShow(const CORVShow&) = delete;
    CORVShow& operator=(const CORVShow&) = delete;

    // The show owns the object until its own end. Returns the object.
    CORVFixtureGroup* Keep(std::unique_ptr<CORVFixtureGroup> group);
    CZFLFixture* Keep(std::unique_ptr<CZFLFixture> libraryFixture);

    // Fixtures.
    // Whether so many channels are free from the address on, or, where they would pass the end of the universe, from
    // the start of the next one.
    bool IsAddressFree(const CDmxAddr& address, int count) const;
    // Patches a fixture that somebody holds at its address. False, and nothing changes, unless all its channels are
    // free there.
    bool InsertFixture(CORVFixture* fixture);
    // Takes fixtures out, and their values out of all steps. They live on only if somebody holds them. Their beams in
    // groups don't count until they return. The values are for RestoreStepValues, once the fixtures are there again.
    struct StepValues
    {
        std::shared_ptr<CORVStep> step;
        std::vector<CFixtureDmxList::TakenEntry> values;
    };
    std::vector<StepValues> DeleteFixtures(const std::vector<std::shared_ptr<CORVFixture>>& fixtures);
    static void RestoreStepValues(const std::vector<StepValues>& values);
    // For good, unless somebody holds the fixture. False when it isn't there.
    bool DeleteFixture(CORVFixture* fixture);
    bool DeleteFixture(const CDmxAddr& address);
    // The caller has checked that the channels there are free.
    void ChangeAddress(CORVFixture* fixture, const CDmxAddr& address);
    // In all steps, what is lit on free channels goes out where the fixture stands now; it would shine through where
    // the fixture has no values, and stay behind when it leaves. Returns what was lit, for RestoreFreeLevels.
    struct StepLevel
    {
        CORVStep* step;
        CDmxAddr address;
        uchar level;
    };
    std::vector<StepLevel> ClearFreeLevelsUnder(const CORVFixture& fixture);
    static void RestoreFreeLevels(const std::vector<StepLevel>& levels);
    // Lookups return null when there is nothing.
    CORVFixture* GetFixtureByAddress(const CDmxAddr& address) const;
    CORVFixture* GetFixtureByIndex(int index) const { return fixtures_.value(index); }
    const QList<CORVFixture*>& GetFixtures() const { return fixtures_; }
    int GetNumberofFixture() const { return fixtures_.size(); }
    bool ContainsFixture(const CORVFixture* fixture) const;

    // The show's copy of a library file in a mode, as the file is now; null when the file can't be read or lacks the
    // mode. A file that has changed gets another copy, and fixtures keep the one that they were patched with.
    // GUI thread; without the playback mutex, since a large file takes a while.
    CZFLFixture* GetZFLFixture(const QString& path, int mode);

    // Channels. The settings that count at an address: the fixture's own where one covers it, else the show's.
    CPatchChannel* GetPatchChannel(const CDmxAddr& address) const { return GetPatchChannel(address.GetIndex()); }
    CPatchChannel* GetPatchChannel(int index) const;
    // The show's own entries of a universe, counted from 0, also where fixtures cover them.
    QVector<CPatchChannel*> GetUniverseChannels(int universe) const;
    int GetNbPatchChannel() const { return patch_.GetNbChannel(); }
    // The live level: the fixture's where one covers the address, else the free channel's.
    void SetDmxValue(const CDmxAddr& address, uchar level);
    // The same for the out-mode level; -1 ends the out mode of a fixture's channel.
    void SetOutModeValue(const CDmxAddr& address, int level);
    uchar GetOutModeValue(const CDmxAddr& address) const;
    // The caller sets the channel's out mode before adding it.
    void AddOutModeChannel(CPatchChannel* channel);
    void RemoveOutModeChannel(CPatchChannel* channel);
    const QList<CPatchChannel*>& GetOutModeChannels() const { return outModeChannels_; }
    // Sets the channel's out mode, and adds or removes it.
    void SetOutMode(CPatchChannel* channel, int outMode);
    // Levels of the free channels.
    const CDmxUniverses& GetLevels() const { return levels_; }
    const CDmxUniverses& GetOutModeLevels() const { return outModeLevels_; }
    // All out modes and their levels, to see whether any has changed.
    QByteArray GetOutModeState() const;
    // Sets the show's own out-mode level, also where a fixture covers the address.
    void SetFreeOutModeValue(const CDmxAddr& address, uchar level) { outModeLevels_.SetValue(address, level); }

    // Universes.
    int GetNbUnivers() const { return patch_.GetNbUniverse(); }
    // Adds free universes at the end up to the number; never removes one.
    void SetNbUnivers(int count);
    // Takes out a universe, counted from 0, with everything on it: its fixtures, the settings of its free channels and
    // their levels in the show and in every step. What lies behind moves down by one universe. Null for the only one.
    struct RemovedUniverse;
    std::shared_ptr<RemovedUniverse> DeleteUnivers(int universe);
    void RestoreUnivers(std::shared_ptr<RemovedUniverse> removed);

    // Scenes.
    // For a scene that isn't in the list, such as the steps on the clipboard: its levels follow the universes for as
    // long as somebody holds it. To be called before the scene is inserted. Returns the scene.
    std::shared_ptr<CORVScene> Follow(std::shared_ptr<CORVScene> scene);
    // Appends a new scene and makes it current, without loading anything.
    CORVScene* InsertScene();
    // Puts a scene that somebody holds at the position, or at the end for a negative one. A scene is there only once.
    // It becomes the current one, unless a scene plays: that one goes on.
    CORVScene* InsertScene(CORVScene* scene, int position);
    // The same for a scene that is there already.
    void MoveScene(CORVScene* scene, int position);
    // The scene lives on only if somebody holds it. False, and nothing changes, for the last scene of the show and for
    // a scene that isn't in it.
    bool DeleteScene(CORVScene* scene);
    // Scenes are found by their names. The name itself when no scene but the given one has it, else with a number.
    QString GetFreeSceneName(const QString& name, const CORVScene* scene) const;
    CORVScene* GetScene(int index) const { return scenes_.value(index); }
    int GetNumberofScene(bool enabledOnly = false) const { return GetScenes(enabledOnly).size(); }
    QList<CORVScene*> GetScenes(bool enabledOnly = false) const;
    // The place among all scenes, -1 when there is none of that name.
    int GetSceneIndex(const QString& name, bool enabledOnly = false) const;
    // The other scenes that hand over to this one. Of several with one name, the first is the one that is meant.
    QList<CORVScene*> GetPreviousScenes(const CORVScene* scene) const;
    CORVScene* GetSceneByPort(int port) const;
    bool ContainsScene(const CORVScene* scene) const;
    CORVScene* GetCurrentScene() const { return currentScene_; }
    // The scene starts at its first step.
    void SetCurrentScene(CORVScene* scene);

    // Steps of the current scene.
    const QList<CORVStep*>& GetSelectedSteps() const { return selectedSteps_; }
    // The last one becomes the scene's current step.
    void SelectSteps(const QList<CORVStep*>& steps);
    // No step and no adding empties the selection.
    void SelectStep(CORVStep* step, bool add);
    // Makes true what everybody relies on: a step is selected if the current scene has one, and unless a scene plays,
    // the fixtures and the free channels hold the step that was selected last. Whatever could break this calls it: a
    // selection, every undo command, the end of playing, and whoever has shown something else on the fixtures.
    void HoldSelectedStep();
    // The live levels become the step's, or dark without one.
    void LoadStep(const CORVStep* step);
    // Whether changes by hand go into steps.
    bool IsRecording() const { return !playing_ && (mode_ == Setup || mode_ == Editor); }
    // These are the selected ones. The Setup tab doesn't show them: there it is only the one whose light is seen.
    QList<CORVStep*> GetRecordedSteps() const;

    // What the pressed keys select: everything whose shortcut contains the text. Null when there is nothing.
    CPatchChannel* SelectChannelsByShortcut(const QString& keyText);
    CORVFixture* SelectFixturesByShortcut(const QString& keyText);
    CPatchChannel* UnselectChannelsByShortcut(const QString& keyText);
    CORVFixture* UnselectFixturesByShortcut(const QString& keyText);
    const QVector<CPatchChannel*>& GetSelectedChannels() const { return selectedChannels_; }
    const QVector<CORVFixture*>& GetSelectedFixtures() const { return selectedFixtures_; }

    // Groups.
    // The group must have been given to Keep.
    void AddFixtureGroup(CORVFixtureGroup* group) { groups_.append(group); }
    void DeleteFixtureGroup(int index);
    CORVFixtureGroup* GetFixtureGroup(int index) const { return groups_.value(index); }

    // Playing.
    int GetMode() const { return mode_; }
    void SetMode(int mode) { mode_ = mode; }
    // Puts the show into the mode of a tab: in Live it plays, in the others it is edited. Leaving a tab that records
    // nothing takes back what was tried there.
    void EnterMode(int mode);
    // Playing begins at the step that was selected last, and its fade with the frame that went out last.
    void Play();
    void Stop();
    // For a show that takes the place of another: what that one put out last counts as its own last frame.
    void ContinueFrom(const CORVShow& previous);
    // Live plays no scene that is switched off, unless there is no other.
    void LeaveDisabledScene();
    bool IsPlaying() const { return playing_; }
    bool IsPlayCycle() const { return config_.playCycle; }
    void SetPlayCycle(bool playCycle) { config_.playCycle = playCycle; }
    void SetConfig(const CORVShowConfig& config) { config_ = config; }
    const CORVShowConfig& GetConfig() const { return config_; }
    // Computes the output frame of one tick.
    void Process();
    uchar GetOutputValue(const CDmxAddr& address) const
    {
        Q_ASSERT(isReachable());
        return frame_.GetValue(address);
    }
    // The frame of one universe, counted from 0; null beyond the last.
    VAK_DmxSecurisedBuffer* GetOutputBuffer(int universe) const { return frame_.GetBuffer(universe); }

    // What the memory of an interface must hold to play the show without a computer.
    int GetNumberofPortScene() const;
    int GetNumberofTimeTriggerScene() const;
    int GetNumberofEnabledStep() const;
    int GetNbUsedChannel() const;
    int GetNbStepCapacity(int memorySize, int stepSize) const;

    // The show file, a text in UTF-8. Reading goes into a new show. False when the text is no show; what is damaged is
    // left out, and `damaged` says that something was.
    bool LoadFile(const QByteArray& text, bool* damaged = nullptr);
    bool SaveFile(QByteArray& text) const { return TakeSnapshot().Write(text); }
    // The part of saving that needs the playback mutex.
    ShowSnapshot TakeSnapshot() const;

private:
    // Asserted where the playback and others meet: with the playback mutex held, or in a show that doesn't play yet.
    bool isReachable() const;
    bool areChannelsFree(const CDmxAddr& address, int count) const;
    // Makes `owner` the owner of the fixture's channels in the patch; null frees them.
    void setPatchOwner(const CORVFixture& fixture, CORVFixture* owner);
    void moveFixturesFrom(int universe, int offset);
    void keepStepSelected();
    CORVScene* appendScene(std::shared_ptr<CORVScene> scene);
    // To be held while their steps are used: an undo command may be freeing them in the background.
    std::vector<std::shared_ptr<CORVScene>> followedScenes() const;

    // The parts of Process, in CORVShowPlayback.cpp.
    void outputEditedLevels();
    void playInEditor();
    void playLive();
    void handOverToNextScene();
    void applyOutModes();
    void applyOutModes(const CORVFixture& fixture);
    void dimBeams(const CORVFixture& fixture);
    void outputWorkingLevels();
    void startFromFrame();

    // The show file, in CORVShowFile.cpp. Each reader starts at its element and consumes its end tag; it returns
    // whether all of it could be read.
    bool LoadConfig(QXmlStreamReader& xml);
    bool LoadPatch(QXmlStreamReader& xml);
    bool LoadFixture(QXmlStreamReader& xml);
    bool holdsAlready(const CORVFixture& fixture) const;
    bool LoadFixtureGroup(QXmlStreamReader& xml);
    // The texts of the SCENE elements.
    bool LoadScenes(const std::vector<std::string_view>& elements);
    void SaveConfig(QXmlStreamWriter& xml) const;
    void SavePatch(QXmlStreamWriter& xml) const;
    void SaveFixtureGroup(QXmlStreamWriter& xml) const;
    // The text is the one that the writer writes; it goes into the snapshot up to the last steps.
    void SaveScenes(QXmlStreamWriter& xml, QString& text, ShowSnapshot& snapshot) const;
    CZFLFixture* findOldLibrary(const QString& name);
    CZFLFixture* findWithoutFile(const QString& libraryPath, int mode) const;
    void listOutModes();

    // Everything the show owns.
    std::vector<std::unique_ptr<CZFLFixture>> libraryFixtures_;
    std::vector<std::shared_ptr<CORVFixture>> ownedFixtures_; // those in the list
    std::vector<std::unique_ptr<CORVFixtureGroup>> keptGroups_;
    std::vector<std::shared_ptr<CORVScene>> ownedScenes_; // those in the list
    std::vector<std::weak_ptr<CORVScene>> followedScenes_;
    CDmxPatch patch_;

    // What is part of it now.
    QList<CORVFixture*> fixtures_;
    QList<CORVFixtureGroup*> groups_;
    QList<CORVScene*> scenes_;
    CORVScene* currentScene_ = nullptr;

    QList<CORVStep*> selectedSteps_;
    QVector<CORVFixture*> selectedFixtures_;
    QVector<CPatchChannel*> selectedChannels_;
    QList<CPatchChannel*> outModeChannels_; // the free ones; a fixture keeps its own

    CORVShowConfig config_;
    bool playing_ = false;
    int mode_ = Setup;

    CDmxUniverses levels_;
    CDmxUniverses outModeLevels_;
    // What the scene gave in the last tick, before out modes and dimmers: the next fade starts from it.
    CDmxUniverses sceneLevels_;
    CDmxUniverses working_; // the playing tick's levels, kept for its memory
    CDmxOutBuffers frame_;
};
