// The Live tab: one button for each enabled scene, and what plays. Built by the main window before any show exists; GUI
// thread.
#pragma once

#include <QFrame>

#include <memory>

class CORVScene;
class QControlGridButtons;
class QControlStatusText;
class QRemoteTButton;

class QViewUser : public QFrame
{
    Q_OBJECT

public:
    explicit QViewUser(QWidget* parent = nullptr);

public slots:
    // The tab has become current, or the show has changed.
    void OnUpdate();
    // After each tick, with the playback mutex held: follows the playing scene.
    void updateView();

protected:
    // Page Up and Page Down change the scene. The main window passes them on, whatever has the focus.
    void keyReleaseEvent(QKeyEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void showEvent(QShowEvent* event) override;

signals:
    // A learned command is about to choose another scene in a tab that edits the current one.
    void editedSceneAboutToChange();

private slots:
    void OnPrevious();
    void OnPlay();
    void OnNext();

private:
    QRemoteTButton* makeButton(const char* icon, const char* text, const char* id, void (QViewUser::*slot)());
    void fillGrid();
    // Makes the next (1) or the previous (-1) scene current that is enabled and may be called so.
    void changeScene(int step);
    // The remote-control app lights the button of the playing scene, however it was started.
    void reportScene(const CORVScene* scene);

    QRemoteTButton* previousButton_;
    QRemoteTButton* playButton_;
    QRemoteTButton* nextButton_;
    QControlGridButtons* grid_;
    QControlStatusText* status_;
    std::shared_ptr<const CORVScene> reportedScene_;
};
