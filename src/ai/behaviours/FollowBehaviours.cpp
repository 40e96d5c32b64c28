/*
 * Walks up to somebody and is complete on arrival. Aim() clears the completion, picks the target
 * and tells by its result whether there is one; position() looks the target's place up anew at
 * each call, so one that moves is followed to where it is now. OnHitTarget() sets the completion
 * that ends the walk.
 */
#include "ai/behaviours/FollowPlayerBehaviour.h"
#include "ai/minds/MindPage.h"
#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"

// Going to, or after, somebody. Both end when they have come near; who shall go on following makes the state lead to
// itself.

class FollowBehaviour : public WalkingBehaviour {
public:
    Vector3 position() const override { return _target ? _target->transform().position() : _targetPosition; }
    float followDistance() const override { return _followDistance; }

    bool isComplete() const override { return _isComplete; }
    void OnHitTarget(CharacterMover&) override { _isComplete = true; }

private:
    friend struct Description<FollowBehaviour>;

    bool Aim(IAIEvent* triggeredEvent) override
    {
        _isComplete = false;
        Object *event = ObjectOf(triggeredEvent), *provider = ObjectOf(_targetProvider.get());
        return _prioritizeEventTarget ? SetTarget(event) || SetTarget(provider)
                                      : SetTarget(provider) || SetTarget(event);
    }

    bool SetTarget(Object* source)
    {
        // A source may offer a moving target, a place or both; position() prefers the target. A
        // null source passes neither cast, so it clears what was set before and gives false, which
        // lets Aim() go on to the other source.
        auto* moving = dynamic_cast<ITargetProvider*>(source);
        auto* place = dynamic_cast<IPositionProvider*>(source);
        _target = moving ? &moving->target().object() : nullptr;
        _targetPosition = place ? place->position() : Math::zero;
        return place;
    }

    float _followDistance = 1;
    Ref<IPositionProvider> _targetProvider;
    bool _prioritizeEventTarget = false; // what made it follow, if that has a place

    Ref<SceneObject> _target;
    Vector3 _targetPosition{0};
    bool _isComplete = false;
};
COMPONENT(FollowBehaviour)
    .field("followDistance", &FollowBehaviour::_followDistance)
    .field("targetProvider", &FollowBehaviour::_targetProvider)
    .field("prioritizeEventTarget", &FollowBehaviour::_prioritizeEventTarget);

bool FollowPlayerBehaviour::Aim(IAIEvent*)
{
    _isComplete = false;
    _target = FindHero();
    return _target;
}

Vector3 FollowPlayerBehaviour::position() const
{
    // Without a hero the answer is its own place, so it gives no one a reason to walk off.
    return _target ? _target->mover()->position() : transform().position();
}

COMPONENT(FollowPlayerBehaviour).field("followDistance", &FollowPlayerBehaviour::_followDistance);

static const MindWords words[] = {
    {"follows whoever it was", "FollowBehaviour", {{"prioritizeEventTarget", true}}},
    {"follows the hero", "FollowPlayerBehaviour"},
};
