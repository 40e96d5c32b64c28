#pragma once

#include "engine/assets/AuthoredNames.h"
#include "engine/navigation/NavigationAreas.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/object/Component.h"
#include "engine/object/Layers.h"

struct Ground;

/// Walkable ground of its own, baked from the colliders at and below its object. It may move: the ground is
/// carried along whenever `FollowTransform` is called.
class NavigationSurface : public Component {
public:
    NavigationSurface();
    ~NavigationSurface() override;

    /// Makes the ground anew from what is there now.
    void Bake();
    /// Takes ready-made ground instead; none takes the present one away.
    void SetMesh(NavigationMesh* mesh);
    NavigationMesh* mesh() const { return _mesh; }

    /// Brings the ground to where the object is; costs next to nothing while that stands still.
    void FollowTransform();

    /// What its ground is unless a NavigationArea says otherwise.
    int area() const { return _area; }

    /// Bakes into the file that `baked` names, unless that is up to date. False when there was a problem.
    bool WriteBaked(std::string& problem) const { return _baked.empty() || WriteBaked(_baked, problem); }
    /// The same into another file, for ground that may take its place.
    bool WriteBaked(const std::string& address, std::string& problem) const;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<NavigationSurface>;

    void Join(const Ground* before = nullptr);
    std::unique_ptr<Ground> Leave();
    void Place();
    AreaName areaName() const;
    void SetAreaName(const AreaName& name);
    void Check(FieldReader& reader) const;
    NavigationMesh::Solids Collect() const;
    void CollectFrom(const SceneObject& object, int area, const Matrix4& toLocal,
                     NavigationMesh::Solids& solids) const;

    int _area = NavigationAreas::walkable;
    std::string _baked; // address of ready-made ground; without one, Bake is called by somebody
    LayerMask _layers;  // whose colliders count
    NavigationMesh::Walker _walker;

    Ref<NavigationMesh> _mesh;
    std::unique_ptr<NavigationMesh> _own; // when it was baked here
    std::unique_ptr<Ground> _ground;      // while enabled
    uint32_t _seen = 0;                   // the version of the transform that it was placed by
};

/// Gives the colliders at and below its object another area; "Not Walkable" leaves it as an obstruction only.
class NavigationArea : public Component {
public:
    int area() const { return NavigationAreas::Named(_area); }

private:
    friend struct Description<NavigationArea>;

    AreaName _area = "Walkable";
};
