// One picture of the library editor's 3D preview, for an object of 5,000 faces, may take 5 ms.
#include "editor/mesh/Rasterizer.h"

#include <QMatrix4x4>

#include <benchmark/benchmark.h>

#include <cmath>

namespace zephora {
namespace {

// A sphere of radius 50 from 50 rings of 50 quads, each cut in two: 50 × 50 × 2 = 5,000 triangles.
// At either pole one triangle of every pair shrinks to almost nothing, but it still counts as a
// face.
Mesh ball()
{
    constexpr int kSteps = 50;
    const auto vertex = [](int ring, int step) {
        // Runs from 0 at the top pole to pi at the bottom one; ring 25 is the equator.
        const double down = M_PI * ring / kSteps;
        const double around = 2 * M_PI * step / kSteps;
        const QVector3D normal(std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around));
        return Mesh::Vertex{normal * 50, normal, {}};
    };
    Mesh mesh;
    mesh.materials.emplace_back();
    for (int ring = 0; ring < kSteps; ++ring) {
        for (int step = 0; step < kSteps; ++step) {
            mesh.triangles.push_back({{vertex(ring, step), vertex(ring, step + 1), vertex(ring + 1, step + 1)}});
            mesh.triangles.push_back({{vertex(ring, step), vertex(ring + 1, step + 1), vertex(ring + 1, step)}});
        }
    }
    return mesh;
}

void ObjectPreviewFrame(benchmark::State& state)
{
    const std::vector<Mesh> parts = {ball()};
    QMatrix4x4 world;
    for (auto _ : state) {
        // The rotation adds up over the iterations, so the time is an average over many views; 120
        // frames make a full turn.
        world.rotate(3, 0, 1, 0);
        benchmark::DoNotOptimize(renderMeshes(parts, world, 100, {320, 280}));
    }
}
BENCHMARK(ObjectPreviewFrame)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace zephora
