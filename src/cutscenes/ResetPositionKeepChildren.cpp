#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"

/// Goes back to where it stood when the level began, while what hangs on it stays where it is.
struct ResetPositionKeepChildren : Component, ITriggerEffect, IOrvanelBehaviour {
    struct Pose {
        SceneObject* child;
        Vector3 position;
        Quaternion rotation;
    };

    Routine ManualAwake() override
    {
        _origPosition = transform().position();
        _origRotation = transform().rotation();
        _children.assign(object().children().begin(), object().children().end());
        co_return;
    }

    void Trigger() override
    {
        if (_reparentChildren)
            for (const Ref<SceneObject>& each : _children)
                if (each)
                    each->SetParent(&object());

        std::vector<Pose> poses;
        for (SceneObject* each : object().children())
            poses.push_back({each, each->transform().position(), each->transform().rotation()});
        transform().SetPose(_origPosition, _origRotation);
        for (const Pose& each : poses)
            if (_setChildrenLocalPosition)
                each.child->transform().SetLocalPosition(_childPosition);
            else
                each.child->transform().SetPose(each.position, each.rotation);
    }

    bool _setChildrenLocalPosition = false; // instead: they all go to `_childPosition` below it
    Vector3 _childPosition{0};
    bool _reparentChildren = false; // those it had when the level began come back to it first

    Vector3 _origPosition{0};
    Quaternion _origRotation = Math::identity;
    std::vector<Ref<SceneObject>> _children;
};

COMPONENT(ResetPositionKeepChildren)
    .field("setChildrenLocalPosition", &ResetPositionKeepChildren::_setChildrenLocalPosition)
    .field("childPosition", &ResetPositionKeepChildren::_childPosition)
    .field("reparentChildren", &ResetPositionKeepChildren::_reparentChildren);
