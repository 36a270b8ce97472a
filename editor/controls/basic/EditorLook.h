// The editor's style: the main program's white theme, artwork/editor/style.css on top, and quick tool tips.
#pragma once

namespace zephora {

// Call it before the first window is made. Further calls do nothing.
void applyEditorLook();

} // namespace zephora
