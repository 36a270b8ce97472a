#pragma once

#include <ostream>

// A stream that discards everything written to it.
class VAK_NullOStream : public std::ostream
{
public:
    VAK_NullOStream() : std::ostream(nullptr) {}

    // Each thread has its own, since even a write that goes nowhere changes a stream's state. Usable until the very end
    // of the process.
    static VAK_NullOStream& instance();
};
