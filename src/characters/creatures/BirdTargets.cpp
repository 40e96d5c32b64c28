/*
 * Provides three things that react to a bird: one that runs away while it is harassed, one that is
 * moved for good by a hit, and one that fires effects. BirdMissile drives the first through
 * SetDistracted at the start and end of an attack, and the other two through HitByBird. The first
 * two are savers that also answer as interaction requirements. They note their starting position
 * before a load can move them, and derive their place from that and a single flag.
 */
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "characters/creatures/BirdMissile.h"
#include "characters/guards/ParkGuardBirdTarget.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "figures/BaseCharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "scripting/MotionFeed.h"

// What birds can fly into. Code knows these by their contracts, so they have no header.

/// Runs away from a bird, and may come back afterwards.
struct BirdRunaway : Saver, IBirdDistractable, IInteractionRequirement {
    void OnCreate() override { RememberStart(); }

    void SetDistracted(bool distracted) override
    {
        // Comes before the early return, so the sound stops even for a runner that stays away.
        AudioUtils::SetPlayingState(_birdDistractingSound, distracted);
        // Leaves _distracted true, so the requirement stays satisfied and the saved flag stays
        // set.
        if (!distracted && !_returnAfterDistract)
            return; // it stays where it ran
        // Has to be set before Place(), which picks the destination from it.
        _distracted = distracted;
        _mover->SetTarget(Place());
    }

    SceneObject* birdTarget() const override { return _birdTarget; }
    float distractTime() const override { return _distractTime; }
    bool isSatisfied() const override { return _distracted; }

    // Reads _startPos unchecked, so RememberStart must have run; OnCreate and Load both see to
    // that.
    Vector3 Place() const { return _distracted ? _runToTarget->transform().position() : *_startPos; }

    /// A saved state may come before it wakes.
    void RememberStart()
    {
        // The first call wins. Otherwise an OnCreate after Load would record the place it was
        // loaded to as its start.
        if (!_startPos)
            _startPos = transform().position();
    }

    void Save(SaveData& data) override { data.SetBool("Activated", _distracted); }
    void Load(const SaveData& data) override
    {
        RememberStart();
        // A runner saved mid-attack loads by its kind: one that returns is back at its start with
        // the flag false, and one that does not is at _runToTarget with the flag true.
        _distracted = data.GetBool("Activated") && !_returnAfterDistract; // the bird has gone
        _mover->SetPosition(Place(), Math::identity, true);
    }

    Ref<CharacterMover> _mover;
    Ref<SceneObject> _runToTarget;
    Ref<SceneObject> _birdTarget; // what the bird circles
    float _distractTime = 6;      // seconds
    bool _returnAfterDistract = false;
    Ref<SoundEventEmitter> _birdDistractingSound;

    std::optional<Vector3> _startPos;
    bool _distracted = false;
};
COMPONENT(BirdRunaway)
    .base<Saver>()
    .needs("mover", &BirdRunaway::_mover)
    .needs("runToTarget", &BirdRunaway::_runToTarget)
    .field("birdTarget", &BirdRunaway::_birdTarget)
    .field("distractTime", &BirdRunaway::_distractTime)
    .field("returnAfterDistract", &BirdRunaway::_returnAfterDistract)
    .field("birdDistractingSound", &BirdRunaway::_birdDistractingSound);

/// Goes elsewhere for good when a bird hits it.
struct BirdHitObjectMover : Saver, IBirdHittable, INotifyingInteractionRequirement {
    void OnCreate() override { RememberStart(); }

    void RememberStart()
    {
        // The start is that of the thing moved, which need not be this object.
        if (!_startPos)
            _startPos = _movingTransform->transform().position();
    }

    bool isSatisfied() const override { return _activated; }
    Event<>& onChanged() override { return _onChanged; }

    void HitByBird(BirdMissile&) override
    {
        // Only the first hit counts. The flag is already set when _onChanged is raised below, so a
        // listener that asks isSatisfied() gets true.
        if (std::exchange(_activated, true))
            return;
        AudioUtils::PlaySound(_birdHitSound);
        _onChanged();
        ShowState();
        Transform& moving = _movingTransform->transform();
        // Other tweens on the same transform would compete with the move that starts below.
        Tween::KillAll(moving);
        _motion.Begin(moving.position());
        // Reads the position afresh at each call. It also runs on completion, so the animation is
        // fed the final position too.
        auto follow = [this] {
            _motion.Follow(_anim, _movingTransform->transform().position(), _maxMovementSpeed);
        };
        Tween::Move(moving, _moveToTarget->transform().position(), _moveTime)
            .SetEase(_ease)
            .SetOwner(this)
            .OnUpdate(this, follow)
            .OnComplete(this, follow);
    }

    void ShowState()
    {
        // Both the animation and the parameter name are optional. The flag is passed as it is, so
        // loading an unhit state also switches the animation back.
        if (_anim && !_onHitAnimationBool.empty())
            _anim->SetState(_onHitAnimationBool, _activated);
    }

    void Save(SaveData& data) override { data.SetBool("Activated", _activated); }
    void Load(const SaveData& data) override
    {
        RememberStart();
        _activated = data.GetBool("Activated");
        Transform& moving = _movingTransform->transform();
        // A move still under way would drag the thing off the loaded position.
        Tween::KillAll(moving);
        // Sets the place in both cases, so loading an unhit state brings back a thing that had
        // already moved.
        moving.SetPosition(_activated ? _moveToTarget->transform().position() : *_startPos);
        ShowState();
    }

    Ref<SceneObject> _movingTransform;
    Ref<SceneObject> _moveToTarget;
    float _moveTime = 1; // seconds
    Ease _ease = Ease::Linear;
    Ref<BaseCharacterAnimation> _anim;
    AnimationParameter _onHitAnimationBool;
    float _maxMovementSpeed = 1; // at which it seems to walk with all its might
    Ref<SoundEventEmitter> _birdHitSound;

    std::optional<Vector3> _startPos;
    bool _activated = false;
    MotionFeed _motion;
    Event<> _onChanged;
};
COMPONENT(BirdHitObjectMover)
    .base<Saver>()
    .needs("movingTransform", &BirdHitObjectMover::_movingTransform)
    .needs("moveToTarget", &BirdHitObjectMover::_moveToTarget)
    .field("moveTime", &BirdHitObjectMover::_moveTime)
    .field("ease", &BirdHitObjectMover::_ease)
    .field("anim", &BirdHitObjectMover::_anim)
    .field("onHitAnimationBool", &BirdHitObjectMover::_onHitAnimationBool)
    .field("maxMovementSpeed", &BirdHitObjectMover::_maxMovementSpeed)
    .field("birdHitSound", &BirdHitObjectMover::_birdHitSound);

/// Has effects whenever a bird hits it.
struct BirdHitTrigger : Component, IBirdHittable {
    // Keeps no flag, so unlike BirdHitObjectMover it responds to repeated hits.
    void HitByBird(BirdMissile&) override { TriggerAll(_effects); }

    std::vector<Ref<ITriggerEffect>> _effects;
};
COMPONENT(BirdHitTrigger).field("effects", &BirdHitTrigger::_effects);
