#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "tunes/TuneReactor.h"
#include "tunes/movers/TuneToggleMover.h"

// Sounds of what answers tunes. Code never asks for these components, so they have no header. Every sound may be left
// out.

/// What is heard when music reaches a thing, while it does, and when the thing is done.
template <class Answering>
struct AnswerSounds : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        if (auto* held = dynamic_cast<ITuneListener*>(_tuneReactor.get())) {
            held->OnStartTuneEffect().Add(this, [this](Tune, int) {
                AudioUtils::StartSound(_followSound);
                AudioUtils::PlaySoundInstance(_startSound);
            });
            held->OnStopTuneEffect().Add(this, [this](Tune) {
                AudioUtils::StopSound(_followSound);
                if (_tuneReactor && !_tuneReactor->isComplete())
                    AudioUtils::PlaySoundInstance(_stopSound);
            });
        }
        if (auto* beaten = dynamic_cast<ITuneImpactListener*>(_tuneReactor.get()))
            beaten->OnTriggerTuneImpact().Add(
                this, [this](Tune, int, TuneImpactEmitter&) { AudioUtils::PlaySoundInstance(_impactSound); });
        _tuneReactor->OnComplete().Add(this, [this] { AudioUtils::PlaySoundInstance(_completeSound); });
        co_return;
    }

    Ref<Answering> _tuneReactor;
    Ref<SoundEventEmitter> _followSound; // while the tune is held
    Ref<SoundEventEmitter> _startSound;
    Ref<SoundEventEmitter> _stopSound; // unless it is complete
    Ref<SoundEventEmitter> _impactSound;
    Ref<SoundEventEmitter> _completeSound;

    static constexpr auto describe = [](auto& type) {
        type.needs("tuneReactor", &AnswerSounds::_tuneReactor)
            .field("followSound", &AnswerSounds::_followSound)
            .field("startSound", &AnswerSounds::_startSound)
            .field("stopSound", &AnswerSounds::_stopSound)
            .field("completeSound", &AnswerSounds::_completeSound);
    };
};

using TuneEffectSoundController = AnswerSounds<IBaseTuneEffect>;
using TuneReactorSoundController = AnswerSounds<TuneReactor>;
COMPONENT(TuneEffectSoundController)
    .with(TuneEffectSoundController::describe)
    .field("impactSound", &TuneEffectSoundController::_impactSound);
COMPONENT(TuneReactorSoundController).with(TuneReactorSoundController::describe);

/// A boulder that a tune lets fall is heard when it arrives.
struct BoulderFallingPlatformSoundController : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _tuneToggleMover->OnMoveTweenComplete.Add(this, [this] { AudioUtils::PlaySound(_fallImpactSound); });
        co_return;
    }

    Ref<TuneToggleMover> _tuneToggleMover;
    Ref<SoundEventEmitter> _fallImpactSound;
};

COMPONENT(BoulderFallingPlatformSoundController)
    .needs("tuneToggleMover", &BoulderFallingPlatformSoundController::_tuneToggleMover)
    .field("fallImpactSound", &BoulderFallingPlatformSoundController::_fallImpactSound);
