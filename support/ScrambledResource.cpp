/*
 * Shifts each byte in place and wraps modulo 256: with 0x35, 0xF0 becomes 0x25 and back.
 */
#include "support/ScrambledResource.h"

void scrambleResource(QByteArray& data)
{
    for (char& byte : data)
        byte = static_cast<char>(static_cast<unsigned char>(byte) + kResourceShift);
}

void unscrambleResource(QByteArray& data)
{
    for (char& byte : data)
        byte = static_cast<char>(static_cast<unsigned char>(byte) - kResourceShift);
}
