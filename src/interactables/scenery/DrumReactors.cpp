/*
 * Lets beats of the drum wear down props: flowers lose their seeds, stages vanish, dust flies and
 * a log breaks. The four components work independently and subscribe to a tune effect's impact
 * event when they start. Those with a saved state bring back the matching look on load, and a
 * cluster already bare or a log already broken at its start doesn't subscribe at all.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/CharacterMessages.h"
#include "core/save/Guid.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "figures/props/DandelionAnimation.h"
#include "tunes/ImpactCountTuneEffect.h"

// What each beat of the drum takes away, bit by bit. Code never asks for these components, so they have no header.

// ---- Dandelions ----

/// Each beat blows the seeds off one more of its flowers.
struct DandelionCluster : Saver {
    void OnStart() override
    {
        if (!IsBare())
            _impactListener->OnTriggerTuneImpact().Add(this, &DandelionCluster::Trigger);
    }

    void Trigger(Tune, int, TuneImpactEmitter&)
    {
        // The subscription outlasts the last flower, so a later beat has to be turned away before
        // it indexes past the end of the list.
        if (IsBare())
            return;
        // An empty entry still uses up a beat, as the count goes up regardless.
        if (DandelionAnimation* next = _dandelions[_dandelionsTriggered])
            next->Impact();
        constexpr int seeds = 30;
        if (_dandelionParticles)
            _dandelionParticles->Emit(seeds, {.shapeAtPosition = true});
        ++_dandelionsTriggered;
        CheckIfComplete();
    }

    // An empty list counts as bare from the start.
    bool IsBare() const { return _dandelionsTriggered >= int(_dandelions.size()); }

    void CheckIfComplete()
    {
        if (!IsBare())
            return;
        _impactListener->SetReacting(false);
        _impactListener->object().SetActive(false);
    }

    void Save(SaveData& data) override { data.SetInt("dandelionsTriggered", _dandelionsTriggered); }

    void Load(const SaveData& data) override
    {
        // The list may be shorter than when the game was saved: 7 saved with 5 flowers now becomes
        // 5, so the loop below stays in range.
        _dandelionsTriggered = std::clamp(data.GetInt("dandelionsTriggered"), 0, int(_dandelions.size()));
        if (_dandelionsTriggered == 0)
            return;
        for (int i = 0; i < _dandelionsTriggered; ++i)
            if (_dandelions[i])
                _dandelions[i]->HidePappus();
        // The effect keeps a count of its own, which has to match the flowers already blown.
        _impactListener->SetImpactCount(_dandelionsTriggered);
        CheckIfComplete();
    }

    Ref<ImpactCountTuneEffect> _impactListener;
    Ref<ParticleSystem> _dandelionParticles;
    std::vector<Ref<DandelionAnimation>> _dandelions; // in the order in which they lose their heads
    int _dandelionsTriggered = 0;
};

COMPONENT(DandelionCluster)
    .base<Saver>()
    .needs("impactListener", &DandelionCluster::_impactListener)
    .field("dandelionParticles", &DandelionCluster::_dandelionParticles)
    .field("dandelions", &DandelionCluster::_dandelions);

// ---- What goes in stages ----

/// Each beat hides one more of its stages.
struct ImpactStateController : Saver, IOrvanelBehaviour {
    struct Stage {
        std::vector<Ref<SceneObject>> stageObjects;
    };

    Routine ManualStart() override
    {
        _impactListener->OnTriggerTuneImpact().Add(this, [this](Tune, int, TuneImpactEmitter&) {
            UpdateActiveObjects(_impactListener->impactCount());
        });
        co_return;
    }

    // Stages below activeStage are hidden, the others shown: with 4 stages and 2 beats, 0 and 1
    // are gone and 2 and 3 stand. It sets everything anew, so a beat and a load can both use it.
    // An object listed in several stages follows the last one, as later calls override earlier
    // ones.
    void UpdateActiveObjects(int activeStage)
    {
        for (int i = 0; i < int(_stages.size()); ++i)
            for (const Ref<SceneObject>& each : _stages[i].stageObjects)
                if (each)
                    each->SetActive(i >= activeStage);
    }

    void Save(SaveData& data) override
    {
        // The stage isn't kept here; the listener's count is the whole state.
        if (_impactListener)
            data.SetInt("impactCount", _impactListener->impactCount());
    }

    void Load(const SaveData& data) override
    {
        // Comes first, as the stages shown below are read back from the listener.
        _impactListener->SetImpactCount(data.GetInt("impactCount"));
        if (_impactListener->GetProgress() >= 1) // or the next beat would complete it once more
            _impactListener->SetComplete(false, nullptr);
        UpdateActiveObjects(_impactListener->impactCount());
    }

    Ref<ImpactCountTuneEffect> _impactListener;
    std::vector<Stage> _stages;
};

RECORD(ImpactStateController::Stage).field("stageObjects", &ImpactStateController::Stage::stageObjects);
COMPONENT(ImpactStateController)
    .base<Saver>()
    .needs("impactListener", &ImpactStateController::_impactListener)
    .field("stages", &ImpactStateController::_stages);

// ---- Dust ----

struct OnImpactParticleSpawner : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        if (_activateTrigger)
            _activateTrigger->OnTriggerTuneImpact().Add(this, [this](Tune, int, TuneImpactEmitter&) {
                // A beat while the dust still plays doesn't start it again.
                if (particles && !particles->isPlaying())
                    particles->Play();
            });
        co_return;
    }

    Ref<ParticleSystem> particles;
    Ref<ITuneImpactListener> _activateTrigger;
};

COMPONENT(OnImpactParticleSpawner)
    .needs("particles", &OnImpactParticleSpawner::particles)
    .field("activateTrigger", &OnImpactParticleSpawner::_activateTrigger);

// ---- A log ----

/// Jolts with each beat, and breaks when something completes. It is satisfied while it is whole.
struct BreakableLog : Saver, INotifyingInteractionRequirement, IOrvanelBehaviour {
    bool isSatisfied() const override { return !_isComplete; }
    Event<>& onChanged() override { return _onChanged; }

    Routine ManualStart() override
    {
        // A log broken in a saved game needs none of the subscriptions below, so a further
        // completion can't break it again.
        if (_isComplete)
            co_return;
        _trigger->OnTriggerTuneImpact().Add(
            this, [this](Tune, int, TuneImpactEmitter&) { _logAnimator->SetTrigger("impact"); });
        _completable->OnComplete().Add(this, &BreakableLog::Break);
        Messenger::AddListener<NAnimationEvent, &BreakableLog::OnAnimationEvent>(this,
                                                                                 &_logAnimator->object());
    }

    void Break()
    {
        _logAnimator->SetTrigger("break");
        StopDust();
        // Set before the event, as listeners ask isSatisfied(), which is false from here on.
        _isComplete = true;
        _onChanged();
    }

    // Dust comes with the animation's own event, not with the beat, so it keeps time with the
    // movement seen.
    void OnAnimationEvent(NAnimationEvent& message)
    {
        constexpr int dust = 15;
        if (message.eventName == "AudioImpact" && _woodDustParticles)
            _woodDustParticles->Emit(dust);
    }

    void StopDust()
    {
        if (_woodDustParticles)
            _woodDustParticles->emits = false;
    }

    void Save(SaveData& data) override { data.SetBool("complete", _isComplete); }

    void Load(const SaveData& data) override
    {
        _isComplete = data.GetBool("complete");
        if (_isComplete)
            ResetToComplete();
    }

    // Uses the instant trigger instead of the break animation and, unlike Break(), doesn't tell
    // onChanged().
    void ResetToComplete()
    {
        _logAnimator->SetTrigger("breakInstant");
        StopDust();
        if (_tuneReactorGO)
            _tuneReactorGO->SetActive(false);
    }

    Ref<Animator> _logAnimator;
    Ref<ITuneImpactListener> _trigger;
    Ref<ICompletable> _completable;
    Ref<ParticleSystem> _woodDustParticles;
    Ref<SceneObject> _tuneReactorGO; // hidden where the log was broken before
    bool _isComplete = false;
    Event<> _onChanged;
};

COMPONENT(BreakableLog)
    .base<Saver>()
    .needs("logAnimator", &BreakableLog::_logAnimator)
    .needs("trigger", &BreakableLog::_trigger)
    .needs("completable", &BreakableLog::_completable)
    .field("woodDustParticles", &BreakableLog::_woodDustParticles)
    .field("tuneReactorGO", &BreakableLog::_tuneReactorGO);
