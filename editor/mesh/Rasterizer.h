// Draws meshes into a picture without a graphics card: a black ground, one white light, and a camera that looks down
// at the origin from (0, distance, -3 x distance).
#pragma once

#include "editor/mesh/Mesh.h"

class QMatrix4x4;

namespace zephora {

// `world` places the parts. A triangle that reaches behind the camera is left out.
QImage renderMeshes(const std::vector<Mesh>& parts, const QMatrix4x4& world, float distance, const QSize& size);

} // namespace zephora
