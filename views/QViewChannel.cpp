/*
 * Shows one universe at a time on a fixed row of 512 faders, which are bound to other channels
 * when the tab changes. OnUpdate() makes the tabs from the show and binds the first universe, and
 * updateView() then copies output levels to the faders in sight.
 */
#include "views/QViewChannel.h"

#include "Core/CORVShow.h"
#include "Core/QORVTimerLocker.h"
#include "app/ORV.h"
#include "support/QtTralex.h"
#include "widgets/QControlChannel.h"

#include <QGroupBox>
#include <QHBoxLayout>
#include <QScrollArea>
#include <QScrollBar>
#include <QSignalBlocker>
#include <QTabBar>

namespace {

constexpr int kFaders = 512;
constexpr int kSpacing = 1;
// The distance from one fader to the next.
constexpr int kPitch = QControlChannel::kWidth + kSpacing;

} // namespace

QViewChannel::QViewChannel(QWidget* parent) : QWidget(parent), tabs_(new QTabBar), scrollArea_(new QScrollArea)
{
    auto* group = new QGroupBox(QtTralex::tr("Channels"));
    (new QVBoxLayout(this))->addWidget(group);
    auto* column = new QVBoxLayout(group);
    column->setSpacing(0);
    column->addWidget(tabs_);
    column->addWidget(scrollArea_);

    auto* row = new QWidget;
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(kSpacing);
    for (int i = 0; i < kFaders; ++i) {
        faders_.append(new QControlChannel(row));
        layout->addWidget(faders_.last());
    }
    layout->addStretch();
    scrollArea_->setWidgetResizable(true);
    scrollArea_->setWidget(row);

    tabs_->setObjectName("tabSlider");
    tabs_->setExpanding(false);
    tabs_->setDrawBase(true);
    tabs_->addTab(QtTralex::tr("Universe 1"));
    connect(tabs_, &QTabBar::currentChanged, this, &QViewChannel::bindFaders);
    setMinimumHeight(10);
}

void QViewChannel::scrollToAddress(const CDmxAddr& address)
{
    // Universes and addresses count from 1, tabs and faders from 0: address 10 scrolls by nine
    // pitches.
    if (address.GetUniverse() == tabs_->currentIndex() + 1)
        scrollArea_->horizontalScrollBar()->setValue((address.GetAddress() - 1) * kPitch);
}

void QViewChannel::bindFaders(int universe)
{
    const QORVTimerLocker locker("QViewChannel::bindFaders ");
    CORVShow* show = theApp()->currentShow();
    // Patch channels are numbered through all universes: fader 0 of the second tab is channel 512.
    // Without a show the faders are unbound.
    for (int i = 0; i < kFaders; ++i)
        faders_[i]->setChannel(show ? show->GetPatchChannel(universe * kFaders + i) : nullptr);
}

void QViewChannel::OnUpdate()
{
    CORVShow* show = theApp()->currentShow();
    if (!show) return;
    // Removing and adding tabs changes the current index, at last to -1, and each change would
    // bind the faders.
    const QSignalBlocker blocker(tabs_);
    while (tabs_->count() > 0)
        tabs_->removeTab(tabs_->count() - 1);
    for (int i = 1; i <= show->GetNbUnivers(); ++i)
        tabs_->addTab(QtTralex::tr("Universe") + QString(" %1").arg(i));
    bindFaders(0);
}

void QViewChannel::updateView()
{
    const CORVShow* show = theApp()->currentShow();
    const int universe = tabs_->currentIndex();
    if (!show || universe < 0) return;
    const QScrollBar* bar = scrollArea_->horizontalScrollBar();
    const int first = bar->value() / kPitch;
    // One more for a fader cut off at the edge: scrolled by 3 pitches with room for 20, faders 3
    // to 23 are updated.
    const int end = qMin(first + bar->width() / kPitch + 1, kFaders);
    for (int i = first; i < end; ++i)
        faders_[i]->setValue(show->GetOutputValue(CDmxAddr(universe * kFaders + i + 1)));
}
