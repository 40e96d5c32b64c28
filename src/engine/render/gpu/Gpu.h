#pragma once

#include "engine/render/Drawing.h"
#include "engine/render/Texture.h"
#include "engine/render/gpu/Shaders.h"
#include "engine/render/gpu/View.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <utility>

class Material;
struct GpuMesh;

/// The graphics device. No other file speaks to it.
class Gpu {
public:
    /// None when this machine can't draw; that is logged.
    static Gpu* Use();

    /// A picture that is being painted.
    class Target {
    public:
        Target(int width, int height);
        ~Target();
        Target(const Target&) = delete;

        const int width, height;

    private:
        friend class Gpu;

        void MakeAdditional();

        uint32_t _seen = 0, _seenColor = 0, _seenDepth = 0; // by the cameras
        uint32_t _additional = 0, _additionalColor = 0;     // made when something is drawn there
        bool _hasAdditional = false;                        // in this picture
        uint32_t _finished = 0, _finishedColor = 0;
    };

    /// Starts all black.
    void Begin(Target& target);
    void Paint(Target& target, const View& view);
    /// Behind this, only flat lists can follow. The material may be none.
    void Finish(Target& target, const Material* material);
    void PaintOver(Target& target, const std::vector<View::Flat>& flats);

    /// Since it was last asked.
    Drawing::Cost TakeCost() { return std::exchange(_cost, {}); }

    void Read(Target& target, Texture& into);
    void Show(Target& target); // in the window

    /// The thing has changed or goes.
    static void Forget(const Texture& texture);
    static void Forget(const Mesh& mesh);

    Gpu();
    ~Gpu();

private:
    struct Program;
    struct FlatVertex;
    struct FlatBatch;
    struct Instance;
    struct MeshVertex;

    Program& ProgramFor(Shaders::Form form, const std::string& shader);
    void UseProgram(Program& program, const Material* material, const ShaderValues* overrides,
                    Texture* picture);
    uint32_t OnGpu(Texture& texture);
    const GpuMesh& OnGpu(const Mesh& mesh);
    void SetScene(const View& view);

    void PaintShadows(const View& view);
    void PaintMeshes(std::span<const View::Item> items, bool isShadow);
    void Gather(const View::Item& item, bool isShadow);
    void PaintGathered(bool isShadow);
    void UseMeshProgram(const View::Item& item, bool isShadow);
    void PaintInstances(const View::Item& item, size_t first, size_t count, bool isShadow);
    void PaintTransparent(const std::vector<View::Item>& items);
    void PaintAdditional(Target& target, const View& view);
    void PaintPale();
    void PaintWhole();
    void Count(int64_t corners);
    void AddFlat(const View::Item& item);
    std::optional<Rect> PlaceInAtlas(const DrawList::Part& part, const FlatBatch& batch,
                                     std::span<const DrawList::Vertex> vertices) const;
    void PaintFlats();

    std::map<std::pair<Shaders::Form, std::string>, std::unique_ptr<Program>> _programs;
    std::unique_ptr<Texture> _white, _clear, _brush, _atlas;
    std::optional<Rect> _whiteInAtlas;
    uint32_t _scene = 0, _instances = 0, _flats = 0, _flatVertexBuffer = 0, _flatIndexBuffer = 0, _empty = 0;
    uint32_t _gathered = 0, _gatheredVertexBuffer = 0, _gatheredCornerBuffer = 0;
    uint32_t _shadowTarget = 0, _shadowPicture = 0;

    // Filled and emptied within a frame; they keep their room.
    std::vector<View::Item> _pale;
    std::vector<Instance> _instanceValues;
    std::vector<MeshVertex> _gatheredVertices;
    std::vector<uint32_t> _gatheredCorners;
    std::vector<FlatVertex> _flatVertices;
    std::vector<uint32_t> _flatIndices;
    std::vector<FlatBatch> _flatBatches;
    std::vector<Vector4> _numbers;
    Drawing::Cost _cost;
};
