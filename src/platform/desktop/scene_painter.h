#pragma once

#include "platform/desktop/effect_painter.h"
#include "platform/desktop/image_painter.h"
#include "platform/desktop/mesh_painter.h"
#include "platform/desktop/sky_painter.h"
#include "platform/desktop/text_painter.h"
#include "platform/graphics/sky.h"
#include "platform/interface/draw_list.h"

namespace kv {

// Draws the running scene: shadows, solid things, the sky, what can be seen through, and over all of
// it the interface. It needs a current OpenGL context and must not outlive the run.
class ScenePainter {
public:
    ScenePainter();

    // How edges are smoothed: by several samples a pixel, or by a filter over the finished world.
    enum class Edges { SAMPLED, FILTERED };
    static Edges AffordableEdges() { return gpu::IsSoftware() ? Edges::FILTERED : Edges::SAMPLED; }

    // Answers the picture, at the size of the Screen. A filtered world may be drawn smaller and enlarged.
    const gpu::Target& Paint(Edges edges, float worldScale = 1.f);
    const gpu::Target& PaintInterfaceAlone();

private:
    // Something that is drawn from back to front: a chunk of a mesh, or a flat effect.
    struct Layer {
        int order;
        float depth;
        const MeshItem* item;
        const Renderer* effect;
    };

    void Gather(const Object& object);
    void CollectMeshes(const Renderer& renderer, float opacity);
    void DrawSolids(const View& view);
    void DrawLayers(const View& view);
    
    void DrawWorld(const gpu::Target& target, float detail);
    void DrawInterface();
    void DrawEntry(const DrawList::Entry& entry, const View& view);
    void DrawInInterface(const Renderer& renderer, float opacity, const View& view);

    SpriteCache sprites;
    FlatBatch batch;
    MeshPainter meshPainter{sprites};
    SkyPainter skyPainter{batch, sprites};
    EffectPainter effectPainter{batch, sprites};
    ImagePainter imagePainter{batch, sprites};
    TextPainter textPainter{batch};
    Filter smooth{Filter::Kind::SMOOTH_EDGES};
    std::optional<gpu::Target> picture, sampled, unfiltered;
    const Sky plainSky{};

    std::vector<MeshItem> items;
    std::vector<const Renderer*> effects;
    std::vector<Layer> layers;
    std::vector<DrawList::Entry> entries;
    const Light* lamp = nullptr;
    bool depthIsStale = false;  // in the interface: something flat has been drawn over the last mesh
};

}  // namespace kv
