// Tells whether a part of a library has changed: all that a library file keeps of it. What has the same content is the
// same once it is saved.
#pragma once

#include <QByteArray>

namespace zephora {

class CZFLChannel;
class CZFLMode;
struct FixtureProperties;

QByteArray modeContent(const CZFLMode& mode);
QByteArray channelContent(const CZFLChannel& channel);
QByteArray propertiesContent(const FixtureProperties& properties);

} // namespace zephora
