// Tells this user's desktop that the editor opens ".zfl2" and ".zfl" files: a desktop entry, a MIME type and an icon.
// Failures are not reported.
#pragma once

namespace zephora {

// False removes the three files. Files that are already right are left alone.
void RegisterShellFileTypesDde(bool registerTypes);

} // namespace zephora
