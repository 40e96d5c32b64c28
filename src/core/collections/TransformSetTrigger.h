#pragma once

#include "core/collections/DisableNotifier.h"

/// A trigger volume that knows the objects of the colliders inside it, but never those that carry it.
class TransformSetTrigger : public Component {
public:
    Event<SceneObject&> OnAdd;
    Event<SceneObject&> OnRemove;

    std::vector<SceneObject*> elements() const;
    virtual int count() const { return int(elements().size()); }

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    virtual bool ignoreParents() const { return true; }
    /// Which colliders count.
    virtual bool FilterTrigger(Collider&) { return true; }

private:
    void OnDisabled(DisableNotifier& notifier) { Remove(notifier.object()); }
    void Remove(SceneObject& object);

    std::vector<Ref<SceneObject>> _objects;
};
