/*
 * Walks a character through a short scene, one action per call of Step. A counter picks the
 * action: four calls show the character at the window, end that state, bring it out of the door
 * and make it happy, and a fifth puts things back. OnStart has to run before that, since it
 * records the position to which Reset returns.
 */
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/tween/TweenSlot.h"
#include "figures/BaseCharacterAnimation.h"

/// Plays Bramwistle's scene of the window and the door step by step, and then from its start.
struct BramwistleAnimationTester : Component {
    void OnStart() override { _startPos = _characterAnim->transform().position(); }

    void Step()
    {
        // The counter moves on before the action runs. After case 3 it is 4, reaches _maxState and
        // becomes -1; the next call falls to default, resets and leaves 0, so the one after that
        // starts at the window again.
        switch (_state++) {
        case 0:
            ShowAtWindow();
            break;
        case 1:
            _characterAnim->SetState("isAtWindow", false);
            break;
        case 2:
            ComeOutOfTheDoor();
            break;
        case 3:
            _characterAnim->SetState("isHappy", true);
            break;
        default:
            Reset();
        }
        if (_state >= _maxState)
            _state = -1;
    }

    void ShowAtWindow()
    {
        _characterAnim->transform().SetPosition(_windowPosition->transform().position());
        Mirror(true);
        _characterAnim->SetMoveSpeedAndDirection(0, _windowPosition->transform().forward(), false);
        _characterAnim->SetState("isAtWindow", true);
    }

    void ComeOutOfTheDoor()
    {
        Transform& place = _characterAnim->transform();
        place.SetPosition(_doorStartPosition->transform().position());
        _walk = Tween::Move(place, _doorEndPosition->transform().position(), 0.83f);
        Mirror(false);
        _characterAnim->SetState("isAtDoor", true);
        _houseAnim->SetBool("isOpen", true);
    }

    void Reset()
    {
        // Stopped first, because a walk still running would go on moving the character after
        // _startPos is set below.
        _walk.Kill();
        for (const char* state : {"isHappy", "isAtDoor", "isAtWindow"})
            _characterAnim->SetState(state, false);
        _characterAnim->SetTrigger("reset");
        _houseAnim->SetBool("isOpen", false);
        _houseAnim->SetTrigger("reset");
        _characterAnim->transform().SetPosition(_startPos);
    }

    void Mirror(bool isMirrored)
    {
        // The flip is a negative x scale on the first child, so the character's own transform
        // keeps its scale. Without children nothing is mirrored.
        const auto& children = _characterAnim->object().children();
        if (!children.empty())
            children.front()->transform().SetLocalScale({isMirrored ? -1 : 1, 1, 1});
    }

    Ref<BaseCharacterAnimation> _characterAnim;
    Ref<SceneObject> _windowPosition, _doorStartPosition, _doorEndPosition;
    Ref<Animator> _houseAnim;
    int _state = 0;
    int _maxState = 4;

    Vector3 _startPos{0};
    TweenSlot _walk;
};

COMPONENT(BramwistleAnimationTester)
    .needs("characterAnim", &BramwistleAnimationTester::_characterAnim)
    .needs("windowPosition", &BramwistleAnimationTester::_windowPosition)
    .needs("doorStartPosition", &BramwistleAnimationTester::_doorStartPosition)
    .needs("doorEndPosition", &BramwistleAnimationTester::_doorEndPosition)
    .needs("houseAnim", &BramwistleAnimationTester::_houseAnim)
    .field("state", &BramwistleAnimationTester::_state)
    .field("maxState", &BramwistleAnimationTester::_maxState)
    .call("Step", &BramwistleAnimationTester::Step);
