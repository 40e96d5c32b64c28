/*
 * Passes speed, flags, triggers and shader values on to a character's animators and meshes, and
 * switches its drawing off while it is out of view. The start gathers the renderers and skeletons
 * and measures a box around them; each update tests that box, hands the answer to both, and then
 * eases the movement speed if that is wanted. The setters reach the animators through one shared
 * loop, while visibility works on separate lists gathered at the start. Messages sent to its
 * character id bring dialogue animations and questions about its position, which the static
 * lookups use to choose one body among several.
 */
#include "figures/BaseCharacterAnimation.h"

#include "core/utils/CameraUtils.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "figures/AnimationStateSaver.h"
#include "figures/DirectionControllers.h"
#include "figures/looks/OrvanelSkinChanger.h"
#include "levels/culling/CullingSystem.h"

RECORD(BaseCharacterAnimation::SpeedParameterMapping)
    .field("paramterName", &BaseCharacterAnimation::SpeedParameterMapping::paramterName)
    .field("fromMin", &BaseCharacterAnimation::SpeedParameterMapping::fromMin)
    .field("fromMax", &BaseCharacterAnimation::SpeedParameterMapping::fromMax)
    .field("toMin", &BaseCharacterAnimation::SpeedParameterMapping::toMin)
    .field("toMax", &BaseCharacterAnimation::SpeedParameterMapping::toMax);

COMPONENT(BaseCharacterAnimation)
    .base<CharacterAnimation>()
    .field("characterId", &BaseCharacterAnimation::_characterId)
    .field("directionController", &BaseCharacterAnimation::_directionController)
    .field("stateSaver", &BaseCharacterAnimation::_stateSaver)
    .field("skinChangers", &BaseCharacterAnimation::_skinChangers)
    .field("speedMappings", &BaseCharacterAnimation::_speedMappings)
    .field("updateMovementSpeed", &BaseCharacterAnimation::_updateMovementSpeed)
    .field("expandBounds", &BaseCharacterAnimation::expandBounds);

// At this rate a body that stands needs 0.75 seconds to show a speed of 3.
static constexpr float speedChange = 4; // a second

// Maps linearly and doesn't clamp. With 0 to 4 mapped to 1 to 2, a speed of 3 or -3 gives 1 + 3 *
// 1 / 4 = 1.75, and a speed of 6 gives 2.5.
float BaseCharacterAnimation::SpeedParameterMapping::Map(float speed) const
{
    // An empty range would divide by zero below.
    if (fromMax == fromMin)
        return toMin;
    return toMin + (std::abs(speed) - fromMin) * (toMax - toMin) / (fromMax - fromMin);
}

void BaseCharacterAnimation::OnStart()
{
    _renderers.clear();
    for (Renderer* each : object().GetAllInChildren<Renderer>(true))
        _renderers.push_back(each);
    for (Animator* each : object().GetAllInChildren<Animator>(true)) {
        _skeletonAnimators.push_back(each);
        // Pushed even when there is none, so that both lists keep the same indices, on which
        // ApplyVisibility relies.
        _matchingRenderers.push_back(each->object().Get<Renderer>());
    }
    // Measured at once, so that the first updates have a box to test; the routine measures again
    // later.
    CalculateBounds();
    Start(MeasureAgain());
}

void BaseCharacterAnimation::OnEnable()
{
    using Self = BaseCharacterAnimation;
    _culling.Reenabled();
    _whileEnabled.To<NAnimationEvent, &Self::OnAnimationEvent>(this, &object());
    _whileEnabled.ToPersistent<CDialogueSetCharacterAnimation, &Self::OnSetDialogueAnimation>(this,
                                                                                              _characterId);
    _whileEnabled.ToPersistent<QCharacterPosition, &Self::OnGetPosition>(this, _characterId);
}

void BaseCharacterAnimation::OnUpdate()
{
    // Has to come first, for ApplyVisibility reads the result.
    _isVisible = IsInView();
    ApplyVisibility();
    if (_updateMovementSpeed)
        SetAnimatorsSpeed();
}

// ---- What its mover and others want ----

void BaseCharacterAnimation::SetMoveSpeedAndDirection(float speed, Vector3 forward, bool)
{
    // A forward of almost no length, below 0.00001, says nothing about where to look, so whoever
    // stops keeps the last side.
    if (_directionController && glm::dot(forward, forward) >= 1e-10f)
        _directionController->SetDirection(forward);
    // Just remembered here; SetAnimatorsSpeed moves the shown speed towards it frame by frame.
    _targetSpeed = speed;
}

// Goes through the animators of the base class, not _skeletonAnimators, and leaves out empty
// references. The setters below rely on that check.
template <class F>
void BaseCharacterAnimation::ForEachAnimator(F change) const
{
    for (Animator* each : _anim)
        if (each)
            change(*each);
}

void BaseCharacterAnimation::SetState(std::string_view name, bool state)
{
    ForEachAnimator([&](Animator& each) { each.SetBool(name, state); });
}

void BaseCharacterAnimation::SetFloat(std::string_view name, float value)
{
    ForEachAnimator([&](Animator& each) { each.SetFloat(name, value); });
}

void BaseCharacterAnimation::SetTrigger(std::string_view name)
{
    ForEachAnimator([&](Animator& each) { each.SetTrigger(name); });
}

void BaseCharacterAnimation::SetInteger(std::string_view name, int value)
{
    ForEachAnimator([&](Animator& each) { each.SetInteger(name, value); });
}

void BaseCharacterAnimation::DropItem()
{
    // Set before the flag falls, so that the way of dropping is already known when the animators
    // leave the carrying state.
    SetInteger("dropMethod", int(DropMethod::PutDown));
    SetState("isCarrying", false);
}

void BaseCharacterAnimation::PickUpItem()
{
    SetState("isCarrying", true);
}

void BaseCharacterAnimation::SetCarryItem(Sprite* sprite, const SceneObject* thing)
{
    for (OrvanelSkinChanger* each : _skinChangers)
        if (sprite && each)
            each->SetCarryItem(*sprite, thing);
}

void BaseCharacterAnimation::SetInstrument(InstrumentType instrument)
{
    SetInteger("instrumentType", int(instrument));
    // Derived from the type, so that the flag and the number can't disagree: None switches it off,
    // another instrument switches it on.
    SetState("instrumentActive", instrument != InstrumentType::None);
}

/// A body is made of several meshes below its animator.
template <class F>
void BaseCharacterAnimation::ForEachSurface(F change) const
{
    // The meshes are looked up anew on every call, so those added later are reached too, at the
    // price of a search each time.
    ForEachAnimator([&](Animator& each) {
        for (MeshRenderer* surface : each.object().GetAllInChildren<MeshRenderer>(true))
            change(surface->overrides);
    });
}

void BaseCharacterAnimation::SetMaterialBlockFloat(std::string_view name, float value)
{
    ForEachSurface([&](ShaderValues& values) { values.SetFloat(name, value); });
}

void BaseCharacterAnimation::SetMaterialBlockColor(std::string_view name, Color value)
{
    ForEachSurface([&](ShaderValues& values) { values.SetColor(name, value); });
}

void BaseCharacterAnimation::OnSetDialogueAnimation(CDialogueSetCharacterAnimation& command)
{
    // With a saver the flag goes through it instead of straight to the animators. A name with
    // neither a flag nor a number is a trigger.
    if (command.animationBool && _stateSaver)
        _stateSaver->SetBool(command.animationName, *command.animationBool);
    else if (command.animationBool)
        SetState(command.animationName, *command.animationBool);
    else if (!command.animationFloat)
        SetTrigger(command.animationName);
}

// ---- Where it is ----

void BaseCharacterAnimation::OnGetPosition(QCharacterPosition& query)
{
    bool isActive = object().activeInHierarchy();
    // An inactive body offers itself only while no active one has answered. Once something
    // overrides the character, no body adds itself.
    if (query.hasOverrider || (query.hasActivatedInstance && !isActive))
        return;
    query.transforms.push_back(&transform());
    query.hasActivatedInstance |= isActive;
}

Transform* BaseCharacterAnimation::TryGetCharacterTransform(CharacterIds character)
{
    Transform* nearest = nullptr;
    float least = 0;
    for (Transform* each : Messenger::Ask<QCharacterPosition>(character).transforms) {
        float distance = CameraUtils::DistanceFromScreenCenter(each->position());
        // The first body is taken whatever its distance, as least means nothing before. Of equals
        // the earlier stays: distances of 0.4, 0.2 and 0.2 give the second.
        if (nearest && distance >= least)
            continue;
        nearest = each;
        least = distance;
    }
    return nearest;
}

CharacterPlace BaseCharacterAnimation::TryGetCharacterTransform(CharacterIds character,
                                                                const ICharacterOverrides* dialogue)
{
    CharacterPlace place;
    if (dialogue)
        place = dialogue->TryGetCharacterOverrideTransform(character);
    return place ? place : CharacterPlace{TryGetCharacterTransform(character), true, false};
}

// ---- What is shown ----

/// Some meshes are filled after the start.
Routine BaseCharacterAnimation::MeasureAgain()
{
    // The random wait spreads the work when many characters start together.
    co_await Seconds{Random::Range(0.5f, 1.5f)};
    CalculateBounds();
}

void BaseCharacterAnimation::CalculateBounds()
{
    Vector3 low{0}, high{0};
    bool isEmpty = true;
    for (Renderer* each : _renderers) {
        Bounds box = each ? each->bounds() : Bounds();
        // A box without extents would pull the union towards wherever its centre happens to be.
        if (box.extents == Math::zero)
            continue;
        // The first box replaces the zeros, which would otherwise draw the world's origin into the
        // union.
        low = isEmpty ? box.min() : glm::min(low, box.min());
        high = isEmpty ? box.max() : glm::max(high, box.max());
        isEmpty = false;
    }
    // As wide as deep, for it turns.
    Vector3 size = high - low;
    size.x = size.z = std::max(size.x, size.z);
    // Added to the full size, so half of it lands on either side. A body 2 wide and 1 deep becomes
    // 2.25 in both, with half sizes of 1.125, if expandBounds is zero.
    size += expandBounds + 0.25f;
    // Stored relative to the position, so that it can follow the character without measuring
    // again.
    _approximateBounds = {(low + high) / 2.f - transform().position(), size / 2.f};
}

bool BaseCharacterAnimation::IsInView()
{
    // Works on a copy, since the stored box has to stay relative.
    Bounds box = _approximateBounds;
    box.center += transform().position();
    _culling.Update(box);
    // Both have to agree: the inherited culling, just updated with this box, and the general test.
    return _culling.IsVisible() && CullingSystem::IsVisible(box);
}

void BaseCharacterAnimation::ApplyVisibility()
{
    for (Renderer* each : _renderers)
        if (each)
            each->renderingOff = !_isVisible;
    for (size_t i = 0; i < _skeletonAnimators.size(); ++i)
        if (Animator* skeleton = _skeletonAnimators[i])
            skeleton->isUnseen = !_isVisible || (_matchingRenderers[i] && !_matchingRenderers[i]->enabled());
}

void BaseCharacterAnimation::SetAnimatorsSpeed()
{
    // From 1 towards 3, a frame of 0.1 seconds reaches 1.4.
    _lastSpeed = Math::MoveTowards(_lastSpeed, _targetSpeed, speedChange * Time::delta());
    // While time stands still the animators get zero, but _lastSpeed is kept, so that the walk
    // goes on at its old speed afterwards.
    float visualSpeed = Time::delta() == 0 ? 0 : _lastSpeed;
    SetFloat("movementSpeed", visualSpeed);
    for (const SpeedParameterMapping& each : _speedMappings)
        SetFloat(each.paramterName, each.Map(visualSpeed));
}
