// The strip of faders under the Setup, Editor and Live tabs: one universe at a time, a tab for each. It sets on the
// show what the user moves, keeps the selection of faders, and records a finished change into the selected steps.
// Built by the main window before any show exists; GUI thread.
#pragma once

#include "Core/commands/steps/LevelGesture.h"

#include <QList>
#include <QScrollArea>
#include <QTimer>

#include <functional>
#include <map>

class CDmxAddr;
class CControlMessage;
class CORVFixture;
class CORVFixtureBeam;
class CPatchChannel;
class CZFLPreset;
class QControlChannel;
class QTabBar;

// Scrolls by whole faders, so that none is cut off at the left edge.
class QScrollAreaChannel : public QScrollArea
{
public:
    explicit QScrollAreaChannel(QWidget* row);

protected:
    void resizeEvent(QResizeEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    void alignRow();
};

class QViewChannel : public QWidget
{
    Q_OBJECT

public:
    explicit QViewChannel(QWidget* parent = nullptr);

    // Brings the fader of the address to the left edge when its universe is shown.
    void scrollToAddress(const CDmxAddr& address);
    // Records a pending change now.
    void finishChange();

public slots:
    // The show or its patch has changed.
    void OnUpdate();
    // After each tick, with the playback mutex held: shows the output frame on the faders in sight.
    void updateView();

signals:
    // Before each change by hand, and with false before the finished change is recorded.
    void channelsChanged(bool changing);
    // The levels of these fixtures have just been changed by hand.
    void fixtureDataChanged(QList<CORVFixture*> fixtures);

private slots:
    void OnTabChanged(int universe);
    void OnFocusChanged(QControlChannel* fader, bool add);
    void OnValueChanging(CORVFixture* fixture, int address, uchar level);
    void OnPresetChanging(QControlChannel* fader, const CZFLPreset* preset);
    void OnColorChanging(CORVFixtureBeam* beam, const QColor& color, ColorPart part);
    void OnPanTiltChanging(CORVFixtureBeam* beam, const QPoint& position, PositionPart part);
    void OnMergeModeChanging(CPatchChannel* channel, int mergeMode);
    void OnValueChanged();

private:
    void addFader(QControlChannel* fader);
    // Unbinds the faders from the show's channels, or binds them to those of a universe.
    void releaseFaders();
    void bindFaders(int universe);

    void clearSelection();
    void select(QControlChannel* fader);
    void selectAlike(const QControlChannel* fader);
    void selectRange(const QControlChannel* from, const QControlChannel* to);

    // The fader, or the whole selection while Ctrl or Shift is held.
    void changeFaders(QControlChannel* fader, const std::function<void(const QControlChannel&)>& change);
    // The faders obey their channels' learned commands themselves; this is for the universes that aren't shown.
    void obeyElsewhere(const CControlMessage& message);
    void moveElsewhere(const CPatchChannel& channel, const CControlMessage& message);
    void finishElsewhere();

    LevelGesture& gesture_ = LevelGesture::current();

    // The levels that learned commands give to channels of other universes, until the movement ends.
    std::map<CDmxAddr, int> elsewhere_;
    QTimer elsewhereTimer_;

    QTabBar* universes_;
    QScrollAreaChannel* scrollArea_;
    // All 512, made once: the fader at index i shows address i + 1 of the universe.
    QList<QControlChannel*> faders_;
    // In the order in which they were selected.
    QList<QControlChannel*> selection_;
};
