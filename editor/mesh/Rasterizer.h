// Draws meshes into a picture without a graphics card: a black ground, one white light, and a camera that looks down
// at the origin from (0, distance, -3 x distance).
#pragma once

#include "editor/mesh/Mesh.h"

#include <atomic>

class QMatrix4x4;

namespace zephora {

// `world` places the parts. A triangle that reaches behind the camera is left out. A picture that is cancelled, from
// another thread, stays unfinished.
QImage renderMeshes(const std::vector<Mesh>& parts, const QMatrix4x4& world, float distance, const QSize& size,
                    const std::atomic<bool>& isCancelled = false);

} // namespace zephora
