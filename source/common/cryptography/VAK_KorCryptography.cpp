/*
 * Passes class names to VAK_Object, a virtual base that the most derived class initialises.
 */
#include "cryptography/VAK_KorCryptography.h"

VAK_KorCryptography::VAK_KorCryptography() : VAK_Object("VAK_KorCryptography") {}

VAK_KorSimpleCryptography::VAK_KorSimpleCryptography() : VAK_Object("VAK_KorSimpleCryptography") {}
