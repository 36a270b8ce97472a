// The Setup tab: the fixture library beside the patch of the show. Built by the main window before any show exists; GUI
// thread.
#pragma once

#include <QFrame>

class QLabel;

class QViewSetup : public QFrame
{
    Q_OBJECT

public:
    explicit QViewSetup(QWidget* parent = nullptr);

    // The tab has become current.
    void refreshPatch();

public slots:
    // The show has changed.
    void OnUpdate();

private:
    QLabel* summary_;
};
