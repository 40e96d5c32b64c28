#pragma once

#include "engine/render/Texture.h"
#include "engine/render/gpu/Shaders.h"
#include "engine/render/gpu/View.h"

#include <cstdint>
#include <map>
#include <memory>
#include <span>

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

        uint32_t _seen = 0, _seenColor = 0, _seenDepth = 0; // by the cameras
        uint32_t _finished = 0, _finishedColor = 0;
    };

    /// Starts all black.
    void Begin(Target& target);
    void Paint(Target& target, const View& view);
    /// Behind this, only flat lists can follow. The material may be none.
    void Finish(Target& target, const Material* material);
    void PaintOver(Target& target, const std::vector<View::Flat>& flats);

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

    Program& ProgramFor(Shaders::Form form, const std::string& shader);
    void UseProgram(Program& program, const Material* material, const ShaderValues* overrides,
                    Texture* picture);
    uint32_t OnGpu(Texture& texture);
    const GpuMesh& OnGpu(const Mesh& mesh);
    void SetScene(const View& view);

    void PaintShadows(const View& view);
    void PaintMeshes(std::span<const View::Item> items, bool isShadow);
    void PaintInstances(const View::Item& item, size_t first, size_t count, bool isShadow);
    void PaintTransparent(const std::vector<View::Item>& items);
    void PaintWhole();
    void AddFlat(const View::Item& item);
    void PaintFlats();

    std::map<std::pair<Shaders::Form, std::string>, std::unique_ptr<Program>> _programs;
    std::unique_ptr<Texture> _white, _brush;
    uint32_t _scene = 0, _instances = 0, _flats = 0, _flatVertexBuffer = 0, _flatIndexBuffer = 0, _empty = 0;
    uint32_t _shadowTarget = 0, _shadowPicture = 0;

    // Filled and emptied within a frame; they keep their room.
    std::vector<Instance> _instanceValues;
    std::vector<FlatVertex> _flatVertices;
    std::vector<uint32_t> _flatIndices;
    std::vector<FlatBatch> _flatBatches;
    std::vector<Vector4> _numbers;
};
