/*
 * Hides the hero in a bush. Coming near starts a jump to the holder's place, and from then on the
 * bush overrides his position: GetNewPosition() gives the point of the jump while one runs, and
 * otherwise lets him lean and watches for a push outwards. Such a push starts a second jump, at
 * whose end Leave() gives him back to his mover. _player is set from the start of the first jump
 * to the end of the second, and Forget() is the common way out, however the stay ends.
 */
#include "ai/hiding/HidingPlace.h"
#include "core/utils/FindHero.h"
#include "core/utils/HeroVolume.h"
#include "engine/animation/Animator.h"
#include "engine/math/Curve.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"
#include "player/music/PlayerTuneController.h"
#include "text/settings/SettingsManager.h"

#include <optional>

/// A bush that the hero jumps into when he comes near. There he can lean to all sides; pushing to one for a moment
/// makes him jump out.
class HideableBush : public HeroVolume<>, public IPositionOverrider {
public:
    void OnHeroEnter() override
    {
        PlayerCharacter* hero = FindHero();
        // A hero who is in the bush, or still jumping, is not taken in a second time.
        if (!hero || _player || !IsHidingPossible(*this, _park))
            return;
        _player = hero;
        // Noted before he moves: it is where he goes when there is no room beside the bush, and
        // its height serves as the floor when no _exitFloorPosition is set.
        _cameFrom = hero->mover()->position();
        Jump(_cameFrom, holder(), _jumpIn, &HideableBush::Arrive);
        hero->SetHidden(true);
        SetAnimation(true);
        hero->mover()->SetPositionOverrider(this);
    }

    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float, float& speed, Vector3& forward) override
    {
        speed = 0;
        // Input is ignored during a jump, which also means that IsPushingOut() doesn't run and its
        // timer stands as it was.
        if (_jump.active())
            return _jumpPosition;
        // Only the direction counts: a slight push leans as far as a full one, and none brings him
        // back to the middle.
        Vector3 push = Math::Normalize(Vector3(input.x, 0, input.y));
        Vector3 leaning = holder() + push * _bushMovement;
        if (push != Math::zero)
            forward = push;
        // IsPushingOut() has to run on every frame of leaning, since it compares each push with
        // the last. After JumpOut() the jump's position is still oldPosition, so he doesn't jerk
        // in this frame.
        if (IsPushingOut(push) && JumpOut(oldPosition, push))
            return _jumpPosition;
        // Each call covers half of what is left: 0.2 from the goal becomes 0.1, then 0.05. The
        // pace therefore goes by calls, not by seconds.
        Vector3 position = Math::Lerp(oldPosition, leaning, 0.5f);
        // The hat follows sideways only and keeps its own height.
        if (_hatTransform) {
            Vector3 hat = _hatTransform->transform().position();
            _hatTransform->transform().SetPosition({position.x, hat.y, position.z});
        }
        return position;
    }

    void OnLateUpdate() override
    {
        bool isPossible = IsHidingPossible(*this, _park);
        if (_iconHidingDisallowed)
            _iconHidingDisallowed->SetActive(!isPossible);
        if (_iconHidingAllowed)
            _iconHidingAllowed->SetActive(isPossible);
        if (_player && !_player->mover()->hasPositionOverrider()) // something has taken him out of it
            Forget();
    }

    void OnDisable() override
    {
        HeroVolume::OnDisable();
        // Has to come before Forget(), which clears _player. Otherwise the mover would go on
        // asking a disabled bush for its position.
        if (_player)
            _player->mover()->RemovePositionOverrider(this);
        Forget();
    }

private:
    friend struct Description<HideableBush>;

    struct JumpTime {
        float duration = 0.3f;
        Curve curve = Curve::Line(0, 0, 1, 1);
        float delay = 0.1f;
    };
    friend struct Description<JumpTime>;

    Vector3 holder() const
    {
        return (_playerPositionHolder ? *_playerPositionHolder : object()).transform().position();
    }

    // ---- In ----

    void Jump(Vector3 from, Vector3 to, const JumpTime& time, void (HideableBush::*then)())
    {
        // Two jumps at once would both write _jumpPosition, and the older one could still call its
        // own ending.
        _jump.Kill();
        // The tween begins only after its delay, and until it writes a value GetNewPosition()
        // would return the end of the former jump.
        _jumpPosition = from;
        _jump = Tween::Between(this, from, to, time.duration, [this](Vector3 at) { _jumpPosition = at; })
                    .SetDelay(time.delay)
                    .SetEase(time.curve)
                    .OnComplete(this, then);
    }

    void Arrive()
    {
        // The timer isn't kept up during a jump, so a start left from an earlier stay would count
        // as a very long push and throw him out at once.
        _pushedSince.reset();
        if (!_hatAnim)
            return;
        _hatAnim->SetBool("isDeluxe", SettingsManager::useHatFruit);
        _hatAnim->SetBool("isVisible", true);
    }

    // ---- Out ----

    /// He has pushed the same way for long enough, and his hands are free.
    bool IsPushingOut(Vector3 push)
    {
        constexpr float sameWay = 1; // degrees from one frame to the next
        // Letting go or turning by more than a degree begins the count again. With the default
        // delay, a push held steady since second 5 is enough just after 5.3.
        if (push == Math::zero || Math::Angle(push, _lastPush) > sameWay)
            _pushedSince.reset();
        else if (!_pushedSince)
            _pushedSince = Time::now();
        _lastPush = push;
        auto* music = _player->Get<PlayerTuneController>();
        // A tune holds him in but doesn't stop the count, so if he has kept pushing long enough he
        // jumps as soon as it ends.
        return _pushedSince && Time::now() - *_pushedSince > _exitDelay && !(music && music->isPlayingTune());
    }

    /// Where he would stand beside the bush; none when there is no room.
    std::optional<Vector3> PlaceBeside(Vector3 way) const
    {
        auto* sphere = Get<SphereCollider>();
        // Half a unit beyond the edge: a radius of 1 gives a place 1.5 from the middle. Without a
        // sphere it is 0.5.
        Vector3 place = transform().position() + way * ((sphere ? sphere->radius() : 0) + 0.5f);
        place.y = _exitFloorPosition ? _exitFloorPosition->transform().position().y : _cameFrom.y;
        if (Vector3 ground; _player->mover()->CanMoveToPosition(place, ground, 0.4f))
            return ground;
        return {};
    }

    bool HasRoomBeside() const
    {
        // Tries twelve directions, 30 degrees apart. A gap that lies between two of them isn't
        // found.
        for (float yaw = 0; yaw < 360; yaw += 30)
            if (PlaceBeside(Math::Euler({0, yaw, 0}) * Math::forward))
                return true;
        return false;
    }

    /// False where he couldn't stand. With no room on any side he goes back to where he came from.
    bool JumpOut(Vector3 from, Vector3 way)
    {
        std::optional<Vector3> place = PlaceBeside(way);
        // This way is blocked but another is free, so he stays and may push elsewhere. Only when
        // all directions tried have failed does value_or() below fall back on _cameFrom; otherwise
        // he would be shut in.
        if (!place && HasRoomBeside())
            return false;
        SetAnimation(false);
        Jump(from, place.value_or(_cameFrom), _jumpOut, &HideableBush::Leave);
        return true;
    }

    // Runs when the jump out has landed, so he stays hidden and under the bush's control while in
    // the air. The overrider is removed first because Forget() clears _player.
    void Leave()
    {
        if (_player)
            _player->mover()->RemovePositionOverrider(this);
        Forget();
    }

    void Forget()
    {
        // Killed even without a hero, so that no jump can finish later and call Arrive() or
        // Leave() for a stay that is over.
        _jump.Kill();
        if (!_player)
            return;
        SetAnimation(false);
        _player->SetHidden(false);
        // Last, because SetAnimation() reaches the hero through it without a check.
        _player = nullptr;
    }

    // Needs _player. The hat is only taken away here; Arrive() shows it, so that it doesn't appear
    // before he has landed.
    void SetAnimation(bool isHiding)
    {
        if (CharacterAnimation* anim = _player->mover()->anim())
            anim->SetState("isHiding", isHiding);
        if (_hatAnim && !isHiding)
            _hatAnim->SetBool("isVisible", false);
    }

    float _exitDelay = 0.3f; // seconds of pushing
    Ref<SceneObject> _playerPositionHolder;
    Ref<SceneObject> _exitFloorPosition; // its height is the ground's; else that from which he came
    float _bushMovement = 0.2f;
    // With the defaults a jump ends 0.4 seconds after it is asked for: 0.1 of delay and 0.3 of
    // movement.
    JumpTime _jumpIn, _jumpOut;
    Ref<SceneObject> _iconHidingDisallowed;
    Ref<SceneObject> _iconHidingAllowed;
    Ref<Animator> _hatAnim; // what one still sees of him
    Ref<SceneObject> _hatTransform;

    Ref<IPark> _park;
    Ref<PlayerCharacter> _player; // who is in it, or on his way
    Vector3 _cameFrom{0};
    Tween _jump;
    Vector3 _jumpPosition{0};
    Vector3 _lastPush{0};
    std::optional<double> _pushedSince;
};
RECORD(HideableBush::JumpTime)
    .field("duration", &HideableBush::JumpTime::duration)
    .field("curve", &HideableBush::JumpTime::curve)
    .field("delay", &HideableBush::JumpTime::delay);
COMPONENT(HideableBush)
    .field("exitDelay", &HideableBush::_exitDelay)
    .field("playerPositionHolder", &HideableBush::_playerPositionHolder)
    .field("exitFloorPosition", &HideableBush::_exitFloorPosition)
    .field("bushMovement", &HideableBush::_bushMovement)
    .field("tweenJumpIn", &HideableBush::_jumpIn)
    .field("tweenJumpOut", &HideableBush::_jumpOut)
    .field("iconHidingDisallowed", &HideableBush::_iconHidingDisallowed)
    .field("iconHidingAllowed", &HideableBush::_iconHidingAllowed)
    .field("hatAnim", &HideableBush::_hatAnim)
    .field("hatTransform", &HideableBush::_hatTransform);
