// The Live tab: one button for each enabled scene. Built by the main window before any show exists; GUI thread.
#pragma once

#include <QFrame>

class QLabel;

class QViewUser : public QFrame
{
    Q_OBJECT

public:
    explicit QViewUser(QWidget* parent = nullptr);

    // Makes the buttons anew from the show's scenes.
    void rebuildSceneGrid();

public slots:
    // The show has changed.
    void OnUpdate();
    // After each tick, with the playback mutex held: follows the playing scene.
    void updateView();

private:
    QLabel* status_;
};
