/*
 * Lets helpers that follow a tune take fixed places at a heavy object so that it can be pushed,
 * and saves who holds a place. HelperGrabMover asks the spot whether enough are there, has it take
 * them on a grab and passes its own speed on to them. The spot hands each helper a HelperPosition,
 * which first steers the mover as its target and, on arrival, takes over its position. The number
 * of active helpers ties this together: it picks the next place and tells whether all are filled.
 */
#include "characters/creatures/Helpers.h"

#include "ai/DettectionZones.h"
#include "ai/TuneFollower.h"
#include "core/save/ISaveDataContainer.h"
#include "core/spawn/SpawnManager.h"
#include "engine/object/Describe.h"
#include "interactables/grabbing/GrabMover.h"
#include "levels/LevelManager.h"
#include "levels/spawning/MovingSpawnable.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

COMPONENT(HelperPosition);

COMPONENT(Helper)
    .needs("mover", &Helper::_mover)
    .needs("follower", &Helper::_follower)
    .field("spawnController", &Helper::_spawnController)
    .field("distanceCollideChecker", &Helper::_distanceCollideChecker);

COMPONENT(HelperSpot2)
    .field("helperPositions", &HelperSpot2::_helperPositions)
    .field("animationBool", &HelperSpot2::_animationBool)
    .field("autoGrabHelpers", &HelperSpot2::_autoGrabHelpers)
    .field("runToPosition", &HelperSpot2::_runToPosition)
    .field("activateObjects", &HelperSpot2::_activateObjects);

static void SetState(const CharacterMover& mover, const AnimationParameter& state)
{
    if (!state.empty() && mover.anim())
        mover.anim()->SetState(state, true);
}

// ---- A place ----

Vector3 HelperPosition::position() const
{
    return runToTarget.value_or(transform().position());
}

void HelperPosition::OnHitTarget(CharacterMover& mover)
{
    if (mover.anim())
        mover.anim()->SetTrigger("jump");
    SetState(mover, animationBool);
    // The place stops being a target and now sets the position itself, so GetNewPosition covers
    // the way from the shared meeting point to the helper's own place.
    mover.RemoveTargetOverrider(this);
    mover.SetPositionOverrider(this);
}

Vector3 HelperPosition::GetNewPosition(Vector3 oldPosition, Vector2, float delta, float& speed,
                                       Vector3& forward)
{
    speed = _moveSpeed;
    forward = transform().forward();
    // Here delta itself is the largest step in units, while _moveSpeed is only reported back. The
    // transform is read at each call, so the helper keeps heading for a place that moves.
    return Math::MoveTowards(oldPosition, transform().position(), delta);
}

// ---- A helper ----

Spawnable* Helper::spawnable() const
{
    return Get<Spawnable>();
}

void Helper::SetHelperPosition(HelperPosition& position, bool stopChunkUpdating, bool snapToPosition,
                               const AnimationParameter& animationBool, std::optional<Vector3> runToTarget)
{
    _follower->StopFollow();
    _follower->DisableReactor();
    // Both are set before the mover gets the place, because position() and OnHitTarget read them.
    position.animationBool = animationBool;
    position.runToTarget = runToTarget;
    if (snapToPosition) {
        _mover->SetPosition(position.position(), position.transform().rotation(), true);
        _mover->SetPositionOverrider(&position);
        // Snapping does not go through OnHitTarget, so the state is set here, and without a jump.
        SetState(*_mover, animationBool);
    } else {
        _mover->SetTargetOverrider(&position);
    }
    if (_distanceCollideChecker)
        _distanceCollideChecker->SetActive(false);
    if (stopChunkUpdating && _spawnController)
        _spawnController->updateChunk = false;
}

// ---- Where they gather ----

Routine HelperSpot2::ManualAwake()
{
    ShowWhetherFilled();
    co_return;
}

// A spot with no places counts as filled, so its objects are switched on.
void HelperSpot2::ShowWhetherFilled()
{
    for (const Ref<SceneObject>& each : _activateObjects)
        if (each)
            each->SetActive(allPositionsFilled());
}

// With three places, three loose helpers inside are enough before a grab, and three held ones are
// enough after it. When helpers are grabbed automatically, only the held ones count.
bool HelperSpot2::isSatisfied() const
{
    // Those it holds belong to its body, and are inside no longer.
    return allPositionsFilled() || (!_autoGrabHelpers && size_t(count()) >= _helperPositions.size());
}

Vector3 HelperSpot2::runToPosition() const
{
    // Without a meeting point of its own the spot uses the first place, and failing that its own
    // position.
    const SceneObject* place = _runToPosition;
    if (!place && !_helperPositions.empty() && _helperPositions[0])
        place = &_helperPositions[0]->object();
    return place ? place->transform().position() : transform().position();
}

void HelperSpot2::SetHelperSpeed(float speed)
{
    for (const Ref<HelperPosition>& each : _helperPositions)
        if (each)
            each->SetMoveSpeed(speed);
}

void HelperSpot2::OnAddInternal(Helper& helper, Collider&)
{
    if (_autoGrabHelpers)
        GrabHelper(helper);
}

void HelperSpot2::GrabHelper(Helper& helper)
{
    // The first check keeps the index below in range, the second keeps one helper from taking two
    // places.
    if (allPositionsFilled() || std::count(_activeHelpers.begin(), _activeHelpers.end(), &helper))
        return;
    // The number already held is the index of the next place: with two held, the third helper goes
    // to index 2. So this has to come before the helper is added to the list.
    if (HelperPosition* position = _helperPositions[_activeHelpers.size()])
        helper.SetHelperPosition(*position, true, false, _animationBool, runToPosition());
    _activeHelpers.emplace_back(&helper);
    // Looked up while the helper still has its old parent, as its scene may be another one under
    // the spot.
    ISaveDataContainer* container = LevelManager::GetSaveDataContainer(helper.object().scene());
    if (Spawnable* spawnable = helper.spawnable(); spawnable && container)
        container->RemoveSpawnable(*spawnable); // the spot saves it from now on
    helper.object().SetParent(&object());
}

void HelperSpot2::GrabHelpers()
{
    if (allPositionsFilled())
        return;
    for (Helper* each : elements())
        GrabHelper(*each);
    if (allPositionsFilled())
        ShowWhetherFilled();
}

// ---- What is saved ----

void HelperSpot2::Save(SaveData& data)
{
    Json helpers = Json::Array();
    for (const Ref<Helper>& each : _activeHelpers) {
        const Spawnable* spawnable = each ? each->spawnable() : nullptr;
        // Skipped helpers leave no gap, and the order alone decides the place on loading. If the
        // second of three is gone, the third is saved second and comes back at the second place.
        if (!spawnable)
            continue;
        Json helper = Json::Object();
        helper.Set("spawnableID", spawnable->spawnableID());
        helper.Set("identifier", spawnable->identifier());
        helpers.Add(helper);
    }
    data.SetJsonNode("Helpers", helpers);
}

void HelperSpot2::Load(const SaveData& data)
{
    // The list is emptied before anything is restored, because restored helpers are appended and
    // old entries would count as filled places.
    for (const Ref<Helper>& each : std::exchange(_activeHelpers, {}))
        if (Spawnable* spawnable = each ? each->spawnable() : nullptr)
            SpawnManager::Despawn(*spawnable);
    const Json helpers = data.GetJsonNode("Helpers");
    // Saved helpers beyond the number of places are dropped: five saved for three places restore
    // at most three.
    for (size_t i = 0; i < std::min(helpers.size(), _helperPositions.size()); ++i)
        if (_helperPositions[i])
            Restore(helpers.At(i), *_helperPositions[i]);
    ShowWhetherFilled();
}

void HelperSpot2::Restore(const Json& saved, HelperPosition& position)
{
    Spawnable* spawnable = SpawnManager::Spawn(saved["spawnableID"].AsText(), position.transform().position(),
                                               Math::identity, "", &object());
    auto* helper = spawnable ? spawnable->Get<Helper>() : nullptr;
    if (!helper)
        return;
    // The new object takes over the saved identifier, so the next save writes the same one again.
    spawnable->SetIdentifier(saved["identifier"].AsText());
    // No run target is passed, so position() gives the place itself and the helper snaps right
    // onto it.
    helper->SetHelperPosition(position, true, true, _animationBool);
    _activeHelpers.emplace_back(helper);
}

/// Notices helpers who come.
struct CreepDettectionZone : BaseDettectionZone<Helper> {
    friend struct Description<CreepDettectionZone>;
};
COMPONENT(CreepDettectionZone)
    .field("requiredCount", &CreepDettectionZone::_requiredCount)
    .field("effects", &CreepDettectionZone::_effects);

// ---- What they help with ----

/// Something so heavy that the hero needs helpers to push it.
struct HelperGrabMover : GrabMover {
    bool CanInteract(IInteractor& interactor) override
    {
        return _helperSpot->isSatisfied() && GrabMover::CanInteract(interactor);
    }

    void OnGrab(IInteractor& interactor) override
    {
        GrabMover::OnGrab(interactor);
        _helperSpot->GrabHelpers();
    }

    bool OnRelease(IInteractor& interactor, bool force) override
    {
        // When the base refuses to let go, the helpers keep their speed, as the push is still on.
        if (!GrabMover::OnRelease(interactor, force))
            return false;
        if (_helperSpot)
            _helperSpot->SetHelperSpeed(0);
        return true;
    }

    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override
    {
        // The base goes first because it can change speed through the reference; the places then
        // report that value to the movers of their helpers.
        Vector3 position = GrabMover::GetNewPosition(oldPosition, input, delta, speed, forward);
        if (_helperSpot)
            _helperSpot->SetHelperSpeed(speed);
        return position;
    }

    Ref<HelperSpot2> _helperSpot;
};
COMPONENT(HelperGrabMover).base<GrabMover>().needs("helperSpot", &HelperGrabMover::_helperSpot);
