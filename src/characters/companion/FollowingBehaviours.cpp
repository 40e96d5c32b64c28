#include "characters/companion/Quellip.h"
#include "core/messages/PlayerMessages.h"
#include "core/utils/FindHero.h"
#include "dialogue/DialogueInstance.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/mover/DistanceCollisionChecker.h"
#include "player/aids/FootStepTracker.h"

// Everyday life with the companion.

using namespace QuellipBehaviours;

RECORD(QuellipBaseBehaviour).field("moveSpeedModifier", &QuellipBaseBehaviour::moveSpeedModifier);

void QuellipBaseBehaviour::OnStart()
{
    isComplete = false;
    quellip->mover().SetSpeedModifier(moveSpeedModifier);
}

float QuellipBaseBehaviour::LevelDistanceTo(Vector3 place) const
{
    return Math::FlatDistance(place, quellip->transform().position());
}

// ---- Following ----

RECORD(QuellipBehaviours::FollowPlayerBehaviour)
    .base<QuellipBaseBehaviour>()
    .called("FollowPlayer")
    .field("duration", &FollowPlayerBehaviour::duration)
    .field("updateFrequency", &FollowPlayerBehaviour::updateFrequency)
    .field("distanceFromPlayer", &FollowPlayerBehaviour::distanceFromPlayer);

void FollowPlayerBehaviour::OnStart()
{
    QuellipBaseBehaviour::OnStart();
    quellip->mover().Stop();
    _followState = FollowPlayerStates::Idle;
    _timer = float(Random::Range(int(duration.x), int(duration.y)));
    _currentFrequency = 0;
    quellip->MoveCloseToScreen();
    _targetPos = quellip->transform().position();
}

void FollowPlayerBehaviour::OnUpdate()
{
    _timer -= Time::delta();
    if (_timer <= 0) {
        isComplete = true;
        return;
    }
    if (quellip->doWaitByDuckMom())
        return;

    Vector3 hero = HeroPosition();
    auto ride = Messenger::Ask<QPlayerOnMovingObject>();
    if (ride.currentPlatform) {
        // First aboard, then beside the hero rather than in his coat.
        bool isAboard = quellip->mover().currentPlatform() == ride.currentPlatform;
        _targetPos = isAboard ? hero + Math::right * 0.8f : hero;
        quellip->mover().SetTarget(_targetPos, 0.2f);
    }
    _currentFrequency -= Time::delta();
    if (_currentFrequency <= 0) {
        if (IsToWait(hero))
            return quellip->mover().Stop(); // and asks again in the next frame
        Follow(hero);
        _currentFrequency = updateFrequency;
    }
    if (LevelDistanceTo(_targetPos) < 0.5f)
        _followState = FollowPlayerStates::Idle;
    _prevPlayerPos = hero;
}

/// Where others follow the hero too, they don't push each other.
bool FollowPlayerBehaviour::IsToWait(Vector3 hero) const
{
    auto* others = quellip->object().GetInChildren<DistanceCollisionChecker>();
    return others &&
           ((others->isTooCloseToOthers() && hero == _prevPlayerPos) || others->LetOthersGoFirst(hero));
}

/// Along the hero's own way, which leads round corners as he did.
void FollowPlayerBehaviour::Follow(Vector3 hero)
{
    Vector3 position = quellip->transform().position();
    if (LevelDistanceTo(hero) <= distanceFromPlayer.y)
        return;
    _followState = FollowPlayerStates::Moving;
    const FootStepTracker* trail = Quellip::orvanelFootsteps();
    std::optional<Vector3> latest = trail ? trail->latest() : std::nullopt;
    if (!latest) {
        Vector3 back = Math::Normalize(Math::Flat(position - hero));
        _targetPos = hero + back * distanceFromPlayer.x;
        _targetPos.y = position.y;
        quellip->mover().SetTarget(_targetPos);
    } else {
        _targetPos = *latest;
        quellip->mover().SetTarget(_targetPos, distanceFromPlayer.x);
    }
}

struct InitialFollowBehaviour : FollowPlayerBehaviour {
    QuellipStates state() const override { return QuellipStates::InitialFollow; }
};
RECORD(InitialFollowBehaviour).base<FollowPlayerBehaviour>().called("InitialFollow");

// ---- Listening ----

RECORD(QuellipBehaviours::DialogueBehaviour).base<FollowPlayerBehaviour>().called("Dialogue");

void QuellipBehaviours::DialogueBehaviour::OnStart()
{
    FollowPlayerBehaviour::OnStart();
    if (source && !quellip->doWaitByDuckMom())
        quellip->MoveToPlayer(HeroPosition(), source);
}

void QuellipBehaviours::DialogueBehaviour::OnUpdate()
{
    if (quellip->mover().isAtTarget())
        quellip->mover().SetForward(HeroPosition() - quellip->transform().position());
    FollowPlayerBehaviour::OnUpdate();
}

// ---- Resting ----

struct IdleBehaviour : QuellipBaseBehaviour {
    QuellipStates state() const override { return QuellipStates::Idle; }

    void OnStart() override
    {
        QuellipBaseBehaviour::OnStart();
        quellip->mover().Stop();
        timer = float(Random::Range(int(durationRange.x), int(durationRange.y) + 1));
    }

    void OnUpdate() override
    {
        timer -= Time::delta();
        isComplete = isComplete || timer <= 0;
    }

    Vector2 durationRange{10, 30}; // whole seconds
    float timer = 0;
};
RECORD(IdleBehaviour)
    .base<QuellipBaseBehaviour>()
    .called("Idle")
    .field("durationRange", &IdleBehaviour::durationRange);
