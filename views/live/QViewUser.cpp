/*
 * Fills the Live tab with a grid of scene buttons and a tool bar that steps through the scenes and
 * switches the play cycle. The show holds the state: the slots change it under the playback mutex,
 * and the buttons and the status text then follow it. A refresh or a resize builds the buttons
 * anew, while updateView carries progress into the existing ones and reports a change of scene to
 * the remote side. Before another show comes, the buttons and the reported scene are let go.
 */
#include "views/live/QViewUser.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/ShowEdit.h"
#include "support/QtTralex.h"
#include "views/Margins.h"
#include "views/live/QViewItemScene.h"
#include "widgets/basic/QControlGridButtons.h"
#include "widgets/basic/QControlStatusText.h"
#include "widgets/remote/QRemoteTButton.h"

#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QToolBar>
#include <QVBoxLayout>

namespace {

constexpr int kToolBarHeight = 40;
constexpr QSize kStatusSize(300, 30);

// Not the same as being visible: the view still slides out while another tab is current.
bool isLiveTab()
{
    return theApp()->getCurrentTab() == LiveTab;
}

} // namespace

QViewUser::QViewUser(QWidget* parent)
    : QFrame(parent),
      previousButton_(makeButton(":/previous.png", "Previous", "PreviousButton", &QViewUser::OnPrevious)),
      playButton_(makeButton(":/play.png", "Play", "PlayButton", &QViewUser::OnPlay)),
      nextButton_(makeButton(":/next.png", "Next", "NextButton", &QViewUser::OnNext)),
      grid_(new QControlGridButtons([](CORVScene* scene) { return new QViewItemScene(scene); })),
      status_(new QControlStatusText)
{
    setObjectName("mainView");
    setMinimumHeight(10);
    // Key events reach the widget that has the focus, so a click or Tab must be able to bring it
    // back here.
    setFocusPolicy(Qt::StrongFocus);
    playButton_->setCheckable(true);
    status_->setFixedSize(kStatusSize);

    auto* bar = new QToolBar;
    bar->setFixedHeight(kToolBarHeight);
    for (QRemoteTButton* button : {previousButton_, playButton_, nextButton_})
        bar->addWidget(button);
    bar->addSeparator();
    bar->addWidget(status_);

    auto* title = new QLabel(QtTralex::tr("Control your lights..."));
    title->setObjectName("labelTitle");
    auto* group = new QGroupBox(QtTralex::tr("Scenes"));
    auto* groupLayout = new QVBoxLayout(group);
    groupLayout->setContentsMargins(kBoxMargins);
    groupLayout->setSpacing(0);
    groupLayout->addWidget(bar);
    groupLayout->addWidget(grid_, 1);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(kViewMargins);
    layout->setSpacing(0);
    layout->addWidget(title);
    layout->addWidget(group, 1);

    connect(theApp(), &ORV::showAboutToChange, this, [this] {
        // The buttons and reportedScene_ share ownership of scenes, so both must let go before the
        // show does. Reporting null also switches off the feedback of the last scene.
        grid_->clearButtons();
        reportScene(nullptr);
    });
}

// Runs in the constructor's initializer list, before the other members are set, so it must not use
// them. The tool bar becomes the button's parent later.
QRemoteTButton* QViewUser::makeButton(const char* icon, const char* text, const char* id, void (QViewUser::*slot)())
{
    auto* button = new QRemoteTButton(QIcon(icon), QtTralex::tr(text), id);
    button->setToolTip(button->text());
    connect(button, &QToolButton::clicked, this, slot);
    return button;
}

// --- The grid ---

void QViewUser::fillGrid()
{
    const CORVShow* show = theApp()->currentShow();
    // setChecked doesn't emit clicked, so OnPlay isn't called and the show isn't marked as
    // modified.
    playButton_->setChecked(show->IsPlayCycle());
    grid_->clearButtons();
    const QList<CORVScene*> scenes = show->GetScenes();
    // Those that have a place of their own come first; the others take the cells that are left.
    for (const bool placed : {true, false})
        for (int i = 0; i < scenes.size(); ++i)
            if (scenes[i]->IsEnable() && scenes[i]->GetPosition().isNull() != placed)
                grid_->addSceneButton(scenes[i], i);
    grid_->showSelected();
}

void QViewUser::OnUpdate()
{
    if (!isLiveTab() || !theApp()->currentShow()) return;
    const QORVTimerLocker locker("QViewUser::OnUpdate ");
    fillGrid();
}

void QViewUser::resizeEvent(QResizeEvent* event)
{
    QFrame::resizeEvent(event);
    if (!isVisible() || !theApp()->currentShow()) return;
    const QORVTimerLocker locker("QViewUser::resizeEvent ");
    fillGrid();
}

void QViewUser::updateView()
{
    const CORVShow* show = theApp()->currentShow();
    if (!show || !show->IsPlaying() || !isVisible() || !isEnabled() || !show->GetCurrentScene()) return;
    grid_->advance();
    reportScene(show->GetCurrentScene());
    status_->setText(show->GetCurrentScene()->GetStatusText());
}

// Going from scene A to scene B sends A's command with value 0, then B's with 1. A scene without a
// remote command is skipped, and the same scene again sends nothing.
void QViewUser::reportScene(const CORVScene* scene)
{
    if (scene == reportedScene_.get()) return;
    for (const CORVScene* each : {reportedScene_.get(), scene}) {
        if (!each || each->GetRemoteShortcut().isNull()) continue;
        CControlMessage feedback = each->GetRemoteShortcut();
        feedback.value = each == scene;
        theApp()->sendRemoteValue(feedback);
    }
    // Shared ownership keeps the old scene's command readable for switching it off, even if the
    // show has dropped the scene meanwhile.
    reportedScene_ = scene ? scene->shared_from_this() : nullptr;
}

// --- Choosing scenes ---

void QViewUser::changeScene(int step)
{
    CORVShow* show = theApp()->currentShow();
    if (!show) return;
    // Must come before SetCurrentScene, while the edited scene is still the current one.
    if (!isLiveTab()) emit editedSceneAboutToChange();
    const QORVTimerLocker locker("QViewUser::changeScene ");
    const QList<CORVScene*> scenes = show->GetScenes(true);
    // From a scene that isn't among them, both directions lead to the first.
    const int position = scenes.indexOf(show->GetCurrentScene());
    int next = position < 0 ? 0 : position + step;
    // Passes over scenes with ParamBit1 set: from 1 with step 1, if 2 has it, next becomes 3. Past
    // either end, value() gives null, which ends the loop.
    while (scenes.value(next) && scenes[next]->GetParamBit1())
        next += position < 0 ? 1 : step;
    // At either end the scene goes on; it doesn't start anew.
    if (!scenes.value(next)) return;
    show->SetCurrentScene(scenes[next]);
    grid_->advance();
    grid_->showSelected();
    // Learned commands work in every tab, and the Editor edits the current scene.
    if (!isLiveTab()) theApp()->refreshView();
}

void QViewUser::OnPrevious()
{
    changeScene(-1);
}

void QViewUser::OnNext()
{
    changeScene(1);
}

void QViewUser::OnPlay()
{
    CORVShow* show = theApp()->currentShow();
    if (!show) return;
    const QORVTimerLocker locker("QViewUser::OnPlay ");
    // A checkable button toggles before it emits clicked, so isChecked() is already the new state.
    show->SetPlayCycle(playButton_->isChecked());
    markShowModified();
}

// --- Keys ---

// Page Up and Page Down work as soon as the tab is shown.
void QViewUser::showEvent(QShowEvent* event)
{
    QFrame::showEvent(event);
    setFocus();
}

void QViewUser::keyReleaseEvent(QKeyEvent* event)
{
    event->setAccepted(event->key() == Qt::Key_PageDown);
    if (event->key() == Qt::Key_PageUp) OnNext();
    if (event->key() == Qt::Key_PageDown) OnPrevious();
}
