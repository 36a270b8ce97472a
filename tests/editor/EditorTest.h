// What a test of the editor's controls needs: the theme, a context with the catalogues that ship, an empty document in
// its view, and a mouse that behaves like a real one.
#pragma once

#include "editor/app/CZephoraView.h"
#include "editor/context/EditorContext.h"
#include "editor/controls/basic/EditorLook.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/Words.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPointer>

#include <gtest/gtest.h>

namespace zephora {

// Sends events as Qt does: to the widget under the pointer or, while a button is held, to the one that was pressed.
// Points are in the coordinates of the widget that is named, and may lie outside it.
class TestMouse
{
public:
    void moveTo(QWidget& widget, const QPoint& point)
    {
        window_ = widget.window();
        position_ = widget.mapToGlobal(point);
        send(QEvent::MouseMove, Qt::NoButton);
    }
    void press(Qt::MouseButton button = Qt::LeftButton, QEvent::Type type = QEvent::MouseButtonPress)
    {
        pressed_ = receiver();
        held_ |= button;
        send(type, button);
    }
    void release(Qt::MouseButton button = Qt::LeftButton)
    {
        held_.setFlag(button, false);
        send(QEvent::MouseButtonRelease, button);
        if (!held_) pressed_ = nullptr;
    }

    void click(QWidget& widget, const QPoint& point, Qt::MouseButton button = Qt::LeftButton)
    {
        moveTo(widget, point);
        press(button);
        release(button);
    }
    void doubleClick(QWidget& widget, const QPoint& point)
    {
        click(widget, point);
        press(Qt::LeftButton, QEvent::MouseButtonDblClick);
        release();
    }
    void drag(QWidget& source, const QPoint& from, QWidget& target, const QPoint& to)
    {
        moveTo(source, from);
        press();
        moveTo(source, from + QPoint(1, 1));
        moveTo(target, to - QPoint(1, 1));
        moveTo(target, to);
        release();
    }
    // Positive is away from the user.
    void turnWheel(QWidget& widget, const QPoint& point, int notches)
    {
        moveTo(widget, point);
        QWidget* target = receiver();
        QWheelEvent event(target->mapFromGlobal(position_), position_, {}, {0, notches * 120}, held_, modifiers,
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(target, &event);
    }

    Qt::KeyboardModifiers modifiers;

private:
    QWidget* receiver() const
    {
        if (pressed_ || !window_) return pressed_;
        QWidget* child = window_->childAt(window_->mapFromGlobal(position_));
        return child ? child : window_.data();
    }
    void send(QEvent::Type type, Qt::MouseButton button)
    {
        QWidget* target = receiver();
        if (!target) return;
        QMouseEvent event(type, target->mapFromGlobal(position_), position_, button, held_, modifiers);
        QApplication::sendEvent(target, &event);
    }

    QPointer<QWidget> window_;
    QPointer<QWidget> pressed_;
    QPoint position_;
    Qt::MouseButtons held_;
};

// A context without a document, for dialogs and single controls.
class ContextTest : public testing::Test
{
protected:
    ContextTest()
    {
        applyEditorLook();
        context.catalogues.buildPresetCatalogues();
        context.catalogues.colorManufacturers = loadColorFilters(applicationFolder()).colorManufacturers;
    }
    ~ContextTest() override { setCurrentLanguage(0); }

    EditorContext context;
    TestMouse mouse;
};

// The same with the active view of an empty document, 1280 x 900. To work on a fixture type, fill document.library and
// call view.reloadDocument().
class EditorTest : public ContextTest
{
protected:
    EditorTest()
    {
        context.setActiveView(&view);
        view.resize(1280, 900);
        view.show();
        view.reloadDocument();
    }

    DocumentBase document;
    CZephoraView view{context, document};
};

} // namespace zephora
