/*
 * Shows an anthill whose animation follows the progress of a tune, until it is completed for good.
 * Tune events store the progress and emit ants, while OnUpdate() hands the stored value to the
 * animator at a low, fixed rate. Complete() serves both the end of the tune and a hill that was
 * finished in a saved game, and from then on the updates leave the animator alone.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/run/Time.h"
#include "tunes/TuneContracts.h"

/// Swells and empties while a tune is played to it, until all ants have gone. Code never asks for it, so it has no
/// header.
struct Anthill : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // A finished hill gets its final look at once and subscribes to nothing.
        if (_isCompleted) {
            if (_tuneTargetGO)
                _tuneTargetGO->SetActive(false);
            Complete();
            co_return;
        }
        _tuneListener->SetReacting(true);
        _tuneListener->OnProgressChanged().Add(this, &Anthill::OnProgress);
        _tuneListener->OnComplete().Add(this, &Anthill::Complete);
        _hillAnimator->SetFloat("hillProgress", 0);
        _isInitialized = true;
    }

    void OnProgress(float progress, float delta)
    {
        _hillProgress = progress;
        // A change of exactly 0 counts as returning. Either system may be unset.
        if (ParticleSystem* ants = delta > 0 ? _antsFleeing : _antsReturning)
            ants->Emit(1);
    }

    void Complete()
    {
        _isCompleted = true;
        _hillProgress = 1;
        // Set directly, since OnUpdate() stops once _isCompleted is set and would never pass on
        // the last value.
        _hillAnimator->SetFloat("hillProgress", 1);
        _hillRenderer->overrides.SetColor("_Ant_Color", {0, 0, 0, 0});
        if (_hillColliders)
            _hillColliders->SetActive(false);
    }

    /// It moves in steps, as if drawn by hand.
    void OnUpdate() override
    {
        if (!_isInitialized || _isCompleted || _framerate <= 0)
            return;
        float step = 1 / float(_framerate);
        _accumulatedTime += Time::delta();
        // At 8 per second a step lasts 0.125 seconds: 0.3 seconds make 2 steps due and leave 0.05.
        // After a hitch of 1 second 8 are due but 4 are taken, and the other 0.5 seconds stay in
        // _accumulatedTime for the next frames.
        int due = std::min(int(_accumulatedTime / step), _maxFrameSkip);
        if (due <= 0)
            return;
        _accumulatedTime -= float(due) * step;
        _hillAnimator->SetFloat("hillProgress", _hillProgress);
    }

    Ref<ITuneProgressEffect> _tuneListener;
    Ref<MeshRenderer> _hillRenderer;
    Ref<Animator> _hillAnimator;
    Ref<SceneObject> _hillColliders;
    int _framerate = 8;
    int _maxFrameSkip = 4; // steps caught up in one frame
    Ref<ParticleSystem> _antsFleeing;
    Ref<ParticleSystem> _antsReturning;
    Ref<SceneObject> _tuneTargetGO;

    float _hillProgress = 0;
    float _accumulatedTime = 0;
    bool _isInitialized = false;
    bool _isCompleted = false;
};

COMPONENT(Anthill)
    .base<Saver>()
    .needs("tuneListener", &Anthill::_tuneListener)
    .needs("hillRenderer", &Anthill::_hillRenderer)
    .needs("hillAnimator", &Anthill::_hillAnimator)
    .field("hillColliders", &Anthill::_hillColliders)
    .field("framerate", &Anthill::_framerate)
    .field("maxFrameSkip", &Anthill::_maxFrameSkip)
    .field("antsFleeing", &Anthill::_antsFleeing)
    .field("antsReturning", &Anthill::_antsReturning)
    .field("tuneTargetGO", &Anthill::_tuneTargetGO)
    .saved("Complete", &Anthill::_isCompleted);
