// The Editor tab: the scenes of the show beside the steps of the current scene. Built by the main window before any
// show exists; GUI thread.
#pragma once

#include <QFrame>

class QLabel;

class QViewEditor : public QFrame
{
    Q_OBJECT

public:
    explicit QViewEditor(QWidget* parent = nullptr);

    // Fills both lists from the show.
    void updateSceneList();

public slots:
    // The show has changed.
    void OnUpdate();
    // After each tick, with the playback mutex held: shows what the playing scene does.
    void updateView();

private:
    QLabel* status_;
};
