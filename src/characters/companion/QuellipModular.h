#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "engine/object/Layers.h"

class BaseCharacterAnimation;
class CharacterMoverNavmesh;

/// Knows where one could hide: the things of some layers that are inside its volume.
class QuellipSpotDettector : public ComponentSetTrigger<Component> {
protected:
    using ComponentSetTrigger::Filter;
    bool Filter(Collider& other) const override { return layerMask.Has(other.object().layer()); }

private:
    friend struct Description<QuellipSpotDettector>;

    LayerMask layerMask;
};

/// A simpler companion, with a mind on a page like other creatures'. It says "walks with the hero", "runs into hiding"
/// and "stays hidden" there.
class QuellipModular : public Component {
public:
    CharacterMoverNavmesh& mover() const { return *_mover; }
    bool isOnScreen() const;
    void SetVisible(bool isVisible);
    /// Behind the nearest thing that the hero is farther from, or else the nearest at all; where it stands when nobody
    /// would see it vanish there. False when there is no such place.
    bool TryFindHideSpot(Vector3& target) const;

private:
    friend struct Description<QuellipModular>;

    Ref<CharacterMoverNavmesh> _mover;
    Ref<BaseCharacterAnimation> _anim;
    Ref<SceneObject> _visuals;
    Ref<QuellipSpotDettector> _spotDettector;
};
