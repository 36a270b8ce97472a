// Stands in for the main window: refreshes the views of a test as that would.
#pragma once

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "tests/widgets/StandInWindow.h"

#include <functional>

class ViewWindow : public StandInWindow
{
public:
    explicit ViewWindow(int currentTab) { tab = currentTab; }
    ~ViewWindow() override { theApp()->replaceShow(nullptr); }

    // One playback tick, and what the window shows of it.
    void tick()
    {
        const QORVTimerLocker locker("ViewWindow::tick");
        theApp()->currentShow()->SetMode(tab);
        theApp()->currentShow()->Process();
        if (onTick) onTick();
    }

    void refreshAll() override { refreshView(); }
    void refreshView() override
    {
        if (onUpdate) onUpdate();
    }

    std::function<void()> onTick;
    std::function<void()> onUpdate;
};
