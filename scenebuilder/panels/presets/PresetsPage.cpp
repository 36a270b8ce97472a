/*
 * Builds a scrolling page of pickers that suits one type of fixture, or fixtures in general when
 * the type is null, and links it to them both ways. Outwards, the pickers' signals are passed on
 * as the page's own; inwards, showValues() sets the pickers from a beam's live values. controls_
 * holds the pickers in display order, and the other methods loop over it. While no beam is shown,
 * a press is first announced by touched(), so that a listener can call showValues() in time.
 */
#include "scenebuilder/panels/presets/PresetsPage.h"

#include "Core/library/CZFLFixture.h"
#include "Core/patch/CORVFixture.h"
#include "scenebuilder/panels/presets/QControlPresetsDimmer.h"
#include "widgets/basic/QFlowLayout.h"
#include "widgets/pickers/QControlColorWheel.h"
#include "widgets/pickers/QControlPanTilt.h"

#include <QEvent>

#include <algorithm>

namespace {

constexpr int kRadius = 80;

// The live level sits at the fixture's address plus the channel's index: address 100 and index 4
// give 104. Without a fixture, or where its mode lacks the channel, the ring is left with no
// preset.
void showPreset(QControlPresets& ring, const CORVFixture* fixture)
{
    const CZFLChannel* channel = ring.presetOwner();
    if (!fixture || !fixture->GetZFLFixture()->ModeHasChannel(channel)) return ring.selectPreset(nullptr, 0);
    const CDmxAddr address = fixture->GetAddress() + channel->GetIndex();
    ring.selectPreset(fixture->GetCurrentPreset(address), fixture->GetDmxValue(address));
}

} // namespace

PresetsPage::PresetsPage(CZFLFixture* type) : type_(type)
{
    auto* page = new QWidget;
    page->setObjectName("presetsView");
    setWidgetResizable(true);
    // Has to come before fillPresetsPage(), which builds the pickers on widget().
    setWidget(page);

    // controls_ must be complete before the layout loop, since addPresets() may still put a ring
    // in front.
    fillPresetsPage();
    auto* layout = new QFlowLayout(page);
    for (QControlPopup* control : qAsConst(controls_)) {
        layout->addWidget(control);
        control->showNow();
        control->installEventFilter(this);
    }
}

void PresetsPage::fillPresetsPage()
{
    if (!type_) addDimmer();
    if (!type_ || type_->BeamHasPanTilt(0)) addPanTilt();
    if (!type_ || type_->BeamHasColor(0)) addColorWheel();
    for (int i = 0; type_ && i < type_->GetNbChannel(); ++i)
        addPresets(type_->GetChannel(i));
}

void PresetsPage::addDimmer()
{
    auto* ring = new QControlPresetsDimmer(widget(), kRadius);
    connect(ring, &QControlPresetsDimmer::dimmerChanging, this, &PresetsPage::dimmerChanging);
    connect(ring, &QControlPresetsDimmer::dimmerChanged, this, &PresetsPage::dimmerChanged);
    controls_.append(ring);
}

void PresetsPage::addPanTilt()
{
    const bool isHead = type_ && type_->GetType() == CZFLFixture::Head;
    auto* pad = new QControlPanTilt(widget(), kRadius, isHead);
    if (isHead) pad->setPanRange(type_->GetProperties().panAmplitude);
    // The picker gets a pointer into the type itself, so the type must stay alive for as long as
    // the picker may use it.
    if (type_) pad->setLearnMessage(&type_->GetPanTiltShortcut());
    connect(pad, &QControlPanTilt::positionChanging, this, &PresetsPage::panTiltChanging);
    connect(pad, &QControlPanTilt::positionChanged, this, &PresetsPage::panTiltChanged);
    controls_.append(pad);
}

void PresetsPage::addColorWheel()
{
    auto* wheel = new QControlColorWheel(widget(), kRadius, true);
    if (type_) wheel->setLearnMessage(&type_->GetColorShortcut());
    connect(wheel, &QControlColorWheel::colorChanging, this, &PresetsPage::colorChanging);
    connect(wheel, &QControlColorWheel::colorChanged, this, &PresetsPage::colorChanged);
    connect(wheel, &QControlColorWheel::colorsTried, this, &PresetsPage::colorsTried);
    connect(wheel, &QControlColorWheel::colorsDropped, this, &PresetsPage::colorsDropped);
    controls_.append(wheel);
}

void PresetsPage::addPresets(CZFLChannel* channel)
{
    if (channel->GetNbPreset() == 0 || channel->IsFine()) return;
    auto* ring = new QControlPresets(widget(), channel, kRadius);
    for (int i = 0; i < channel->GetNbPreset(); ++i)
        ring->addPreset(channel->GetPreset(i), channel->GetPreset(i)->dmxDefault);
    connect(ring, &QControlPresets::presetChanging, this, &PresetsPage::presetChanging);
    connect(ring, &QControlPresets::presetChanged, this, &PresetsPage::presetChanged);
    // Dimmer channels go to the front, others to the end. Of two dimmer channels, the later one
    // comes first.
    controls_.insert(channel->GetType() == CZFLChannel::Dimmer ? 0 : controls_.size(), ring);
}

void PresetsPage::setRangeMode(bool on)
{
    for (QControlPopup* control : qAsConst(controls_))
        control->setRangeMode(on);
}

bool PresetsPage::eventFilter(QObject* watched, QEvent* event)
{
    // Qt sends the second press of a double click as MouseButtonDblClick, so both count.
    const bool isPress = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick;
    // The filter runs before the picker gets the event, so a directly connected slot can fill in
    // the values first. Once showValues() has had a beam, isCleared_ is false and presses pass
    // without the signal.
    if (isPress && isCleared_) emit touched();
    return QScrollArea::eventFilter(watched, event);
}

bool PresetsPage::isInHand() const
{
    return std::any_of(controls_.begin(), controls_.end(), [](const QControlPopup* each) { return each->isInHand(); });
}

void PresetsPage::endGesture()
{
    for (QControlPopup* control : qAsConst(controls_))
        control->endGesture();
}

void PresetsPage::showValues(const CORVFixtureBeam* beam)
{
    isCleared_ = !beam;
    for (QControlPopup* control : qAsConst(controls_)) {
        // Needs a beam as well: without one, a dimmer ring goes on to the tests below, where a
        // QControlPresets is cleared.
        if (auto* dimmer = qobject_cast<QControlPresetsDimmer*>(control); dimmer && beam)
            dimmer->setDimmerValue(beam->GetDimmer());
        else if (auto* ring = qobject_cast<QControlPresets*>(control))
            showPreset(*ring, beam ? beam->GetFixture() : nullptr);
        else if (auto* pad = qobject_cast<QControlPanTilt*>(control))
            pad->setPositions(beam ? beam->GetPanTilt() : QPoint(), {-1, -1});
        else if (auto* wheel = qobject_cast<QControlColorWheel*>(control))
            wheel->setColor(beam ? beam->GetSeenColor() : QColor());
    }
}
