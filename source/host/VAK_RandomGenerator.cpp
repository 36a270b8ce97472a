#include "host/VAK_RandomGenerator.h"

#include "runtime/VAK_Error.h"

#include <cerrno>

#include <sys/random.h>

VAK_RandomGenerator::VAK_RandomGenerator() : VAK_Object("VAK_RandomGenerator") {}

VAK_RandomGenerator& VAK_RandomGenerator::instance()
{
    static auto* generator = new VAK_RandomGenerator; // outlives every static object that may still draw
    return *generator;
}

bool VAK_RandomGenerator::generate(void* buffer, std::size_t length)
{
    auto* at = static_cast<unsigned char*>(buffer);
    while (length > 0) {
        const ssize_t drawn = getrandom(at, length, 0);
        if (drawn < 0) {
            if (errno == EINTR) continue;
            setSystemError(-1);
            return false;
        }
        at += drawn;
        length -= static_cast<std::size_t>(drawn);
    }
    return true;
}
