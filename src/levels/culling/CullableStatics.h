#pragma once

#include "engine/object/Component.h"
#include "levels/culling/ICullable.h"

class CullableAnimation;
class Renderer;

/// A part of a scene that never moves, hidden as a whole while its box is out of sight.
class BoundingVolume final : public ICullable {
public:
    BoundingVolume() = default;
    explicit BoundingVolume(std::vector<Ref<Renderer>> renderers) : _renderers(std::move(renderers)) {}

    /// Puts the box around its renderers, and around their shadows, which must not go before them.
    void Measure();

    Bounds bounds() const override { return _bounds; }
    bool IsVisible() const override { return _isVisible; }
    void SetVisible(bool visible) override;
    bool drawBelowWaterLine() const override { return _drawBelowWaterLine; }

private:
    friend struct Description<BoundingVolume>;

    std::vector<Ref<Renderer>> _renderers;
    std::vector<Ref<CullableAnimation>> _animations;
    bool _drawBelowWaterLine = false;

    Bounds _bounds;
    bool _isVisible = true;
    bool _isInitialised = false; // it was set once
};

/// A box that hides nothing, but tells others whether it is seen.
struct DummyVolume final : ICullable {
    Bounds bounds() const override { return box; }
    bool IsVisible() const override { return isVisible; }
    void SetVisible(bool visible) override { isVisible = visible; }
    bool drawBelowWaterLine() const override { return false; }

    Bounds box;
    bool isVisible = true;
};

/// Everything below it never moves: it is hidden part by part while nobody sees it. It divides itself unless its
/// volumes are authored.
class CullableStatics : public Component {
public:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<CullableStatics>;

    void Divide();
    void AddVolumes();

    int _maxLargeVolumes = 32; // of things that are large by themselves
    int _maxSmallVolumes = 64;
    std::vector<BoundingVolume> _volumes;
    DummyVolume _combinedVolume; // around them all, for what moves between them
    bool _isStarted = false;
};
