#pragma once

#include <deque>
#include <map>

#include "platform/desktop/gpu.h"
#include "platform/desktop/sieve.h"
#include "platform/desktop/workshop.h"
#include "platform/graphics/mesh.h"

namespace kv {

// The pieces of a mesh that are drawn in one go: of one bone and material slot and, in a landscape,
// of one patch of it. Its triangles are made when they are first shown at about that size.
class MeshChunk {
public:
    struct Vertex {
        Vector3 position, normal, outward;
        Vector2 uv;
        Color color;
        float glow;
    };
    struct Tessellation {
        std::vector<Vertex> vertices;
        std::vector<std::uint32_t> indices;
        std::size_t inkedCount = 0;  // of indices; the pieces with an outline come first
        Sieve::Form form;
    };
    struct Triangles {
        explicit Triangles(const Tessellation& tessellation);
        std::size_t Bytes() const;

        gpu::Geometry geometry{3, 3, 3, 2, 4, 1};
        Sieve::Form form;
        std::vector<std::uint32_t> indices;
        std::size_t inkedCount;
    };

    // If it is shown `solid`, what lies deep inside another piece is left out.
    const Triangles& At(float pixelsPerUnit, float morph, bool solid, Workshop& workshop);
    void Add(const Mesh::Piece& piece, const Bounds& pieceBounds);
    std::size_t ForgetUnseenSince(int frame);

    int bone = 0, slot = 0;
    bool seeThrough = false;
    bool isLandscape = false;
    Bounds bounds;

private:
    Tessellation Tessellate(float pixelsPerUnit, float morph, bool solid) const;

    std::vector<const Mesh::Piece*> pieces;
    bool morphs = false;
    std::map<std::pair<int, bool>, Sizes<Triangles, Tessellation>> forms;  // by morph step, and whether solid
};

class MeshCache {
public:
    std::deque<MeshChunk>& ChunksOf(const Mesh& mesh);
    std::size_t ForgetUnseenSince(int frame);  // answers with the bytes that are still kept

private:
    std::map<const Mesh*, std::deque<MeshChunk>> meshes;
};

// Turns normals as `matrix` turns surfaces, but for their length.
Matrix NormalMatrix(const Matrix& matrix);
float LargestScale(const Matrix& matrix);

}  // namespace kv
