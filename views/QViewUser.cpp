/*
 * Starts playback when the show changes while this tab is visible, and shows the status text of
 * the playing scene. Before that it replaces a current scene that is not enabled.
 */
#include "views/QViewUser.h"

#include "Core/CORVShow.h"
#include "Core/QORVTimerLocker.h"
#include "app/ORV.h"
#include "support/QtTralex.h"

#include <QLabel>
#include <QVBoxLayout>

QViewUser::QViewUser(QWidget* parent) : QFrame(parent), status_(new QLabel)
{
    setObjectName("mainView");
    setMinimumHeight(10);
    auto* title = new QLabel(QtTralex::tr("Control your lights..."));
    title->setObjectName("labelTitle");
    status_->setObjectName("labelTime");
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(title);
    layout->addWidget(status_, 1);
}

void QViewUser::rebuildSceneGrid()
{
    const QORVTimerLocker locker("QViewUser::rebuildSceneGrid ");
    CORVShow* show = theApp()->currentShow();
    // An enabled current scene stays, so a change of the show does not jump to another one.
    if (!show || !show->GetCurrentScene() || show->GetCurrentScene()->IsEnable()) return;
    const QList<CORVScene*> scenes = show->GetScenes(true);
    if (!scenes.isEmpty()) show->SetCurrentScene(scenes.first());
}

void QViewUser::OnUpdate()
{
    if (!isVisible() || !theApp()->currentShow()) return;
    // Comes before Play(), so that playback begins with the scene chosen here.
    rebuildSceneGrid();
    theApp()->currentShow()->Play();
}

void QViewUser::updateView()
{
    const CORVShow* show = theApp()->currentShow();
    if (isVisible() && show && show->IsPlaying() && show->GetCurrentScene())
        status_->setText(show->GetCurrentScene()->GetStatusText());
}
