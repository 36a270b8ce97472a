/*
 * Lets the user tick which beams and channels play a curve. Each list has a twin, beams_ or
 * channels_, in the same order, so that a row number leads to the object. Ticks go to the layer
 * through the handlers; choices made elsewhere come back through updateFixtureBeams with the
 * signals blocked. When the patch changes, both lists are refilled and the remembered choices
 * ticked again.
 */
#include "scenebuilder/panels/effects/QWidgetCurveEffect.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/effects/EffectRegistries.h"
#include "scenebuilder/effects/curve/QEffectCurve.h"
#include "support/QtTralex.h"
#include "widgets/basic/QControlCheckableComboBox.h"
#include "widgets/pickers/QControlCurve.h"

#include <QLabel>
#include <QSet>

namespace {

// The rows of the list and the items have to correspond one to one, as the row is used as the
// index.
template <class Item>
QList<Item> checkedOf(const QControlCheckableComboBox& list, const QList<Item>& items)
{
    QList<Item> checked;
    for (const QModelIndex& index : list.checkedIndexes())
        checked.append(items.at(index.row()));
    return checked;
}

// Wanted items that are not in the list are passed over without a trace, so the caller has to
// remember them if they may return.
template <class Item>
void check(QControlCheckableComboBox& list, const QList<Item>& items, const QList<Item>& wanted)
{
    const QSet<Item> checked(wanted.begin(), wanted.end());
    QSet<int> rows;
    for (int row = 0; row < items.size(); ++row)
        if (checked.contains(items.at(row))) rows.insert(row);
    list.setCheckedRows(rows);
}

} // namespace

QWidgetCurveEffect::QWidgetCurveEffect(QWidget* parent)
    : QWidgetEffect(curveEffects(), parent), curve_(new QControlCurve),
      beamList_(addList("Fixture(s) which are playing the effect:")),
      channelList_(addList("Channel(s) which are playing the effect:"))
{
    setView(curve_);
    OnButtonGroupEffectsClicked(0);
    // The lists are filled before their signals are connected; otherwise filling them could run
    // the handlers on a half-built panel.
    fillFixtureList();
    fillChannelList();
    connect(beamList_, &QControlCheckableComboBox::checkedIndexesChanged, this,
            &QWidgetCurveEffect::OnFixtureCheckChanged);
    connect(channelList_, &QControlCheckableComboBox::checkedIndexesChanged, this,
            &QWidgetCurveEffect::OnChannelCheckChanged);
}

QControlCheckableComboBox* QWidgetCurveEffect::addList(const char* label)
{
    auto* list = new QControlCheckableComboBox;
    // A long name must not widen the panel.
    list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    addSetting(new QLabel(QtTralex::tr(label)));
    addSetting(list);
    return list;
}

void QWidgetCurveEffect::fillFixtureList()
{
    QStringList names;
    beams_.clear();
    beamList_->clear();
    for (const CORVFixture* fixture : theApp()->currentShow()->GetFixtures())
        beams_ += fixture->GetBeams();
    for (const CORVFixtureBeam* beam : qAsConst(beams_))
        names.append(beam->GetName());
    beamList_->addItems(names);
}

// Rows 0 to 3 stand for the channels common to all fixtures. After them, each fixture type is
// listed once, with the channels of its first beam: two fixtures of a type "Spot" with a channel
// "Pan" give the single row "Spo - Pan".
void QWidgetCurveEffect::fillChannelList()
{
    QStringList names{"All - Hue", "All - Saturation", "All - Brightness", "All - Dimmer"};
    channels_ = {CZFLChannel::HueChannel(), CZFLChannel::SaturationChannel(), CZFLChannel::BrightChannel(),
                 CZFLChannel::DimmerChannel()};
    QSet<const CZFLFixture*> listed;
    for (const CORVFixture* fixture : theApp()->currentShow()->GetFixtures()) {
        const CZFLFixture* type = fixture->GetZFLFixture();
        if (listed.contains(type)) continue;
        listed.insert(type);
        for (const CZFLChannel* channel : type->GetBeam(0).GetChannels()) {
            names.append(QString("%1 - %2").arg(type->GetName().left(3), channel->GetName()));
            channels_.append(channel);
        }
    }
    channelList_->clear();
    channelList_->addItems(names);
}

void QWidgetCurveEffect::fixturesChanged()
{
    {
        // Emptying the lists would otherwise count as unticking everything, and chosenChannels_
        // would be lost.
        const QSignalBlocker beamBlocker(beamList_);
        const QSignalBlocker channelBlocker(channelList_);
        fillFixtureList();
        fillChannelList();
        check(*channelList_, channels_, chosenChannels_);
    }
    // With the signals blocked, nobody has told the layer yet. It must also let go of the channels
    // that are no longer listed.
    playOnCheckedChannels();
    // Ticks the beams again: the base class plays on those that are left, and that calls
    // updateFixtureBeams.
    QWidgetEffect::fixturesChanged();
}

QList<const CZFLChannel*> QWidgetCurveEffect::checkedChannels() const
{
    return checkedOf(*channelList_, channels_);
}

void QWidgetCurveEffect::OnFixtureCheckChanged()
{
    // This ticks the same rows again, but with the signals blocked, so it does not come back here.
    setFixtureBeams(checkedOf(*beamList_, beams_));
    emit ListOfFixtureChanged(this);
}

void QWidgetCurveEffect::OnChannelCheckChanged()
{
    // Only a click by the user changes what is remembered; fixturesChanged merely reads it.
    chosenChannels_ = checkedChannels();
    playOnCheckedChannels();
}

void QWidgetCurveEffect::playOnCheckedChannels()
{
    const EffectLocker locker("QWidgetCurveEffect::playOnCheckedChannels ");
    layer()->channels = checkedChannels();
}

void QWidgetCurveEffect::effectChanged()
{
    curve_->setEffect(static_cast<const QEffectCurve*>(effect()));
}

void QWidgetCurveEffect::updateFixtureBeams()
{
    const QSignalBlocker blocker(beamList_);
    check(*beamList_, beams_, fixtureBeams());
}
