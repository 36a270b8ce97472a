// Names come from files: whatever they hold, a tool tip shows them as they are.
#pragma once

#include <QString>

QString plainToolTip(const QString& text);
