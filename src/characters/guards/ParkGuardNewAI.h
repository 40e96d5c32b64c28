#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"

class CharacterAnimation;
class CharacterMoverNavmesh;
class FieldOfView;
class IPark;
class OrvanelAIController;
class PlayerCharacter;
class Sprite;
class SpriteRenderer;
struct NParkReset;

/// A guard's body, as his mind and his park know it: where he may go, what he sees, and the icon over his head.
/// He belongs to the park above him, and begins anew with it.
class ParkGuardNewAI : public Component, public IOrvanelBehaviour {
public:
    OrvanelAIController* ai() const { return _ai; }
    CharacterMoverNavmesh* mover() const { return _mover; }
    CharacterAnimation* anim() const { return _anim; }
    FieldOfView* fov() const { return _fov; }
    IPark* park() const { return _park; }

    bool isChasingPlayer() const;
    bool CanSeePlayer(const PlayerCharacter& player) const;

    /// Back to where he stood at first, to begin his day anew.
    void ResetGuard();
    /// Without an icon he shows none. Sleepers have it in another place.
    void SetStateSprite(Sprite* icon, bool sleepBlob);
    void SetFovEnabled(bool enabled);

    /// Guards stay in their park.
    bool IsLegalTargetPosition(Vector3 position) const;
    /// False, and nothing changes, where he may not go.
    bool TryMoverSetTarget(Vector3 position);

    Routine ManualAwake() override;

private:
    friend struct Description<ParkGuardNewAI>;

    void OnParkReset(NParkReset& message);

    Ref<OrvanelAIController> _ai;
    Ref<CharacterMoverNavmesh> _mover;
    Ref<CharacterAnimation> _anim;
    Ref<FieldOfView> _fov;
    Ref<SceneObject> _stateBlob; // holds the icon
    Ref<SceneObject> _blobPosition;
    Ref<SceneObject> _blobSleepPosition;
    Ref<SpriteRenderer> _stateIcon;

    Ref<IPark> _park;
    Vector3 _initialPosition{0};
    Quaternion _initialRotation = Math::identity;
};
