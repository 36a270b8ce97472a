/*
 * Sets the fixture library beside a label that counts the fixtures of the show. OnUpdate() passes
 * a change on only while the tab is visible, so refreshPatch() has to be called when the tab
 * appears.
 */
#include "views/QViewSetup.h"

#include "Core/CORVShow.h"
#include "app/ORV.h"
#include "support/QtTralex.h"
#include "widgets/QControlFixtureList.h"

#include <QGridLayout>
#include <QLabel>

QViewSetup::QViewSetup(QWidget* parent) : QFrame(parent), summary_(new QLabel)
{
    setObjectName("mainView");
    setMinimumHeight(10);
    auto* title = new QLabel(QtTralex::tr("Setup your fixtures..."));
    title->setObjectName("labelTitle");
    auto* layout = new QGridLayout(this);
    layout->addWidget(title, 0, 0, 1, 2);
    layout->addWidget(new QControlFixtureList, 1, 0);
    layout->addWidget(summary_, 1, 1, Qt::AlignTop);
}

void QViewSetup::refreshPatch()
{
    const CORVShow* show = theApp()->currentShow();
    // Without a show the label is emptied.
    summary_->setText(show ? QtTralex::tr("Patch") + QString(": %1").arg(show->GetNumberofFixture()) : QString());
}

void QViewSetup::OnUpdate()
{
    if (isVisible()) refreshPatch();
}
