// The white space of all views, in one place, so that nothing jumps when the tab changes and small screens lose little.
#pragma once

#include <QMargins>

// Around a view. The splitter below has its own margin.
constexpr QMargins kViewMargins(6, 2, 6, 0);
// Inside its boxes. The tool bars at their tops bring room along.
constexpr QMargins kBoxMargins(5, 2, 5, 5);
