#include "ai/Scares.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/ComponentSetTrigger.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"
#include "figures/drivers/GhostCharacterAnimation.h"

// Ghosts scare what comes near. Code never asks for these components, so they have no header.

/// By its own touch.
struct Ghost : ComponentSetTrigger<IGhostScareTarget> {
    void OnAddInternal(IGhostScareTarget& target, Collider&) override
    {
        target.SetScared(true);
        if (_anim)
            _anim->SetTrigger("Scare");
        if (_scareSound)
            _scareSound->Play();
    }

    void OnRemoveInternal(IGhostScareTarget& target, Collider*) override { target.SetScared(false); }

    Ref<BaseCharacterAnimation> _anim;
    Ref<SoundEventEmitter> _scareSound;
};

COMPONENT(Ghost).field("anim", &Ghost::_anim).field("scareSound", &Ghost::_scareSound);

/// In a volume around one.
struct GhostScareZone : ComponentSetTrigger<IGhostScareTarget> {
    void OnAddInternal(IGhostScareTarget& target, Collider&) override
    {
        target.SetScared(true);
        if (!_anim)
            return;
        _anim->SetState("isScaring", true);
        if (auto* ghost = dynamic_cast<GhostCharacterAnimation*>(_anim.get()))
            ghost->TriggerScareAudio();
        _scaring.Start(this, EndScare());
    }

    void OnRemoveInternal(IGhostScareTarget& target, Collider*) override { target.SetScared(false); }

    Routine EndScare()
    {
        co_await RealSeconds{_scareDuration};
        if (_anim)
            _anim->SetState("isScaring", false);
    }

    Ref<BaseCharacterAnimation> _anim;
    float _scareDuration = 3; // real seconds
    RoutineSlot _scaring;
};

COMPONENT(GhostScareZone)
    .field("anim", &GhostScareZone::_anim)
    .field("scareDuration", &GhostScareZone::_scareDuration);
