// Tells whether a mode or a channel has changed: all that a library file keeps of it. What has the same content is the
// same once it is saved.
#pragma once

#include <QByteArray>

namespace zephora {

class CZFLChannel;
class CZFLMode;

QByteArray modeContent(const CZFLMode& mode);
QByteArray channelContent(const CZFLChannel& channel);

} // namespace zephora
