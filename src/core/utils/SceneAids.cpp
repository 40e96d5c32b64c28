#include "engine/object/Describe.h"
#include "engine/run/Log.h"

// Small things that scenes are built with. Code never asks for these components, so they have no header.

/// A placeholder: there for makers, and gone as soon as the scene is played.
struct DestroyOnPlay : Component {
    void OnCreate() override { DestroyNow(&object()); }
};
COMPONENT(DestroyOnPlay);

/// Rebuilds a structure of empty objects below itself.
struct Reparenter : Component {
    /// Each target gives way, in the list, to a new object of the same name below this one.
    void GenerateStructure()
    {
        for (Ref<SceneObject>& each : _targetParents)
            if (each)
                each = &SceneObject::Create(each->name(), &object());
    }

    /// The list becomes what is directly below this object.
    void ReGatherStructure()
    {
        const auto& children = object().children();
        _targetParents.assign(children.begin(), children.end());
    }

    std::vector<Ref<SceneObject>> _targetParents;
};
COMPONENT(Reparenter)
    .field("targetParents", &Reparenter::_targetParents)
    .call("GenerateStructure", &Reparenter::GenerateStructure)
    .call("ReGatherStructure", &Reparenter::ReGatherStructure);

/// Lets the game be heard on phones that are switched to silence. Only some systems ask for it.
struct IgnoreMuteSwitch : Component {
    void SetIgnore() { Log::Info("Is setting ignore mute switch on iOS"); }
};
COMPONENT(IgnoreMuteSwitch).call("SetIgnore", &IgnoreMuteSwitch::SetIgnore);
