/*
 * Shows the show's fixture groups as a fixed row of numbered buttons. The show keeps the groups,
 * and this bar asks it by index each time instead of holding pointers. Adding and deleting both
 * work at the end of the list and finish in groupsChanged(), so the buttons match the show again.
 * After a change made elsewhere, refreshGroupButtons() has to be called.
 */
#include "scenebuilder/plan/GroupBar.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "support/ClickFilter.h"
#include "support/QtTralex.h"
#include "widgets/basic/PlainToolTip.h"
#include "widgets/remote/QRemoteTButton.h"

namespace {

constexpr int kMaxGroups = 9;

CORVFixtureGroup* groupAt(int index)
{
    const CORVShow* show = theApp()->currentShow();
    return show ? show->GetFixtureGroup(index) : nullptr;
}

int groupCount()
{
    int count = 0;
    // Stops at the first index without a group, so the groups must be numbered without gaps.
    // Without a show the count is 0.
    while (groupAt(count))
        ++count;
    return count;
}

} // namespace

GroupBar::GroupBar(QViewScene2D* plan) : plan_(plan)
{
    new_ = addCommand(":/groupAdd.png", "New group");
    delete_ = addCommand(":/groupDelete.png", "Delete Groups");
    connect(new_, &QAction::triggered, this, &GroupBar::addGroup);
    connect(delete_, &QAction::triggered, this, &GroupBar::deleteGroup);
    ClickFilter::countOnce(widgetForAction(delete_));
    addSeparator();
    for (int id = 0; id < kMaxGroups; ++id) {
        const QString number = QString::number(id + 1);
        auto* button = new QRemoteTButton(QIcon(QString(":/group%1.png").arg(number)), QtTralex::tr("Group " + number),
                                          "Group" + number);
        connect(button, &QToolButton::clicked, this, [this, id] { OnButtonGroup(id); });
        buttons_.append(addWidget(button));
    }
    // Comes last, since it reads a button for each id.
    refreshGroupButtons();
}

void GroupBar::refreshGroupButtons()
{
    for (int id = 0; id < kMaxGroups; ++id) {
        const CORVFixtureGroup* group = groupAt(id);
        buttons_[id]->setEnabled(group);
        widgetForAction(buttons_[id])->setToolTip(group ? plainToolTip(group->GetName()) : QString());
    }
    new_->setEnabled(groupCount() < kMaxGroups);
    delete_->setEnabled(groupCount() > 0);
}

void GroupBar::addGroup()
{
    const QList<CORVFixtureBeam*> beams = plan_->selection();
    if (beams.isEmpty() || groupCount() >= kMaxGroups) return;
    auto group = std::make_unique<CORVFixtureGroup>(QString("Group%1").arg(groupCount() + 1));
    for (CORVFixtureBeam* beam : beams)
        group->AddBeam(beam);

    // The group is filled before the locker is made, which then stays until the end, through
    // groupsChanged().
    const QORVTimerLocker locker("GroupBar::addGroup ");
    CORVShow& show = *theApp()->currentShow();
    show.AddFixtureGroup(show.Keep(std::move(group)));
    groupsChanged();
}

void GroupBar::deleteGroup()
{
    const QORVTimerLocker locker("GroupBar::deleteGroup ");
    // The last index is the newest group. The button is disabled while there is none, which keeps
    // -1 out.
    theApp()->currentShow()->DeleteFixtureGroup(groupCount() - 1);
    groupsChanged();
}

void GroupBar::groupsChanged()
{
    theApp()->mainWindow()->setModified(true);
    refreshGroupButtons();
}

void GroupBar::OnButtonGroup(int id)
{
    // Looked up at the click: the button stands for whichever group has this index now.
    if (const CORVFixtureGroup* group = groupAt(id)) plan_->chooseBeams([&] { plan_->selectBeams(group->GetBeams()); });
}
