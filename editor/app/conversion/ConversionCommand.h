// The folder conversion as the user meets it: direction, folders and options are asked for, the splash screen shows
// while it runs, and a message ends it.
#pragma once

class CLivery;
class QWidget;

namespace zephora {

void runFolderConversion(QWidget* parent, const CLivery& oem);

} // namespace zephora
