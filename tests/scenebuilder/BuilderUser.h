// Works a scene builder as its user does, by the texts of its buttons and lists. For tests and benchmarks.
#pragma once

#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "scenebuilder/QView2D.h"
#include "scenebuilder/panels/effects/EffectsPage.h"
#include "scenebuilder/panels/effects/QWidgetEffect.h"
#include "scenebuilder/plan/QGraphicsView2D.h"
#include "scenebuilder/plan/QViewItemBox.h"
#include "scenebuilder/plan/QViewItemFixture.h"
#include "scenebuilder/plan/QViewItemFixtureBeam.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "widgets/basic/QControlCheckableComboBox.h"
#include "widgets/basic/QControlTimeEditor.h"
#include "widgets/faders/QControlSliderParameter.h"

#include <QAbstractAnimation>
#include <QAction>
#include <QLabel>
#include <QMouseEvent>
#include <QTabWidget>
#include <QToolButton>

// Looks its widgets up anew on each call and keeps only the builder pointer, which a derived class
// or the caller has to set before using the methods that are not static. The static ones need just
// a current show.
class BuilderUser
{
public:
    // Not deleted here; whoever creates the builder also deletes it.
    QView2D* builder = nullptr;

    static CORVShow& show() { return *theApp()->currentShow(); }
    static CORVFixture& fixture(int index) { return *show().GetFixtureByIndex(index); }
    static CORVFixtureBeam& beam(int fixtureIndex) { return *fixture(fixtureIndex).GetFirstBeam(); }

    QGraphicsView2D& view() const { return *builder->findChild<QGraphicsView2D*>(); }
    QViewScene2D& plan() const { return *view().plan(); }
    // Found by object name, as is the next one. Renaming either widget leaves a null pointer to be
    // followed.
    QTabWidget& categories() const { return *builder->findChild<QTabWidget*>("tabPreset"); }
    QTabWidget& pages() const { return *builder->findChild<QTabWidget*>("small"); }

    // The text has to match exactly, and the first match is taken. A missing action ends the
    // program with a message.
    QAction& action(const QString& text) const
    {
        return *find<QAction>(*builder, [&](const QAction* each) { return each->text() == text; });
    }
    void trigger(const QString& text) const { action(text).trigger(); }

    // Takes every animation to its end.
    void settle() const
    {
        // Ending one animation or handling its events may start another, so this is done three
        // times.
        for (int round = 0; round < 3; ++round) {
            QCoreApplication::processEvents();
            QList<QAbstractAnimation*> animations = builder->findChildren<QAbstractAnimation*>();
            // The fixture items' animations are gathered from the items themselves, in addition to
            // those found below the builder.
            for (const QViewItemFixture* item : plan().fixtureItems())
                animations += item->findChildren<QAbstractAnimation*>();
            // An animation inside a group is moved by its group, so only free ones and the groups
            // themselves are set to their end.
            for (QAbstractAnimation* animation : animations)
                if (!animation->group() && animation->state() == animation->Running)
                    animation->setCurrentTime(animation->duration());
        }
    }

    // --- The plan; points are the plan's own ---
    static QPointF centreOf(int fixtureIndex) { return fixture(fixtureIndex).GetPosition() + QPointF(25, 25); }

    // `meanwhile` comes before the last movement.
    void dragOnPlan(const QList<QPointF>& way, Qt::MouseButton button = Qt::LeftButton,
                    Qt::KeyboardModifiers modifiers = {}, const std::function<void()>& meanwhile = {}) const
    {
        // Points are turned into pixels anew for each event, so a view that scrolls or zooms
        // during the drag is still hit at the right place. Events go to the viewport, where a
        // graphics view receives its mouse input.
        const auto send = [&](QEvent::Type type, const QPointF& point) {
            const QPoint at = view().mapFromScene(point);
            // As in Qt's own events, a movement is caused by no button but reports the one held
            // down, and a release names its button but reports none held.
            QMouseEvent event(type, at, view().viewport()->mapToGlobal(at),
                              type == QEvent::MouseMove ? Qt::NoButton : button,
                              type == QEvent::MouseButtonRelease ? Qt::NoButton : button, modifiers);
            QCoreApplication::sendEvent(view().viewport(), &event);
        };
        // The way needs at least one point; with a single one this is a click.
        send(QEvent::MouseButtonPress, way.first());
        for (const QPointF& point : way.mid(1))
            send(QEvent::MouseMove, point);
        // The button is still down when `meanwhile` runs. The movement after it goes 10 beyond the
        // last point in both directions, and the release comes back to that point.
        if (meanwhile) {
            meanwhile();
            send(QEvent::MouseMove, way.last() + QPointF(10, 10));
        }
        send(QEvent::MouseButtonRelease, way.last());
    }

    // Moves the pointer without a button.
    void hover(const QPointF& point) const
    {
        const QPoint at = view().mapFromScene(point);
        // No button is given as cause or as held, which sets this apart from a drag.
        QMouseEvent event(QEvent::MouseMove, at, view().viewport()->mapToGlobal(at), Qt::NoButton, Qt::NoButton, {});
        QCoreApplication::sendEvent(view().viewport(), &event);
    }

    // The selected beams' fixtures, by their place in the show.
    std::vector<int> selected() const
    {
        // One entry for each selected beam, in the order of the selection, so a fixture with two
        // selected beams appears twice.
        std::vector<int> indexes;
        for (const CORVFixtureBeam* each : plan().selection())
            indexes.push_back(show().GetFixtures().indexOf(each->GetFixture()));
        return indexes;
    }

    // --- Effects ---
    QWidgetEffect& addEffect(const QString& kind) const
    {
        // The page is switched first, then the action named after the effect adds its panel. The
        // new panel is taken to be the last among the builder's children.
        pages().setCurrentIndex(1);
        trigger(kind);
        return *builder->findChildren<QWidgetEffect*>().last();
    }

    // On all fixtures.
    QWidgetEffect& addCurve(const QString& channel) const
    {
        // The effect is added before the fixtures are selected, and the channel is ticked last.
        // The channel text must be one that the list offers.
        QWidgetEffect& panel = addEffect("Curve effect");
        trigger("Select all fixtures");
        QControlCheckableComboBox* channels = panel.findChildren<QControlCheckableComboBox*>().last();
        channels->setItemCheckState(channels->findText(channel), Qt::Checked);
        return panel;
    }

    // `generator` is the tool tip of its button, and `area` is in the plan's own units.
    QWidgetEffect& addMatrix(const QString& generator, const QRectF& area) const
    {
        QWidgetEffect& panel = addEffect("Color matrix effects");
        find<QToolButton>(panel, [&](const QToolButton* each) { return each->toolTip() == generator; })->click();
        plan().boxes().last()->setPos(area.topLeft());
        // The box takes its size multiplied by the view's scale: at a scale of 0.5, a width of 200
        // is passed as 100. The position above is passed unscaled.
        plan().boxes().last()->setSize(area.width() * view().scale(), area.height() * view().scale());
        builder->updateView();
        return panel;
    }

    // A slider is recognised by the text of the first label inside it, so every slider within the
    // widget needs a label.
    static void setSlider(const QWidget& within, const QString& name, int value)
    {
        find<QControlSliderParameter>(within, [&](const QWidget* each) {
            return each->findChild<QLabel*>()->text() == name;
        })->setValue(value);
    }

    void setDuration(int ticks) const
    {
        auto* editor = builder->findChild<QControlTimeEditor*>();
        editor->setTime(ORVTime(ticks));
        // The signal is sent by hand, as if the user had entered the time, so whatever is
        // connected to it receives the new duration.
        emit editor->timeChanged(editor->time());
    }

private:
    // Searches all levels below the parent and returns the first object that matches. It does not
    // return null: qFatal ends the program, so callers follow the result unchecked.
    template <class Object, class Matches>
    static Object* find(const QObject& parent, Matches matches)
    {
        for (Object* each : parent.findChildren<Object*>())
            if (matches(each)) return each;
        qFatal("The scene builder has no such %s", Object::staticMetaObject.className());
    }
};
