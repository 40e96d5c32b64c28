/*
 * Plays the parts that the story gives the companion: standing still, coming out of a bush,
 * visiting a place, teaching, hiding and running off. The work is split between OnStart, which
 * gives the mover its orders, and OnUpdate, which watches how near he has come. Behaviours that
 * can end by themselves report it by setting isComplete. Inputs such as positionStart, source and
 * pointOfInterest come from outside and have to be there before OnStart reads them.
 */
#include "characters/companion/HidingSpot.h"
#include "characters/companion/PointsOfInterest.h"
#include "characters/companion/Quellip.h"
#include "core/utils/FindHero.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/vision/FieldOfView.h"

// What the companion does when the story wants something of him.

using namespace QuellipBehaviours;

/// Stays where he is until something else comes.
template <QuellipStates served>
struct StandingBehaviour : QuellipBaseBehaviour {
    QuellipStates state() const override { return served; }

    // A target left over from the state before could otherwise keep him walking.
    void OnStart() override
    {
        QuellipBaseBehaviour::OnStart();
        quellip->mover().Stop();
    }
};
using HiddenBehaviour = StandingBehaviour<QuellipStates::Hidden>;
using WaitAtParkBehaviour = StandingBehaviour<QuellipStates::WaitAtPark>;
RECORD(HiddenBehaviour).base<QuellipBaseBehaviour>().called("Hidden");
RECORD(WaitAtParkBehaviour).base<QuellipBaseBehaviour>().called("WaitAtPark");

struct DisappearedBehaviour : QuellipBaseBehaviour {
    QuellipStates state() const override { return QuellipStates::Disappeared; }
};
RECORD(DisappearedBehaviour).base<QuellipBaseBehaviour>().called("Disappeared");

// ---- Coming out of the bush ----

/// The hero says something to the bush; then he comes out of it.
struct InitialMeetingBehaviour : QuellipBaseBehaviour {
    enum class InitialMeetingState { None, OrvanelTalking, WalkingOut };

    QuellipStates state() const override { return QuellipStates::InitialMeeting; }

    void OnStart() override
    {
        QuellipBaseBehaviour::OnStart();
        meetingState = InitialMeetingState::OrvanelTalking;
        quellip->Start(Meet());
    }

    /// He comes out also when nobody could say it.
    Routine Meet()
    {
        Answer<DialogueEnding> said = DialogueManager::Say(dialogueRef, &quellip->object());
        co_await said;
        WalkOut();
    }

    void WalkOut()
    {
        // The dialogue may end after another state has begun; without this check he would walk off
        // in the middle of that one.
        if (quellip->state() != state() || meetingState != InitialMeetingState::OrvanelTalking)
            return;
        Vector3 position = quellip->transform().position();
        // The angle to the hero is brought into 0 to 360 before it is clamped to appearAngle, by
        // default 90 to 270. So -45 becomes 315 and then 270, 30 becomes 90, and 200 stays.
        // Clamping -45 directly would give 90, the opposite side.
        float heading = Math::SignedAngle(quellip->mover().forward(), HeroPosition() - position, Math::up);
        heading = Math::Clamp(Math::Repeat(heading, 360), appearAngle.x, appearAngle.y);
        posAppear = position + Math::Euler({0, heading, 0}) * Math::forward * appearRadius;
        quellip->mover().SetSpeedModifier(appearSpeedModifier);
        quellip->mover().SetTarget(posAppear);
        meetingState = InitialMeetingState::WalkingOut;
    }

    void OnUpdate() override
    {
        if (isComplete || meetingState != InitialMeetingState::WalkingOut ||
            LevelDistanceTo(posAppear) > 0.05f)
            return;
        quellip->mover().Stop();
        isComplete = true;
    }

    DialogueReference dialogueRef;
    float appearRadius = 2;
    Vector2 appearAngle{90, 270}; // headings, towards the player
    float appearSpeedModifier = 0.2f;
    Vector3 posAppear{0};
    InitialMeetingState meetingState{};
};
RECORD(InitialMeetingBehaviour)
    .base<QuellipBaseBehaviour>()
    .called("InitialMeeting")
    .field("dialogueRef", &InitialMeetingBehaviour::dialogueRef)
    .field("appearRadius", &InitialMeetingBehaviour::appearRadius)
    .field("appearAngle", &InitialMeetingBehaviour::appearAngle)
    .field("appearSpeedModifier", &InitialMeetingBehaviour::appearSpeedModifier);

// ---- While he gets his name ----

RECORD(QuellipBehaviours::GetQuestBehaviour).base<QuellipBaseBehaviour>().called("GetQuest");

void GetQuestBehaviour::OnStart()
{
    QuellipBaseBehaviour::OnStart();
    // An old target would make OnUpdate report an arrival that nobody asked for.
    _target.reset();
    quellip->mover().Stop();
    quellip->TryTeleportToPosition(positionStart, 0.5f);
    quellip->mover().SetForward(-Math::right);
    // The flag belongs to the behaviour and isn't reset here, so a second GetQuest starts without
    // the leap from the bush.
    if (!std::exchange(_hasPoppedUpFromBush, true))
        PopUp();
}

void GetQuestBehaviour::PopUp()
{
    Transform& body = quellip->visuals().transform();
    // Read before the body is flattened, as this is the size the tween returns to. A height of 1
    // starts at 0.01, grows for half a second and, with OutBack, shoots a little past 1 before it
    // settles.
    Vector3 size = body.localScale();
    body.SetLocalScale({size.x, size.y * 0.01f, size.z}); // nothing that is drawn may be quite flat
    Tween::Scale(body, size, 0.5f, Tween::Y).SetEase(Ease::OutBack);
}

void GetQuestBehaviour::WalkTo(Vector3 position)
{
    // Ground near the wanted place is preferred because OnUpdate measures the full distance,
    // height included: with a target 0.5 above the ground he would never come within 0.1 of it.
    NavigationPoint ground = quellip->mover().Sample(position, 1);
    _target = ground ? ground.position : position;
    quellip->mover().SetTarget(*_target);
}

void GetQuestBehaviour::OnUpdate()
{
    if (!_target || glm::distance(quellip->transform().position(), *_target) > 0.1f)
        return;
    quellip->mover().Stop();
    // Cleared before the message goes out, so that an arrival is reported once for a walk and a
    // listener that calls WalkTo at once keeps its new target.
    _target.reset();
    Messenger::Dispatch(NQuellipGetQuestMoveToPositionComplete{});
}

// ---- Something to see ----

RECORD(QuellipBehaviours::PointOfInterestBehaviour)
    .base<QuellipBaseBehaviour>()
    .called("PointOfInterest")
    .field("durationGiveUp", &PointOfInterestBehaviour::durationGiveUp)
    .field("heightDifferenceMax", &PointOfInterestBehaviour::heightDifferenceMax);

void PointOfInterestBehaviour::OnStart()
{
    QuellipBaseBehaviour::OnStart();
    _poiState = PointOfInterestState::None;
    // Place and distance are copied, so OnUpdate can still measure them if the point of interest
    // vanishes on the way.
    _targetPosition = pointOfInterest->quellipStopPosition().position();
    _targetStopDistance = pointOfInterest->quellipStopDistance();
    _timer = durationGiveUp;
    quellip->mover().SetTarget(_targetPosition);
}

void PointOfInterestBehaviour::OnUpdate()
{
    if (_poiState != PointOfInterestState::None)
        return;
    // Nobody comes closer than a step to a place that is authored to be stood on exactly.
    float near = std::max(_targetStopDistance, 0.1f);
    if (LevelDistanceTo(_targetPosition) <= near)
        return Arrive();
    // Arrival was tested first, so reaching the place in the last moment still counts. He gives up
    // when durationGiveUp has run out or the point is gone.
    _timer -= Time::delta();
    if (_timer > 0 && pointOfInterest)
        return;
    _poiState = PointOfInterestState::GivenUp;
    isComplete = true;
}

void PointOfInterestBehaviour::Arrive()
{
    _poiState = PointOfInterestState::ReachedDestination;
    quellip->mover().Stop();
    if (pointOfInterest)
        pointOfInterest->quellipTriggerTime = Time::now();
    // When a dialogue starts, its callback completes the visit later; when none does, the visit is
    // complete at once. Without that second case he would stay unfinished, as OnUpdate does
    // nothing after arrival.
    isComplete = !quellip->TryTriggerPointOfInterestDialogue({quellip, [this] { isComplete = true; }});
}

// ---- Something to learn ----

RECORD(QuellipBehaviours::TutorialBehaviour).base<QuellipBaseBehaviour>().called("Tutorial");

void TutorialBehaviour::OnStart()
{
    QuellipBaseBehaviour::OnStart();
    _hasReachedTarget = false;
    // The source is read without a test, so it has to be set before the state begins, as
    // Quellip::OnTutorialEnter does.
    _target = source->quellipStopPosition().position();
    if (quellip->doWaitByDuckMom())
        return;
    // SetTarget comes second so that the lesson's own place is the last order the mover gets,
    // whatever MoveToPlayer asked of it.
    quellip->MoveToPlayer(HeroPosition(), source->quellipEnvironmentElement());
    quellip->mover().SetTarget(_target);
}

void TutorialBehaviour::OnComplete()
{
    // Takes back what OnUpdate allowed on arrival, also when Quellip::OnQuestUnlocked ends the
    // behaviour early.
    quellip->SetInteractable(false);
}

void TutorialBehaviour::OnUpdate()
{
    // Worked out in each update ahead of the early returns, so a lesson can end both on the way
    // there and after he has arrived.
    isComplete = !source || !source->object().activeInHierarchy(); // it was switched off: nobody leaves it
    if (_hasReachedTarget)
        return quellip->mover().SetForward(HeroPosition() - quellip->transform().position());
    if (LevelDistanceTo(_target) >= 0.4f)
        return;
    _hasReachedTarget = true;
    quellip->mover().Stop();
    quellip->SetInteractable(true);
}

// ---- Out of sight ----

/// Runs behind something.
struct HideBehaviour : QuellipBaseBehaviour {
    enum class HideState { None, ReachedDestination, GivenUp };

    QuellipStates state() const override { return QuellipStates::Hide; }

    void OnStart() override
    {
        QuellipBaseBehaviour::OnStart();
        target.reset();
        timer = durationGiveUp;
        quellip->mover().Stop();
        // Out of the picture he may jump to a place at once and needs no way there. The behaviour
        // is then over within OnStart, with None as the result if no place was found or the jump
        // failed.
        if (!quellip->isOnScreen()) {
            const SceneObject* place = quellip->FindNearby(HeroPosition(), false);
            bool isThere = place && quellip->TryTeleportToPosition(place->transform().position(), 0.5f);
            return End(isThere ? HideState::ReachedDestination : HideState::None);
        }
        quellip->fov().SearchForTargets();
        const SceneObject* place = ChooseHidingSpot(quellip->fov().visibleTargets(),
                                                    quellip->transform().position(), HeroPosition());
        NavigationPoint ground =
            place ? quellip->mover().Sample(place->transform().position(), 2) : NavigationPoint();
        if (!ground)
            return End(HideState::GivenUp);
        target = ground.position;
        quellip->mover().SetTarget(*target);
        DialogueManager::TryTriggerDialogue(dialogueRef, nullptr);
    }

    void OnUpdate() override
    {
        if (isComplete)
            return;
        timer -= Time::delta();
        // Arrival goes before the timer, so getting there just as the time runs out counts as
        // reached.
        if (target && glm::distance(quellip->transform().position(), *target) <= 0.1f)
            End(HideState::ReachedDestination);
        else if (timer <= 0)
            End(HideState::GivenUp);
    }

    // Sets both together, so that whoever sees isComplete finds the outcome of this run and not of
    // an earlier one.
    void End(HideState how)
    {
        hideState = how;
        isComplete = true;
    }

    float durationGiveUp = 10;
    DialogueReference dialogueRef; // said as he runs
    float timer = 0;
    std::optional<Vector3> target;
    HideState hideState{};
};
RECORD(HideBehaviour)
    .base<QuellipBaseBehaviour>()
    .called("Hide")
    .field("durationGiveUp", &HideBehaviour::durationGiveUp)
    .field("dialogueRef", &HideBehaviour::dialogueRef);

/// Leaves by a certain way.
struct DisappearBehaviour : QuellipBaseBehaviour {
    enum class DisappearState { None, ReachedDestination, GivenUp };

    QuellipStates state() const override { return QuellipStates::Disappear; }

    void OnStart() override
    {
        QuellipBaseBehaviour::OnStart();
        target.reset();
        disappearState = DisappearState::None;
        quellip->mover().Stop();
        if (!source)
            return End(DisappearState::GivenUp);
        Vector3 way = source->transform().position();
        // Off screen he is put at the way out directly. On screen he has to walk, and no timer
        // ends that: the behaviour completes when he comes within 1 of the goal.
        if (!quellip->isOnScreen())
            return End(quellip->TryTeleportToPosition(way, 0.5f) ? DisappearState::ReachedDestination
                                                                 : DisappearState::GivenUp);
        target = way;
        quellip->mover().SetTarget(way);
    }

    void OnUpdate() override
    {
        if (target && !isComplete && glm::distance(quellip->transform().position(), *target) <= 1)
            End(DisappearState::ReachedDestination);
    }

    void End(DisappearState how)
    {
        disappearState = how;
        isComplete = true;
    }

    Ref<SceneObject> source;
    std::optional<Vector3> target;
    DisappearState disappearState{};
};
RECORD(DisappearBehaviour)
    .base<QuellipBaseBehaviour>()
    .called("Disappear")
    .field("source", &DisappearBehaviour::source);

// ---- Off and away ----

void RunningBehaviour::OnStart()
{
    QuellipBaseBehaviour::OnStart();
    // Hands the stored speed to the mover again, because Quellip::OnRunToPark sets it before this
    // state begins and other behaviours use the same modifier.
    SetSpeedModifierOverrider(_speedModifierOverrider);
    quellip->mover().Stop();
    quellip->mover().SetTarget(FindEnd());
}

void RunningBehaviour::SetSpeedModifierOverrider(std::optional<float> speed)
{
    // The override stays stored and holds for later runs until it is set anew; with none,
    // moveSpeedModifier applies.
    _speedModifierOverrider = speed;
    quellip->mover().SetSpeedModifier(speed.value_or(moveSpeedModifier));
}

struct RunAwayBehaviour : RunningBehaviour {
    QuellipStates state() const override { return QuellipStates::RunAway; }

    /// To the west, or else wherever a way leads so far.
    Vector3 FindEnd() const override
    {
        constexpr int far = 20;
        Vector3 west = quellip->transform().position() - Math::right * float(far);
        float length = 0;
        NavigationPoint ground = quellip->mover().Sample(west, 2);
        // Ground alone is not enough, as it may lie across a gap; a path has to lead there too.
        if (ground && quellip->mover().HasPathTo(ground.position, length))
            return ground.position;
        return quellip->GetRunawayEndPos(far);
    }

    // Once complete it stays so, even if the camera catches him again.
    void OnUpdate() override { isComplete = isComplete || !quellip->isOnScreen(); }
};
RECORD(RunAwayBehaviour).base<QuellipBaseBehaviour>().called("RunAway");

RECORD(QuellipBehaviours::RunToParkBehaviour).base<QuellipBaseBehaviour>().called("RunToPark");

/// Should the way end before that, he stands there until nobody looks.
void RunToParkBehaviour::OnUpdate()
{
    // Leaving the picture or reaching the target, whichever comes first, completes the run.
    isComplete = isComplete || !quellip->isOnScreen() || quellip->mover().isAtTarget();
}
