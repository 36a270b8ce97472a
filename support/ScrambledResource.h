// The plain byte shift under which pictures and 3D objects of the fixture library are stored: every byte of an ordinary
// file plus one constant.
#pragma once

#include <QByteArray>

constexpr unsigned char kResourceShift = 0x35;

void scrambleResource(QByteArray& data);
void unscrambleResource(QByteArray& data);
