/*
 * Unrolls a rope ladder and tells listeners when it hangs. A trigger on RopeLadder starts the
 * animation and the sounds; tween callbacks then lead from UnrollLadder through RollStart to
 * RollComplete, while OnUpdate turns the falling bundle, stretches the rope and lays planks.
 * RollComplete raises the event on which RopeLadder counts as satisfied. Both resets skip the
 * movement and put bundle, planks and flags straight into one end state.
 */
#include "interactables/climbing/RopeLadder.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"

COMPONENT(RopeLadder)
    .needs("ropeLadderAnimation", &RopeLadder::_ropeLadderAnimation)
    .field("dropSound", &RopeLadder::_dropSound)
    .field("dropLoopSound", &RopeLadder::_dropLoopSound)
    .field("dropEndSound", &RopeLadder::_dropEndSound);

// The parts listed as needed are used below without a null check.
COMPONENT(RopeLadderAnimation)
    .field("plankBundleFallSpeed", &RopeLadderAnimation::_plankBundleFallSpeed)
    .field("plankSpacing", &RopeLadderAnimation::_plankSpacing)
    .needs("topPosition", &RopeLadderAnimation::_topPosition)
    .needs("bottomPosition", &RopeLadderAnimation::_bottomPosition)
    .needs("plankBundle", &RopeLadderAnimation::_plankBundle)
    .needs("lineRenderer", &RopeLadderAnimation::_lineRenderer)
    .needs("plankHolder", &RopeLadderAnimation::_plankHolder)
    .needs("plankTemplate", &RopeLadderAnimation::_plankTemplate);

// ---- The ladder ----

void RopeLadder::CriticalAwake()
{
    _ropeLadderAnimation->OnRopeLadderAnimationComplete.Add(this, &RopeLadder::OnRollComplete);
}

void RopeLadder::Trigger()
{
    // A repeated trigger stops here: only the end of a roll or a reset stops the loop sound, so
    // without a new roll it would go on.
    if (!_ropeLadderAnimation->UnrollLadder())
        return;
    AudioUtils::PlaySound(_dropSound);
    AudioUtils::StartSound(_dropLoopSound);
}

void RopeLadder::OnRollComplete()
{
    _rollComplete = true;
    AudioUtils::PlaySound(_dropEndSound);
    AudioUtils::StopSound(_dropLoopSound);
}

void RopeLadder::ResetToState(bool complete)
{
    // A reset may come in the middle of a roll, and ResetLadder kills the move whose end would
    // have stopped this sound.
    AudioUtils::StopSound(_dropLoopSound);
    if (complete)
        _ropeLadderAnimation->ResetLadderUnrolled();
    else
        _ropeLadderAnimation->ResetLadder();
    // Needed above all for the rolled-up case, where no completion event comes to change it.
    _rollComplete = complete;
}

// ---- How it moves ----

bool RopeLadderAnimation::UnrollLadder()
{
    if (_hasTriggered || _rollComplete)
        return false;
    _hasTriggered = true;
    _planksToMake = CountPlanks();
    _bundleMove = Tween::Move(_plankBundle->transform(), _topPosition->transform().position(), 0.15f)
                      .SetDelay(0.1f)
                      .SetEase(Ease::OutCirc)
                      .OnComplete(this, &RopeLadderAnimation::RollStart);
    return true;
}

void RopeLadderAnimation::RollStart()
{
    _isRolling = true;
    _bundleMove =
        Tween::Move(_plankBundle->transform(), _bottomPosition->transform().position(), _plankBundleFallSpeed)
            .SetBySpeed()
            .SetEase(Ease::InCirc)
            .OnComplete(this, [this] { RollComplete(true); });
}

void RopeLadderAnimation::OnUpdate()
{
    if (!_hasTriggered)
        return;
    Transform& bundle = _plankBundle->transform();
    _prevHeight = _currentHeight;
    _currentHeight = bundle.localPosition().y;
    // A fall of 0.01 with a delta of 0.02 gives 0.02 * 40000 * 0.01 = 8. A rise turns the bundle
    // the other way.
    float roll = Time::delta() * 40000 * (_prevHeight - _currentHeight);
    bundle.SetLocalRotation(bundle.localRotation() * Math::Euler({-roll, 0, 0}));
    if (!_isRolling)
        return;
    HangRopeTo(bundle.localPosition());
    // With a spacing of 0.5 the first plank comes below a local height of -0.5, the second below
    // -1. One frame lays one plank at most; RollComplete adds those that a fast fall left out.
    if (_currentHeight + _plankSpacing < -_plankSpacing * float(_planksMade))
        GeneratePlank(true);
}

int RopeLadderAnimation::CountPlanks() const
{
    // Local heights are compared, so both ends need the same parent. A height of 3.2 with a
    // spacing of 0.5 gives 6.4, cut to 6 planks.
    float height = std::abs(_topPosition->transform().localPosition().y -
                            _bottomPosition->transform().localPosition().y);
    return _plankSpacing > 0 ? int(height / _plankSpacing) : 0;
}

void RopeLadderAnimation::GeneratePlank(bool isAnimating)
{
    // Counted before placing, so the last plank has share 1 and sits at the bottom: 6 planks on a
    // height of 3.2 hang about 0.53 apart.
    ++_planksMade;
    Transform& plank = Clone(*_plankTemplate, _plankHolder).transform();
    plank.SetPosition(Math::Lerp(_topPosition->transform().position(),
                                 _bottomPosition->transform().position(),
                                 float(_planksMade) / float(_planksToMake)));
    if (isAnimating)
        Tween::ShakePosition(plank, {0, 0.1f, 0}, 0.5f);
}

void RopeLadderAnimation::RollComplete(bool isAnimating)
{
    while (_planksMade < _planksToMake)
        GeneratePlank(isAnimating);
    // Only the children's renderers go off. The bundle itself stays, since its place still gives
    // the rope its end.
    ShowBundle(false);
    HangRopeTo(_plankBundle->transform().localPosition());
    _isRolling = false;
    _rollComplete = true;
    OnRopeLadderAnimationComplete();
}

void RopeLadderAnimation::ResetLadder()
{
    _bundleMove.Kill();
    _plankBundle->transform().SetLocalRotation(Math::identity);
    _plankBundle->transform().SetLocalPosition({0, 0, -0.5f});
    HangRopeTo({0, -0.3f, -1});
    RemovePlanks();
    ShowBundle(true);
    _rollComplete = _hasTriggered = _isRolling = false;
    _planksToMake = 0;
    // Matches the bundle's local height of 0 set above, so the next roll starts without a false
    // jump.
    _prevHeight = _currentHeight = 0;
}

void RopeLadderAnimation::ResetLadderUnrolled()
{
    _bundleMove.Kill();
    RemovePlanks();
    _plankBundle->transform().SetPosition(_bottomPosition->transform().position());
    _planksToMake = CountPlanks();
    RollComplete(false);
    // RollComplete does not set this, and without it BreakUnrolledLadder would ignore the ladder.
    _hasTriggered = true;
}

void RopeLadderAnimation::RemovePlanks()
{
    // Walks a copy, because destroying a plank at once changes the holder's own list.
    for (SceneObject* plank : std::vector<SceneObject*>(_plankHolder->children()))
        DestroyNow(plank);
    _planksMade = 0;
}

void RopeLadderAnimation::ShowBundle(bool shown)
{
    for (SceneObject* part : _plankBundle->children())
        if (auto* renderer = part->Get<MeshRenderer>())
            renderer->SetEnabled(shown);
}

void RopeLadderAnimation::HangRopeTo(Vector3 end)
{
    // Without points, size() - 1 would wrap round to a huge index.
    if (!_lineRenderer->points.empty())
        _lineRenderer->SetPoint(_lineRenderer->points.size() - 1, end);
}

void RopeLadderAnimation::BreakUnrolledLadder()
{
    if (!_hasTriggered)
        return;
    // Tossed anew for each choice: about half the planks fall, a quarter tilt one way and a
    // quarter the other.
    auto isHeads = [] { return Random::Value() > 0.5f; };
    for (SceneObject* plank : _plankHolder->children()) {
        if (isHeads())
            Tween::Move(plank->transform(), _bottomPosition->transform().position(), 5)
                .SetBySpeed()
                .SetEase(Ease::InCirc)
                .SetDelay(Random::Range(0.f, 0.25f));
        else
            Tween::RotateLocal(plank->transform(), {0, 0, isHeads() ? 30.f : -30.f}, 0.5f)
                .SetEase(Ease::OutBounce);
    }
}

// ---- Breaking it ----

/// An effect that breaks a hanging ladder.
struct RopeLadderBreakHelper : Component, ITriggerEffect {
    void Trigger() override
    {
        if (_ropeLadderAnimation)
            _ropeLadderAnimation->BreakUnrolledLadder();
    }

    Ref<RopeLadderAnimation> _ropeLadderAnimation;
};

COMPONENT(RopeLadderBreakHelper).needs("ropeLadderAnimation", &RopeLadderBreakHelper::_ropeLadderAnimation);
