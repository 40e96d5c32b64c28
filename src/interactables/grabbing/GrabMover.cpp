/*
 * Turns the hero's input into movement of a heavy body along the forward line of its handle.
 * GetNewPosition builds a desired place, clamps it to the path, shortens it for what is in the way
 * and then for the edge of the navigation mesh, and only then moves the body. People are pushed
 * during the obstacle step, so they have given way before the body arrives. Grabbing and releasing
 * go through the base class first, and the events follow.
 */
#include "interactables/grabbing/GrabMover.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "figures/props/MovementAnimationController.h"
#include "movement/mover/CharacterMover.h"

COMPONENT(GrabMover)
    .base<SimpleGrabableBase>()
    .needs("movingBase", &GrabMover::_movingBase)
    .field("doRigidbodySweepTest", &GrabMover::_doRigidbodySweepTest)
    .needs("pathStart", &GrabMover::_pathStart)
    .needs("pathEnd", &GrabMover::_pathEnd)
    .field("speedModifier", &GrabMover::_speedModifier)
    .field("requireHold", &GrabMover::_requireHold)
    .field("customRelease", &GrabMover::_customRelease)
    .field("restrictToNavMesh", &GrabMover::_restrictToNavMesh)
    .field("navMeshLayers", &GrabMover::_navMeshLayers)
    .field("positionRayCheckDistance", &GrabMover::_positionRayCheckDistance)
    .field("anim", &GrabMover::_anim)
    .field("movingSound", &GrabMover::_movingSound)
    .field("sweepSkinWidth", &GrabMover::_sweepSkinWidth);

static Vector3 Flat(Vector2 input)
{
    // Input lies on the ground plane: (0.6, 0.8) becomes (0.6, 0, 0.8), so it adds no height.
    return {input.x, 0, input.y};
}

// ---- The hero's hands ----

bool GrabMover::CanInteract(IInteractor& interactor)
{
    // The flag is tested first and the ground only when the mover is bound to the mesh, which
    // spares the ray cast otherwise.
    return !_isLocked && (!_restrictToNavMesh || IsOnGround()) && SimpleGrabableBase::CanInteract(interactor);
}

bool GrabMover::IsOnGround() const
{
    constexpr float offGround = 0.1f;
    // Starts above the handle and runs twice the distance: with 0.2 it covers 0.2 above to 0.2
    // below.
    Ray down{transform().position() + Math::up * _positionRayCheckDistance, -Math::up};
    auto floor = Physics::RayCast(down, 2 * _positionRayCheckDistance, {Layers::Mask("Ground")});
    return floor && Navigation::Nearest(floor->point, offGround, _navMeshLayers);
}

void GrabMover::OnGrab(IInteractor& interactor)
{
    SimpleGrabableBase::OnGrab(interactor);
    OnInteractGrab(interactor);
}

bool GrabMover::OnRelease(IInteractor& interactor, bool force)
{
    // The base may refuse; then the sound goes on and no listener is told.
    if (!SimpleGrabableBase::OnRelease(interactor, force))
        return false;
    // Otherwise only GetNewPosition switches this sound, so a release in mid-movement has to end
    // it here.
    AudioUtils::StopSound(_movingSound);
    OnInteractRelease(interactor);
    return true;
}

void GrabMover::ForceRelease()
{
    if (IInteractor* holder = curentInteractor())
        holder->Release(true);
}

// ---- The line ----

Vector3 GrabMover::AlongLine(Vector3 offset) const
{
    // Drops what is sideways: with forward (0, 0, 1), an offset of (3, 0, 2) becomes (0, 0, 2).
    return Math::Project(offset, transform().forward());
}

/// The nearest place on the line, not beyond its ends.
Vector3 GrabMover::ClampToLine(Vector3 point) const
{
    // The line runs through the body along the handle's forward. The path objects only limit it,
    // so they may stand beside it.
    Vector3 body = _movingBase->position(), forward = transform().forward();
    Vector3 place = body + AlongLine(point - body);
    Vector3 toEnd = AlongLine(_pathEnd->transform().position() - place);
    Vector3 toStart = AlongLine(_pathStart->transform().position() - place);
    float end = glm::dot(toEnd, forward), start = glm::dot(toStart, forward);
    // Between the ends the two offsets point opposite ways, so the product is negative; zero means
    // exactly on an end. It doesn't matter which end lies ahead.
    if (end * start <= 0)
        return place;
    // Beyond both ends, the nearer one wins. With start at -1, end at 4 and a place at 6, the
    // offsets are -7 and -2, so it goes back by 2 to 4.
    return place + (std::abs(end) > std::abs(start) ? toStart : toEnd);
}

void GrabMover::SetPosition(float t)
{
    // The clamp keeps the body on its own line and between the ends, whatever share is passed.
    // Nothing is swept here, so nobody is pushed aside.
    if (_movingBase && _pathStart && _pathEnd)
        _movingBase->transform().SetPosition(
            ClampToLine(Math::Lerp(_pathStart->transform().position(), _pathEnd->transform().position(), t)));
}

// ---- A frame ----

Vector3 GrabMover::GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                                  Vector3& forward)
{
    // Without a base or a path, speed is zero and forward keeps the caller's value.
    speed = 0;
    if (!_movingBase || !_pathStart || !_pathEnd)
        return oldPosition;
    Vector3 handle = transform().position(), body = _movingBase->position();
    forward = transform().forward();
    // Signed, so pulling back gives a negative speed. With forward (0, 0, 1), an input of (0.6,
    // 0.8) gives 0.8.
    speed = glm::dot(Flat(input), forward);

    Vector3 desired = ClampToLine(body + Flat(input) * (_speedModifier * delta));
    if (_doRigidbodySweepTest)
        desired = MakeWay(desired);
    // The mesh is tested from the handle, not from the body. The edge is then shifted by the
    // offset between them: body at 10, handle at 8 and an edge at 8.3 put the body at 10.3.
    if (_restrictToNavMesh)
        if (NavigationHit edge = Navigation::Raycast(handle, handle + desired - body, _navMeshLayers))
            desired = ClampToLine(edge.position - (handle - body));

    constexpr float leastMovement = 0.001f;
    Vector3 movement = desired - body;
    bool isMoving = glm::length(movement) > leastMovement;
    AudioUtils::SetPlayingState(_movingSound, isMoving);
    // A blocked or tiny step counts as standing, so the hero shows no speed while the body stays
    // put.
    if (!isMoving) {
        movement = Math::zero;
        speed = 0;
    }
    // Told of zero movement too, so it also learns that the body stands.
    if (_anim)
        _anim->OnMoved(movement);
    // Handle and body were both read before this move, so the returned place is right even if the
    // handle is carried along by the body.
    _movingBase->transform().SetPosition(body + movement);
    return handle + movement;
}

// ---- What is in its way ----

static CharacterMover* MoverOf(const Collider& collider)
{
    // Going by way of the rigid body leads from several colliders of one character to the same
    // mover.
    const RigidBody* body = collider.body();
    return CharacterMover::FetchComponent(body ? &body->object() : &collider.object());
}

/// Where a character would stand after a push; none when it can't give way.
static std::optional<Vector3> Pushed(const CharacterMover& character, Vector3 push)
{
    constexpr float nearby = 0.2f;
    Vector3 place;
    if (!character.CanMoveToPosition(character.position() + push, place, nearby))
        return {};
    // The place found may lie a little aside. Only the part along the push counts, and a place
    // against the push is no way out: a push of 0.5 that finds 0.4 ahead and 0.1 aside gives 0.4.
    Vector3 way = Math::Project(place - character.position(), push);
    return glm::dot(way, push) < 0 ? std::nullopt : std::optional(character.position() + way);
}

/// Something in the way of the heavy thing.
struct GrabMover::Meeting {
    float distance;
    CharacterMover* character; // none for what stands fast
};

/// Where the heavy thing gets on its way to a place, with people pushed before it.
Vector3 GrabMover::MakeWay(Vector3 desired) const
{
    Vector3 body = _movingBase->position(), direction = Math::Normalize(desired - body);
    if (direction == Math::zero)
        return desired;

    // The shortest free way among all meetings decides, and it is known before anybody is pushed,
    // so people move no further than the body needs. Wanting 0.05 with a wall at 0.12 and a skin
    // of 0.1 leaves 0.02.
    float wanted = glm::distance(desired, body), allowed = wanted;
    std::vector<Meeting> meetings = FindInWay(direction, wanted);
    for (const Meeting& each : meetings)
        allowed = std::min(allowed, FreeWay(each, direction, wanted));
    PushAside(meetings, direction, allowed);
    return allowed < wanted ? ClampToLine(body + direction * allowed) : desired;
}

/// All but who holds it.
std::vector<GrabMover::Meeting> GrabMover::FindInWay(Vector3 direction, float way) const
{
    constexpr float ahead = 2;
    Hit hits[32];
    int count = Physics::SweepAll(hits, *_movingBase, direction, ahead);
    const CharacterMover* holder =
        curentInteractor() ? CharacterMover::FetchComponent(&curentInteractor()->sceneObject()) : nullptr;

    std::vector<Meeting> meetings;
    for (const Hit& hit : std::span(hits, size_t(count))) {
        CharacterMover* character = MoverOf(*hit.collider);
        // Without the test for no character, a missing holder would equal the missing character of
        // a wall, and walls would be dropped. With a way of 0.05 and a skin of 0.1, hits up to
        // 0.15 away count.
        if (hit.distance - _sweepSkinWidth <= way && (!character || character != holder))
            meetings.push_back({hit.distance, character});
    }
    return meetings;
}

/// How far the heavy thing gets: up to what stands fast, or as far as a character can give way.
float GrabMover::FreeWay(const Meeting& meeting, Vector3 direction, float way) const
{
    const CharacterMover* character = meeting.character;
    if (!character)
        return meeting.distance - _sweepSkinWidth;
    // Asks for the whole way plus the skin, as if he already touched the body. The result may
    // exceed the way; MakeWay takes the smaller. If he can't give way at all, the body stays.
    std::optional<Vector3> place = Pushed(*character, direction * (way + _sweepSkinWidth));
    return place ? glm::distance(*place, character->position()) : 0;
}

/// Everybody once, though several of his colliders may be in the way.
void GrabMover::PushAside(const std::vector<Meeting>& meetings, Vector3 direction, float way) const
{
    std::vector<CharacterMover*> pushed;
    for (const auto& [distance, character] : meetings) {
        // What is missing to keep the skin once the body has moved: a way of 0.05, a skin of 0.1
        // and a distance of 0.12 push him by 0.03. A negative value means he is far enough away.
        float push = way + _sweepSkinWidth - distance;
        if (!character || push < 0 || std::find(pushed.begin(), pushed.end(), character) != pushed.end())
            continue;
        std::optional<Vector3> place = Pushed(*character, direction * push);
        if (!place)
            continue;
        pushed.push_back(character);
        character->Stop();
        character->SetPosition(*place, character->rotation(), false);
    }
}
