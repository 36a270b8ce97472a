// The universes of the patch as tabs, the last of them a "+" that adds one. A drag that hovers over a universe switches
// to it, so that fixtures can be carried there. GUI thread.
#pragma once

#include <QTabBar>

class QTabBarPatch : public QTabBar
{
    Q_OBJECT

public:
    explicit QTabBarPatch(QWidget* parent = nullptr);

    // Makes the tabs anew and shows the universe `current`, all without a signal. Every universe but the first can be
    // closed.
    void setUniverses(int count, int current, bool canGrow);
    bool isAddTab(int index) const { return index == addTab_; }

protected:
    QSize tabSizeHint(int index) const override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    int addTab_ = -1;
};
