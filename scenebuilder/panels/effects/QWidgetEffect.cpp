/*
 * Holds what all effect panels share: the effect with its layer, the generator buttons and the
 * parameter sliders. A click on a button makes a new effect, swaps it into the layer, lets the
 * derived panel follow through effectChanged and rebuilds the sliders. Derived constructors have
 * to call setView before they choose the first generator, and until then effect() is null. Changes
 * to the layer are made under EffectLocker.
 */
#include "scenebuilder/panels/effects/QWidgetEffect.h"

#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/plan/BuilderToolBar.h"
#include "support/QtTralex.h"
#include "widgets/faders/QControlSliderParameter.h"

#include <QButtonGroup>
#include <QGroupBox>
#include <QPointer>
#include <QToolButton>
#include <QVBoxLayout>

// No generator is chosen here, because effectChanged is pure virtual and the derived part does not
// exist yet.
QWidgetEffect::QWidgetEffect(const EffectRegistry& registry, QWidget* parent)
    : QWidget(parent), registry_(registry), generators_(new QButtonGroup(this)), layout_(new QVBoxLayout(this)),
      parameters_(new QGroupBox), parametersLayout_(new QVBoxLayout(parameters_))
{
    parametersLayout_->setSpacing(5);
    layout_->setContentsMargins(0, 0, 0, 0);
    layout_->addWidget(createButtons());
    layout_->addWidget(parameters_);
}

QWidget* QWidgetEffect::createButtons()
{
    auto* row = new QWidget;
    row->setObjectName("transparent");
    auto* rowLayout = new QHBoxLayout(row);
    rowLayout->setContentsMargins(0, 0, 0, 0);
    rowLayout->setSpacing(0);
    for (const EffectEntry& entry : registry_) {
        auto* button = new QToolButton;
        button->setIcon(QIcon(entry.icon));
        button->setIconSize(BuilderToolBar::iconSizeForScreen(32));
        button->setToolTip(QtTralex::tr(entry.name));
        button->setCheckable(true);
        // True for the first button only, as the group is still empty then. The ids count up from
        // 0 and so serve as indexes into registry_.
        button->setChecked(generators_->buttons().isEmpty());
        generators_->addButton(button, generators_->buttons().size());
        rowLayout->addWidget(button);
    }
    rowLayout->addStretch();
    connect(generators_, &QButtonGroup::idClicked, this, &QWidgetEffect::OnButtonGroupEffectsClicked);
    return row;
}

void QWidgetEffect::addSetting(QWidget* widget)
{
    // Each setting goes directly above the parameters, so several appear in the order of the
    // calls.
    layout_->insertWidget(layout_->indexOf(parameters_), widget);
}

void QWidgetEffect::setView(QWidget* view, Qt::Alignment alignment)
{
    view_ = view;
    parametersLayout_->insertWidget(0, view, 0, alignment);
}

void QWidgetEffect::setFixtureBeams(const QList<CORVFixtureBeam*>& beams)
{
    const EffectLocker locker("QWidgetEffect::setFixtureBeams ");
    // Only a real choice is remembered here. playOn alone, as used for beams under a box or after
    // a change of the patch, leaves chosen_ as it was.
    chosen_ = CORVFixtureGroup();
    for (const CORVFixtureBeam* beam : beams)
        chosen_.AddBeam(beam);
    playOn(beams);
}

void QWidgetEffect::fixturesChanged()
{
    const EffectLocker locker("QWidgetEffect::fixturesChanged ");
    playOn(chosen_.GetBeams());
}

void QWidgetEffect::playOn(const QList<CORVFixtureBeam*>& beams)
{
    layer_.beams = beams;
    updateFixtureBeams();
}

void QWidgetEffect::OnButtonGroupEffectsClicked(int id)
{
    // Another click on the chosen one would lose its settings. A movie has none, and may get another file.
    if (effect() && id == generator_ && !effect()->parameters().empty()) return;

    // Without the locks: the movie asks for its file and reads it, and the panel may be gone by then.
    const QPointer<QWidgetEffect> self(this);
    std::unique_ptr<QEffect> other;
    {
        const QORVTimerUnlocker unlocker;
        other = registry_[id].factory();
    }
    // The panel was deleted while the factory ran, so no member may be touched any more.
    if (!self) return;
    if (!other) {
        // The click has already checked the new button; the old effect stays, so its button is
        // checked again.
        generators_->button(generator_)->setChecked(true);
        return;
    }
    generator_ = id;
    // The very first effect has no predecessor and keeps its own period for now.
    if (effect()) other->setPeriod(effect()->period());
    {
        const EffectLocker locker("QWidgetEffect::OnButtonGroupEffectsClicked ");
        // After the swap, other holds the old effect until the end of the function. The views can
        // thus change over in effectChanged before it is destroyed, and that happens outside the
        // lock.
        layer_.effect.swap(other);
        effectChanged();
    }
    showParameters();
}

void QWidgetEffect::showParameters()
{
    // A movie is named after its file.
    parameters_->setTitle(QtTralex::tr(effect()->name()).replace('&', "&&"));
    qDeleteAll(std::exchange(sliders_, {}));
    for (const EffectParameter& parameter : effect()->parameters()) {
        auto* slider = new QControlSliderParameter;
        slider->setText(QtTralex::tr(parameter.name));
        slider->setMinimum(parameter.minimum);
        slider->setMaximum(parameter.maximum);
        slider->setValue(static_cast<int>(parameter.value));
        // Connected after setValue, so the initial value does not come back as a change. The
        // number is taken before the slider is appended: the first gets 0, which is also the index
        // of its parameter.
        connect(slider, &QControlSliderParameter::valueChanged, this,
                [this, number = sliders_.size()] { OnSliderEffectChanged(number); });
        sliders_.append(slider);
        parametersLayout_->addWidget(slider);
    }
}

void QWidgetEffect::OnSliderEffectChanged(int number)
{
    const EffectLocker locker("QWidgetEffect::OnSliderEffectChanged ");
    effect()->setParameter(number, sliders_[number]->value());
    // The view draws the effect, whose shape may depend on the parameter.
    view_->update();
}
