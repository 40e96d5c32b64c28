#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

/// Several objects that a camera keeps in view as one: its object stands in their midst, and a camera follows
/// that.
class TargetGroup : public Component {
public:
    struct Member {
        Ref<SceneObject> target; // none leaves the place free
        float weight = 1;        // how much it draws the midst towards it
        float radius = 0.5f;
    };

    std::vector<Member> members;

    /// Moves to the midst of those that exist.
    void Gather();
    bool empty() const;
    /// Half the size of the space that they take, seen in a direction.
    Vector3 ExtentsSeen(Quaternion rotation) const;

    void OnLateUpdate() override { Gather(); }
};
