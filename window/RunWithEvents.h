#pragma once

#include <QEventLoop>

#include <functional>

// Does the work on another thread and returns when it is done. The windows stay alive meanwhile.
void runWithEvents(const std::function<void()>& work, QEventLoop::ProcessEventsFlags flags = QEventLoop::AllEvents);
