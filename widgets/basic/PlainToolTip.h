// Names come from files, so a tool tip shows them as plain text.
#pragma once

#include <QString>

QString plainToolTip(const QString& text);
