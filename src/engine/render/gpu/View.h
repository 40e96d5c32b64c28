#pragma once

#include "engine/render/DrawList.h"
#include "engine/render/gpu/Frustum.h"

#include <vector>

class Camera;
class Mesh;
class Renderer;
class ShaderValues;

/// What one camera sees in one frame, sorted and ready to be drawn.
class View {
public:
    /// A mesh or a list. All that it points at stays until the frame's end.
    struct Item {
        const Mesh* mesh = nullptr;
        const DrawList* list = nullptr;
        const Matrix4* toWorld = nullptr;
        const Material* material = nullptr; // the plain one when none
        const ShaderValues* overrides = nullptr;
        Color tint;
        int layer = 0; // of paint on the same mesh
        bool isMirrored = false;
        bool isBare = false; // a mesh in nothing but its own colours and the tint
        bool isHazy = true;  // pales with the distance
        int sortingOrder = 0;
        float distance = 0; // the farthest is drawn first
    };

    /// A list that was handed in for this frame.
    struct Flat {
        const DrawList* list;
        Matrix4 toWorld;
        int layer;
        int sortingOrder;
    };

    /// Looks for what the camera sees, and tells those that want to know before they are drawn.
    void Gather(Camera& camera, float aspect, const std::vector<Flat>& flats);

    // For renderers that are asked to draw.
    void Add(const Mesh& mesh, const Renderer& renderer, Color color, bool castsShadow);
    void Add(const DrawList& list, const Renderer& renderer);
    void Add(const DrawList& list, const Renderer& renderer, const Matrix4& toWorld);

    const Camera* camera = nullptr;
    Vector3 eye{0};
    Matrix4 toClip{1};
    Matrix4 toShadow{1}; // into the clip space of the sun's own picture
    bool hasShadows = false;

    std::vector<Item> solid;       // equal ones side by side, unless the camera wants the nearest first
    std::vector<Item> transparent; // the last goes on top
    std::vector<Item> shadows;     // what stands in the sun's way, equal ones side by side

    // What is also drawn into the additional buffer, in the same order.
    std::vector<Item> additionalSolid;
    std::vector<Item> additional;

private:
    struct Candidate {
        Renderer* renderer;
        bool isSeen;
        bool isInSun; // may throw a shadow into the picture
        bool isSmall; // in the picture: nobody sees all of its corners
    };

    void AimShadows();
    void AddTransparent(Item item);

    std::vector<Candidate> _candidates;
    Candidate _current{};
};
