// A tab widget whose pages slide and fade into each other. Only the picture takes its time: current index, current page
// and signals are those of any tab widget, at once. GUI thread.
#pragma once

#include "widgets/basic/PageSlide.h"

#include <QTabWidget>

class QAnimateTabWidget : public QTabWidget
{
    Q_OBJECT

public:
    explicit QAnimateTabWidget(QWidget* parent = nullptr);

protected:
    // The page may be deleted next.
    void tabRemoved(int) override { slide_.finish(); }

private:
    void slideToCurrent();

    PageSlide slide_;
    QPointer<QWidget> shown_;
};
