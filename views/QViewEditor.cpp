/*
 * Shows one time label for the current scene: its total length after a change of the show, and its
 * running status while it plays. Nothing is updated while the tab is hidden.
 */
#include "views/QViewEditor.h"

#include "Core/CORVShow.h"
#include "app/ORV.h"
#include "support/QtTralex.h"

#include <QGridLayout>
#include <QLabel>

QViewEditor::QViewEditor(QWidget* parent) : QFrame(parent), status_(new QLabel("00:00:000"))
{
    setObjectName("mainView");
    setMinimumHeight(10);
    auto* title = new QLabel(QtTralex::tr("Create your scenes..."));
    title->setObjectName("labelTitle");
    status_->setObjectName("labelTime");
    auto* layout = new QGridLayout(this);
    layout->addWidget(title, 0, 0);
    layout->addWidget(status_, 1, 0);
}

void QViewEditor::updateSceneList()
{
    // Both a missing show and a show without a current scene leave the label as it is.
    const CORVShow* show = theApp()->currentShow();
    const CORVScene* scene = show ? show->GetCurrentScene() : nullptr;
    if (scene) status_->setText(scene->GetTotalTime().toString());
}

void QViewEditor::OnUpdate()
{
    if (isVisible()) updateSceneList();
}

void QViewEditor::updateView()
{
    const CORVShow* show = theApp()->currentShow();
    if (isVisible() && show && show->IsPlaying() && show->GetCurrentScene())
        status_->setText(show->GetCurrentScene()->GetStatusText());
}
