// The application-wide key filter: keys go to the main window, where they play the show, unless somebody is typing or
// answering a dialog. Owned by the application object.
#pragma once

#include <QObject>
#include <QSet>

class KeyPressEater : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    // The keys whose press went to the main window: their release goes there too, wherever the focus is by then.
    QSet<int> held_;
};
