/*
 * Shows the output levels of one universe at a time, chosen by a tab. While the window is visible
 * a timer copies the values of the chosen universe from the show's output buffer under the
 * playback lock, then hands the copy to the level display. The tabs follow the show's number of
 * universes.
 */
#include "window/QDialogDmxOut.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "Core/show/ShowHost.h"
#include "runtime/VAK_DmxSecurisedBuffer.h"
#include "support/QtTralex.h"
#include "support/dialogs/WindowPlacement.h"
#include "widgets/faders/QControlDmxOut.h"

#include <QShowEvent>
#include <QTabBar>
#include <QVBoxLayout>

namespace {

// In milliseconds, about 30 refreshes a second.
constexpr int kRefreshInterval = 33;

// Null before the first show.
const CORVShow* currentShow()
{
    return ShowHost::instance() ? ShowHost::instance()->currentShow() : nullptr;
}

} // namespace

QDialogDmxOut::QDialogDmxOut(QWidget* parent)
    : QDialog(parent, Qt::Tool), tabs_(new QTabBar(this)), levels_(new QControlDmxOut(this))
{
    setWindowTitle(QtTralex::tr("Dmx output"));
    tabs_->setObjectName("tabSlider");
    tabs_->setExpanding(false);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(tabs_);
    layout->addWidget(levels_, 1);
    // At the smallest size, which is the first one, the cells fill the display to its edges.
    layout->setContentsMargins(15, 9, 15, 9);
    // The 30 are the two side margins of 15. Of the 50, the margins above and below take 18, which
    // leaves 32 for the tabs and the gap under them.
    setMinimumSize(levels_->minimumSize() + QSize(30, 50));
}

void QDialogDmxOut::showEvent(QShowEvent* event)
{
    QDialog::showEvent(event);
    // Coming back from the task bar changes nothing.
    if (!event->spontaneous()) {
        showUniverses(currentShow() ? currentShow()->GetNbUnivers() : 0);
        keepOnScreen(*this);
    }
    // Also needed after a spontaneous show, since hideEvent stopped the timer.
    refresh_.start(kRefreshInterval, Qt::PreciseTimer, this);
}

void QDialogDmxOut::hideEvent(QHideEvent* event)
{
    refresh_.stop();
    QDialog::hideEvent(event);
}

void QDialogDmxOut::showUniverses(int count)
{
    // Tabs go from the end, so the chosen one stays chosen while its universe exists.
    while (tabs_->count() > count)
        tabs_->removeTab(tabs_->count() - 1);
    while (tabs_->count() < count)
        tabs_->addTab(QString("%1 %2").arg(QtTralex::tr("Universe")).arg(tabs_->count() + 1));
}

void QDialogDmxOut::timerEvent(QTimerEvent* event)
{
    if (event->timerId() != refresh_.timerId()) {
        QDialog::timerEvent(event);
        return;
    }
    QControlDmxOut::Levels levels;
    int universes = 0;
    {
        // In one piece, so that it never mixes two ticks.
        const QORVTimerLocker locker("QDialogDmxOut::timerEvent ");
        // Without a show or a buffer for this tab the last levels stay on display.
        const auto* buffer = currentShow() ? currentShow()->GetOutputBuffer(tabs_->currentIndex()) : nullptr;
        if (!buffer) return;
        buffer->getValues(levels.data(), unsigned(levels.size()));
        universes = currentShow()->GetNbUnivers();
    }
    // The widgets are updated after the lock is released, so their work does not hold up playback.
    showUniverses(universes);
    levels_->setLevels(levels);
}
