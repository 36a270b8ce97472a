// The strip of 512 faders under the Setup, Editor and Live tabs: one universe at a time, a tab for each. It sets on the
// show what the user moves, keeps the selection of faders, and records a finished change into the selected steps.
// Built by the main window before any show exists; GUI thread.
#pragma once

#include <QList>
#include <QWidget>

class CDmxAddr;
class CORVFixture;
class QControlChannel;
class QScrollArea;
class QTabBar;

class QViewChannel : public QWidget
{
    Q_OBJECT

public:
    explicit QViewChannel(QWidget* parent = nullptr);

    // Brings the fader of the address to the left edge when its universe is shown.
    void scrollToAddress(const CDmxAddr& address);

public slots:
    // The show or its patch has changed: shows the first universe.
    void OnUpdate();
    // After each tick, with the playback mutex held: shows the output frame on the faders in sight.
    void updateView();

signals:
    // The levels of these fixtures have just been changed by hand.
    void fixtureDataChanged(QList<CORVFixture*> fixtures);

private:
    void bindFaders(int universe);

    QTabBar* tabs_;
    QScrollArea* scrollArea_;
    QList<QControlChannel*> faders_;
};
