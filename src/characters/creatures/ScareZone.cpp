#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "movement/mover/CharacterMover.h"

// A place where small creatures are scared, and the ghost that lives on it. Code never asks for them, so they have no
// header.

static bool IsOn(const Collider& collider, const char* layer)
{
    return collider.object().layer() == Layers::Named(layer);
}

// ---- The place ----

/// Counts the scarable ones that come in; each brave one takes one away.
struct ScareZone : Component {
    void OnTriggerEnter(Collider& other) override
    {
        timesScared += IsOn(other, "Scarable") - IsOn(other, "Unscarable");
    }

    void OnUpdate() override { timesScared = std::max(timesScared, 0); }

    int timesScared = 0;
};

COMPONENT(ScareZone);

/// Grows with each one scared. At its largest it ends a patrol, and something is said.
struct ScaryGhost : Component {
    void OnUpdate() override
    {
        int scared = scareZone->timesScared;
        if (std::exchange(_shown, scared) != scared)
            Grow(scared);
        if (scared != maxSize)
            return;
        if (patrolling)
            patrolling->SetActive(false);
        if (dialogue)
            dialogue->SetActive(true);
    }

    void Grow(int scared)
    {
        if (scared > 1)
            ghost->transform().SetLocalScale(Math::one);
        Vector3 scale = ghost->transform().localScale();
        if (scared > 0 && glm::dot(scale, scale) > 1)
            Tween::Scale(ghost->transform(), float(std::max(scared, 2)), 0.2f);
    }

    Ref<ScareZone> scareZone;
    Ref<SceneObject> ghost;
    int maxSize = 0;
    Ref<SceneObject> patrolling;
    Ref<SceneObject> dialogue;
    int _shown = 0;
};

COMPONENT(ScaryGhost)
    .needs("scareZone", &ScaryGhost::scareZone)
    .needs("ghost", &ScaryGhost::ghost)
    .field("maxSize", &ScaryGhost::maxSize)
    .field("patrolling", &ScaryGhost::patrolling)
    .field("dialogue", &ScaryGhost::dialogue);

// ---- Those who pass ----

static constexpr float turnDistance = 2; // from an end of the way

/// The ways lie from left to right: what is nearer or farther away doesn't count.
static float Distance(Vector3 a, Vector3 b)
{
    return glm::distance(Vector2(a), Vector2(b));
}

/// Walks to and fro. In a scare zone it runs to the nearer end.
struct PatrollingScarable : Component {
    void OnStart() override
    {
        startPos = transform().position();
        mover = Get<CharacterMover>();
    }

    void OnUpdate() override
    {
        if (!mover)
            return;
        Vector3 target = targetPos->transform().position();
        float toStart = Distance(transform().position(), startPos);
        float toTarget = Distance(transform().position(), target);
        if (toStart < turnDistance)
            Head(true, false);
        if (toTarget < turnDistance)
            Head(false, false);
        mover->SetTarget(moveRight ? target : startPos, 0);
        mover->SetSpeedModifier(1);
        if (insideScareZone && toStart != toTarget)
            Head(toStart > toTarget, true);
    }

    void Head(bool toTarget, bool isChasing)
    {
        moveRight = toTarget;
        if (anim)
            anim->SetBool("isChasing", isChasing);
    }

    void OnTriggerEnter(Collider& other) override { insideScareZone |= IsOn(other, "ScareZone"); }
    void OnTriggerExit(Collider& other) override { insideScareZone &= !IsOn(other, "ScareZone"); }

    Ref<SceneObject> targetPos;
    Ref<Animator> anim;
    Ref<CharacterMover> mover;
    Vector3 startPos{0};
    bool moveRight = false; // to the target
    bool insideScareZone = false;
};

COMPONENT(PatrollingScarable)
    .needs("targetPos", &PatrollingScarable::targetPos)
    .field("anim", &PatrollingScarable::anim);

/// Walks to and fro, whatever is there.
struct PatrollingUnscarable : Component {
    void OnStart() override
    {
        startPos->transform().SetPosition(transform().position());
        mover = Get<CharacterMover>();
    }

    void OnUpdate() override
    {
        if (!mover)
            return;
        Vector3 start = startPos->transform().position(), target = targetPos->transform().position();
        if (Distance(transform().position(), start) < turnDistance)
            mover->SetTarget(target, 0);
        if (Distance(transform().position(), target) < turnDistance)
            mover->SetTarget(start, 0);
    }

    Ref<SceneObject> targetPos;
    Ref<SceneObject> startPos; // put where it stands at first
    Ref<CharacterMover> mover;
};

COMPONENT(PatrollingUnscarable)
    .needs("targetPos", &PatrollingUnscarable::targetPos)
    .needs("startPos", &PatrollingUnscarable::startPos);
