// The effects that the user is composing, in the order in which they are applied, and their preview on the live values.
// Knows no widget. Every function takes the playback mutex and effectMutex itself.
#pragma once

#include <QList>

class CORVFixture;
struct EffectLayer;

class EffectStack
{
public:
    // The layer stays its panel's, which is deleted only after it was removed.
    void add(EffectLayer* layer);
    void remove(EffectLayer* layer);
    // For the GUI thread, which alone changes the list.
    const QList<EffectLayer*>& layers() const { return layers_; }

    // The preview leaves the live values alone for as long as any reason holds.
    enum Pause { Hidden = 1, ChannelsChanged = 2, Generating = 4, ScenePlays = 8 };
    void setPaused(Pause reason, bool paused);

    // Before each change by hand, and with false before it is recorded: no effect gets into a step that way.
    void setChannelsChanged(bool changing);

    // One tick of the preview; playback thread.
    void processTask();

    // Takes the effects out of the live values until the next tick, so that those can be recorded.
    void withdrawPreview() const;
    static void restoreFixtures();

private:
    QList<EffectLayer*> layers_;
    int pauses_ = Hidden;
    int previewTick_ = 0;
};
