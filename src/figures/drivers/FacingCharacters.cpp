/*
 * Says for each of five characters which way to face in which state. marks() ties animation events
 * to states, the base class stores the state in _overrideState, and facing() reads it when a speed
 * and direction are set. Where OnMark calls StandStill, the new facing shows at once; elsewhere it
 * waits for the next call. The first state of each enum is 0, which is where _overrideState
 * starts.
 */
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "figures/drivers/FacingCharacterAnimation.h"
#include "tunes/TuneTarget.h"

// Who turns how. Code knows them as BaseCharacterAnimation, so they have no header.

/// Hangs facing the viewer and flies off from him.
struct BatCharacterAnimation : FacingCharacterAnimation {
    enum OverrideState { Hanging, Flying };

    Facing facing(float, bool) override
    {
        // Hanging begins with a zero direction from OnMark, so needsSide fills in the last left or
        // right before the turn to the viewer is added.
        return _overrideState == Flying ? Facing{Facing::Onward, true, 1} : Facing{Facing::Across, true, -1};
    }
    std::span<const Mark> marks() const override
    {
        static constexpr Mark marks[] = {{"FLY_ENTER", Flying}, {"FLY_EXIT", Hanging}};
        return marks;
    }
    void OnMark(bool) override
    {
        if (_overrideState == Hanging)
            StandStill();
    }

    void OnEnable() override
    {
        FacingCharacterAnimation::OnEnable();
        if (!_tuneTarget)
            return;
        // Scare does not set the state, while the end of the music clears it whatever was played.
        _whileHearing.To(_tuneTarget->OnNotEnjoyingMusicStart, this, [this](Tune tune) {
            if (tune != Tune::Scare)
                SetState("isReactingNegative", true);
        });
        _whileHearing.To(_tuneTarget->OnMusicEnd, this, [this] { SetState("isReactingNegative", false); });
    }
    void OnDisable() override
    {
        // Ends what OnEnable began; otherwise the next OnEnable would listen a second time.
        _whileHearing.End();
        FacingCharacterAnimation::OnDisable();
    }

    Ref<TuneTarget> _tuneTarget;
    Listening _whileHearing;
};

COMPONENT(BatCharacterAnimation)
    .base<BaseCharacterAnimation>()
    .field("tuneTarget", &BatCharacterAnimation::_tuneTarget);

/// Small and curious: looks at the viewer as soon as it stands.
struct CreepCharacterAnimation : FacingCharacterAnimation {
    enum OverrideState { Movement, Jump, Ladder, Climb, Pushing };

    Facing facing(float speed, bool isLookingAway) override
    {
        // Climbing away from the viewer keeps the asked direction; climbing towards him falls
        // through to the sideways rule.
        if (_overrideState == Climb && isLookingAway)
            return {};
        if (_overrideState == Movement && speed > 0.01f)
            _lastMoveTime = Time::now();
        // Standing counts as idle after more than 0.1 seconds, so a short halt does not turn the
        // creep round. Last moved at 5.0, it still faces sideways at 5.05 and looks at the viewer
        // at 5.2. Time in the other states counts too, as they leave _lastMoveTime alone.
        bool isIdle = _overrideState == Movement && Time::now() - _lastMoveTime > 0.1;
        return {Facing::Across, false, isIdle || _overrideState == Ladder ? -1.f : 0.f};
    }
    std::span<const Mark> marks() const override
    {
        static constexpr Mark marks[] = {{"JUMP_ENTER", Jump},         {"CLIMB_ENTER", Climb},
                                         {"LADDER_ENTER", Ladder},     {"PUSH_ENTER", Pushing},
                                         {"MOVEMENT_ENTER", Movement}, {"PUSH_EXIT", Movement}};
        return marks;
    }

    double _lastMoveTime = 0;
};

COMPONENT(CreepCharacterAnimation).base<BaseCharacterAnimation>();

/// A guard of the parks: shows what he does with his signs, and how he sleeps.
struct PoliceOfficerCharacterAnimation : FacingCharacterAnimation {
    enum OverrideState { Movement, PlaceSign, PickupSign, IdleSign, Distracted, Sleep };

    Facing facing(float, bool) override
    {
        if (_overrideState == Movement)
            return {};
        return {Facing::Across, false, _overrideState == PlaceSign ? 0.f : -1.f};
    }
    std::span<const Mark> marks() const override
    {
        static constexpr Mark marks[] = {
            {"SIGN_PLACE_ENTER", PlaceSign}, {"SIGN_PICKUP_ENTER", PickupSign},
            {"IDLE_SIGN_ENTER", IdleSign},   {"DISTRACTED_ENTER", Distracted},
            {"SLEEP_ENTER", Sleep},          {"DISTRACTED_EXIT", Movement},
            {"SLEEP_EXIT", Movement},        {"WALK_SIGN_ENTER", Movement},
            {"CARRY_EXIT", Movement},
        };
        return marks;
    }
    void OnMark(bool isNew) override
    {
        // Several marks lead to Movement. When WALK_SIGN_ENTER follows SLEEP_EXIT, the state is
        // not new, so the second mark does not stop a walk that has begun.
        if (isNew)
            StandStill();
    }
};

COMPONENT(PoliceOfficerCharacterAnimation).base<BaseCharacterAnimation>();

struct RumbelowCharacterAnimation : FacingCharacterAnimation {
    enum OverrideState { None, Idle };

    Facing facing(float, bool) override
    {
        // No side is asked for, so a zero direction in Idle leaves him looking straight at the
        // viewer.
        return _overrideState == Idle ? Facing{Facing::Across, false, -1} : Facing{};
    }
    std::span<const Mark> marks() const override
    {
        static constexpr Mark marks[] = {{"IDLE_ENTER", Idle}, {"RUN_ENTER", None}};
        return marks;
    }
};

COMPONENT(RumbelowCharacterAnimation).base<BaseCharacterAnimation>();

/// Looks back as it dives.
struct TurtleCharacterAnimation : FacingCharacterAnimation {
    enum OverrideState { Movement, Submerged };

    void SetMoveSpeedAndDirection(float speed, Vector3 forward, bool forceSpeed) override
    {
        // While submerged, the facing rule would add the turn to the viewer even to a zero
        // direction and so give it a new one; zero therefore goes straight to the base.
        if (forward == Math::zero) // it keeps its facing
            BaseCharacterAnimation::SetMoveSpeedAndDirection(speed, forward, forceSpeed);
        else
            FacingCharacterAnimation::SetMoveSpeedAndDirection(speed, forward, forceSpeed);
    }
    Facing facing(float, bool) override
    {
        return {Facing::Asked, false, _overrideState == Submerged ? -1.f : 0.f};
    }
    std::span<const Mark> marks() const override
    {
        static constexpr Mark marks[] = {{"SUBMERSION_STARTED", Submerged},
                                         {"SUBMERSION_COMPLETE", Movement}};
        return marks;
    }
};

COMPONENT(TurtleCharacterAnimation).base<BaseCharacterAnimation>();
