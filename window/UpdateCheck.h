// Asks the updater, a program of its own beside this one, whether there is a newer version. The updater talks to the
// user and starts the installer; this program then ends. GUI thread, which waits for the updater while the lights go
// on.
#pragma once

class QWidget;

namespace UpdateCheck {

// At every start; shows no message, whatever the result.
void checkSilentUpdate();
// On the user's request; without an updater the user is told so.
void checkUpdate(QWidget* parent);

} // namespace UpdateCheck
