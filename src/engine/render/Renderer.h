#pragma once

#include "engine/object/Component.h"
#include "engine/render/DrawList.h"
#include "engine/render/Material.h"

#include <optional>

class Mesh;
class Sprite;
class View;

/// Base of all components that show something in the world, for every Camera (Camera.h) that looks there. What has
/// no component of its own is handed in through Drawing.h.
class Renderer : public Component {
public:
    /// Drawn one over the other; the plain look when there are none.
    std::vector<Ref<Material>> materials;
    /// Values for this renderer alone, in place of its materials'.
    ShaderValues overrides;
    /// Among see-through things a higher one is drawn later, whatever the distance.
    int sortingOrder = 0;
    /// Hides it without a change to what `enabled` says, for culling.
    bool renderingOff = false;

    /// Puts a private copy in place of the first material, once, and answers it.
    Material& OwnMaterial();
    /// The private one or the shared one; none for the plain look.
    const Material* MaterialAt(size_t index) const;

    /// The box around it in the world.
    Bounds bounds() const;
    /// Tells the box when the renderer can't know it, as for surfaces that a shader moves.
    void SetBounds(const Bounds& inWorld) { _bounds = inWorld; }
    void ResetBounds() { _bounds = {}; }

    /// Hands in what a camera is to draw.
    virtual void Draw(View& view) = 0;

    /// The enabled ones.
    static const std::vector<Renderer*>& all();

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual Bounds LocalBounds() const = 0;

private:
    std::optional<Bounds> _bounds;
    std::unique_ptr<Material> _ownMaterial; // in place of the first
    size_t _place = 0; // in the list of all
};

/// Shows a mesh.
class MeshRenderer : public Renderer {
public:
    Ref<Mesh> mesh;
    Color color; // over the mesh's own and the material's
    bool castsShadow = true;

    void Draw(View& view) override;

protected:
    Bounds LocalBounds() const override;
};

/// Shows a picture that stands in the world.
class SpriteRenderer : public Renderer {
public:
    Ref<Sprite> sprite;
    Color color;
    bool flipX = false;
    bool flipY = false;

    void Draw(View& view) override;

protected:
    Bounds LocalBounds() const override;

private:
    DrawList _list;
};

/// Shows a line through points. It always turns its flat side to the camera.
class LineRenderer : public Renderer {
public:
    std::vector<Vector3> points; // in the object's space
    bool isClosed = false;
    float width = 0.1f;
    float endWidth = -1; // the same as at the start when negative
    Color color;
    Color endColor{-1, 0, 0}; // likewise
    Ref<Texture> texture;     // once along the line

    void SetPoint(size_t index, Vector3 point);

    void Draw(View& view) override;

protected:
    Bounds LocalBounds() const override;

private:
    DrawList _list;
};
