// The white space of all views, in one place, so that nothing jumps when the tab changes and small screens lose little.
#pragma once

#include <QMargins>

// Around a view. The splitter below gives room itself.
constexpr QMargins kViewMargins(9, 9, 9, 3);
// Inside its boxes. The tool bars at their tops bring room along.
constexpr QMargins kBoxMargins(10, 3, 10, 10);
