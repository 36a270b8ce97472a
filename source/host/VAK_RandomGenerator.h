#pragma once

#include "runtime/VAK_Object.h"

#include <cstddef>

// The operating system's cryptographic random numbers, for keys and nonces. One for the process; callable from any
// thread.
class VAK_RandomGenerator : public VAK_Object
{
public:
    static VAK_RandomGenerator& instance();

    // Fills the buffer; false with the error recorded when the system refuses. There is no weaker source to fall back
    // on.
    bool generate(void* buffer, std::size_t length);

private:
    VAK_RandomGenerator();
};
