// Explains the results of the library check on one channel to the user.
#pragma once

#include "editor/model/ChannelErrorType.h"
#include "editor/model/ChannelType.h"

#include <QVector>

namespace zephora {

// A title and a recommendation for each error; "No error" if there is none.
QString checkReport(ChannelType type, const QVector<ChannelErrorType>& errors);

} // namespace zephora
