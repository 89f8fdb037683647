#pragma once

#include <deque>
#include <map>

#include "platform/desktop/gpu.h"
#include "platform/graphics/mesh.h"

namespace kv {

// The pieces of a mesh that are drawn in one go: of one bone and material slot and, in a landscape,
// of one patch of it. Its triangles are made when they are first shown at about that size.
class MeshChunk {
public:
    struct Triangles {
        gpu::Geometry geometry{3, 3, 3, 2, 4, 1};
        std::size_t count = 0;       // of indices
        std::size_t inkedCount = 0;  // the pieces with an outline come first
    };

    const Triangles& At(float pixelsPerUnit, float morph);
    void Add(const Mesh::Piece& piece, const Bounds& pieceBounds);

    int bone = 0, slot = 0;
    bool seeThrough = false;
    bool isLandscape = false;
    Bounds bounds;

private:
    void Build(Triangles& triangles, float pixelsPerUnit, float morph) const;

    std::vector<const Mesh::Piece*> pieces;
    std::map<std::pair<int, int>, Triangles> levels;
};

class MeshCache {
public:
    std::deque<MeshChunk>& ChunksOf(const Mesh& mesh);

private:
    std::map<const Mesh*, std::deque<MeshChunk>> meshes;
};

// Turns normals as `matrix` turns surfaces, but for their length.
Matrix NormalMatrix(const Matrix& matrix);
float LargestScale(const Matrix& matrix);

}  // namespace kv
