#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/TuneMessages.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "levels/LevelManager.h"

// Sounds that follow the level and the hero. Code never asks for these components, so they have no header.

/// Keeps the object with a level's sounds silent until the level can be played.
struct LevelAudioStart : Component {
    void OnCreate() override
    {
        if (!LevelManager::isReady()) // else its chunk came later
            Silence();
        Messenger::AddPersistentListener<NLevelReady, &LevelAudioStart::Sound>(this);
        Messenger::AddPersistentListener<NLevelUnloading, &LevelAudioStart::Silence>(this);
    }

    void Sound() { _audioObject->SetActive(true); }
    void Silence() { _audioObject->SetActive(false); }

    Ref<SceneObject> _audioObject;
};

COMPONENT(LevelAudioStart).needs("audioObject", &LevelAudioStart::_audioObject);

/// One sound inside its trigger volume, another outside. The story's end switches them, too.
struct SwapSoundEmitters : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<CSwapEndMusic, &SwapSoundEmitters::OnSwapEndMusic>(this);
    }

    void OnTriggerEnter(Collider& other) override { OnPassed(other, true); }
    void OnTriggerExit(Collider& other) override { OnPassed(other, false); }
    void OnSwapEndMusic(CSwapEndMusic& message) { Swap(message.startEndMusic); }

    void OnPassed(const Collider& other, bool enters)
    {
        if (_isInside == enters || _collisionTag.empty() || other.object().tag() != _collisionTag)
            return;
        _isInside = enters;
        Swap(enters);
    }

    void Swap(bool entered)
    {
        AudioUtils::StopSound(entered ? _emitterOnExit : _emitterOnEnter);
        AudioUtils::StartSound(entered ? _emitterOnEnter : _emitterOnExit);
    }

    Ref<SoundEventEmitter> _emitterOnEnter;
    Ref<SoundEventEmitter> _emitterOnExit;
    TagName _collisionTag; // what counts

    std::optional<bool> _isInside; // none until something came or went
};

COMPONENT(SwapSoundEmitters)
    .field("emitterOnEnter", &SwapSoundEmitters::_emitterOnEnter)
    .field("emitterOnExit", &SwapSoundEmitters::_emitterOnExit)
    .field("collisionTag", &SwapSoundEmitters::_collisionTag);

/// Tells sounds of climbing what the hero climbs on.
struct ClimbSurfaceParameterController : Component {
    void OnCreate() override
    {
        using Self = ClimbSurfaceParameterController;
        Messenger::AddPersistentListener<NClimbSurfaceSet, &Self::OnClimbSurfaceSet>(this);
        Messenger::AddPersistentListener<NClimbEnd, &Self::OnClimbEnd>(this);
    }

    void OnClimbSurfaceSet(NClimbSurfaceSet& message)
    {
        _isClimbing = true;
        _surface = message.surface;
    }
    void OnClimbEnd() { _isClimbing = false; }

    void OnUpdate() override
    {
        if (!_isClimbing)
            return;
        for (const Ref<SoundEventEmitter>& emitter : _emitters)
            if (emitter)
                emitter->SetParameter("ClimbSurface", float(_surface));
    }

    std::vector<Ref<SoundEventEmitter>> _emitters;

    bool _isClimbing = false;
    OrvanelClimbSurface _surface{};
};

COMPONENT(ClimbSurfaceParameterController).field("emitters", &ClimbSurfaceParameterController::_emitters);
