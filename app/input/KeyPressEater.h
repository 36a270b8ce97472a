// The application-wide key filter: keys go to the main window, where they play the show, unless somebody is typing or
// answering a dialog. Owned by the application object.
#pragma once

#include <QKeyEvent>
#include <QObject>
#include <QPointer>
#include <QSet>
#include <QTimer>
#include <QWidget>

#include <map>

class KeyPressEater : public QObject
{
public:
    explicit KeyPressEater(QObject* parent = nullptr);

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    // Whether the key is kept from the widget with the focus. Mostly the main window gets it instead.
    bool takePress(QKeyEvent& press, const QObject* focus);
    bool takeRelease(const QKeyEvent& release, const QObject* focus);
    bool isRepeat(const QKeyEvent& press);
    void deliverReleases();

    // The keys whose press went to the main window: their release goes there too, wherever the focus is by then.
    QSet<int> held_;
    // X tells of a key that repeats as released and pressed again in the same moment, and Qt doesn't always see that
    // the two belong together. So a release waits here a moment for its press.
    std::map<int, QKeyEvent> releases_;
    QTimer releaseTimer_;
    // The dialog that opened while a control was learning a key: a letter may still be meant for the control.
    QPointer<QWidget> unexpected_;
};
