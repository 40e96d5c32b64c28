#pragma once

#include "characters/companion/CompanionMessages.h"
#include "engine/object/Ref.h"

#include <optional>

class DialogueInstance;
class IQuellipPointOfInterest;
class Quellip;

/// What the companion does in one of his states. It moves him and says when it is done; what follows is his own
/// decision. Designers list them in his `behaviours`, each as {"type": "FollowPlayer", ...}.
class QuellipBaseBehaviour {
public:
    virtual ~QuellipBaseBehaviour() = default;

    virtual QuellipStates state() const = 0;
    virtual void Initialise(Quellip& owner) { quellip = &owner; }
    virtual void OnStart();
    virtual void OnUpdate() {}
    /// Another state follows.
    virtual void OnComplete() {}

    bool isComplete = false;
    float moveSpeedModifier = 1;

protected:
    float LevelDistanceTo(Vector3 place) const; // height doesn't count

    Quellip* quellip = nullptr;
};

// Those that others know.
namespace QuellipBehaviours {

enum class FollowPlayerStates { Idle, Moving };

/// Follows for some seconds, along the way that the hero took.
class FollowPlayerBehaviour : public QuellipBaseBehaviour {
public:
    QuellipStates state() const override { return QuellipStates::FollowPlayer; }
    void OnStart() override;
    void OnUpdate() override;

    FollowPlayerStates followState() const { return _followState; }

    Vector2 duration{5, 10}; // whole seconds; the upper one is never drawn
    float updateFrequency = 0.05f;
    Vector2 distanceFromPlayer{1, 2}; // where he stops, and from where he sets out

private:
    bool IsToWait(Vector3 hero) const;
    void Follow(Vector3 hero);

    float _timer = 0;
    float _currentFrequency = 0;
    Vector3 _targetPos{0};
    Vector3 _prevPlayerPos{0};
    FollowPlayerStates _followState = FollowPlayerStates::Idle;
};

/// Comes near, and looks at the hero.
class DialogueBehaviour : public FollowPlayerBehaviour {
public:
    QuellipStates state() const override { return QuellipStates::Dialogue; }
    void OnStart() override;
    void OnUpdate() override;

    Ref<SceneObject> source; // of the dialogue; he stays away from one that has none
};

class GetQuestBehaviour : public QuellipBaseBehaviour {
public:
    QuellipStates state() const override { return QuellipStates::GetQuest; }
    void OnStart() override;
    void OnUpdate() override;
    void WalkTo(Vector3 position);

    Vector3 positionStart{0};

private:
    void PopUp();

    std::optional<Vector3> _target;
    bool _hasPoppedUpFromBush = false;
};

class PointOfInterestBehaviour : public QuellipBaseBehaviour {
public:
    enum class PointOfInterestState { None, ReachedDestination, GivenUp };

    QuellipStates state() const override { return QuellipStates::PointOfInterest; }
    void OnStart() override;
    void OnUpdate() override;

    Ref<IQuellipPointOfInterest> pointOfInterest;
    float durationGiveUp = 10;
    float heightDifferenceMax = 2;

private:
    void Arrive();

    PointOfInterestState _poiState{};
    Vector3 _targetPosition{0};
    float _targetStopDistance = 0;
    float _timer = 0;
};

class TutorialBehaviour : public QuellipBaseBehaviour {
public:
    QuellipStates state() const override { return QuellipStates::Tutorial; }
    void OnStart() override;
    void OnUpdate() override;
    void OnComplete() override;

    Ref<QuellipTutorialPointOfInterest> source;

private:
    Vector3 _target{0};
    bool _hasReachedTarget = false;
};

/// Runs off, as fast as somebody wants.
class RunningBehaviour : public QuellipBaseBehaviour {
public:
    void OnStart() override;

    /// In place of his `moveSpeedModifier`, from now on; none gives that back.
    void SetSpeedModifierOverrider(std::optional<float> speed);

protected:
    virtual Vector3 FindEnd() const = 0;

private:
    std::optional<float> _speedModifierOverrider;
};

/// Runs until nobody sees him.
class RunToParkBehaviour : public RunningBehaviour {
public:
    QuellipStates state() const override { return QuellipStates::RunToPark; }
    void OnUpdate() override;

    Vector3 target{0};

private:
    Vector3 FindEnd() const override { return target; }
};

} // namespace QuellipBehaviours
