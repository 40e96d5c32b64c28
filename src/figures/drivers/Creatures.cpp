/*
 * Gives characters small extras, mostly by turning outside events into animation states. Tune
 * events set and clear a state for the fish and the singer, the duck's state goes through the save
 * data, and the carrier prepares its skin changers at the start. The tune handlers are added in
 * OnStart or ManualStart, and from then on the events alone drive those states.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "figures/BaseCharacterAnimation.h"
#include "figures/looks/OrvanelSkinChanger.h"
#include "tunes/TuneContracts.h"

// Characters with one trait of their own. Code knows them as BaseCharacterAnimation, so they have no header.

/// Her happiness lasts.
struct DuckMotherCharacterAnimation : BaseCharacterAnimation, ISaveable {
    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override
    {
        // The saved key and the animator's name for the state differ: isHappy and is-happy. The
        // first animator speaks for the duck, and without one she is saved as not happy.
        data.SetBool("isHappy", !_anim.empty() && _anim.front() && _anim.front()->GetBool("is-happy"));
    }
    void Load(const SaveData& data) override { SetState("is-happy", data.GetBool("isHappy")); }
};

COMPONENT(DuckMotherCharacterAnimation).base<BaseCharacterAnimation>();

/// Any music excites them.
struct FishCharacterAnimation : BaseCharacterAnimation {
    void OnStart() override
    {
        BaseCharacterAnimation::OnStart();
        for (ITuneListener* each : _tuneListeners) {
            if (!each)
                continue;
            // The listeners share one state, so the latest event decides, whichever of them it
            // came from.
            each->OnStartTuneEffect().Add(this, [this](Tune, int) { SetState("isExcited", true); });
            each->OnStopTuneEffect().Add(this, [this](Tune) { SetState("isExcited", false); });
        }
    }

    std::vector<Ref<ITuneListener>> _tuneListeners;
};

COMPONENT(FishCharacterAnimation)
    .base<BaseCharacterAnimation>()
    .field("tuneListeners", &FishCharacterAnimation::_tuneListeners);

/// Carries somebody who looks like the hero.
struct TalloweeCarryOrvanelCharacterAnimation : BaseCharacterAnimation {
    void OnStart() override
    {
        BaseCharacterAnimation::OnStart();
        for (OrvanelSkinChanger* each : skinChangers())
            if (each)
                each->Initialize();
    }
};

COMPONENT(TalloweeCarryOrvanelCharacterAnimation).base<BaseCharacterAnimation>();

/// Lets a character sing along with the harmonica.
struct SeamonsterTuneAnimation : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        _tuneEffect->OnStartTuneEffect().Add(this, [this](Tune tune, int) { Sing(tune, true); });
        _tuneEffect->OnStopTuneEffect().Add(this, [this](Tune tune) { Sing(tune, false); });
        // Makes this a coroutine, which the returned Routine needs, though there is nothing to
        // wait for.
        co_return;
    }

    void Sing(Tune tune, bool isSinging)
    {
        // Other tunes are passed over at start and stop alike, so their end can't cut off the
        // singing.
        if (tune == Tune::Lure && _characterAnim)
            _characterAnim->SetState("isSinging", isSinging);
    }

    Ref<ITuneEffect> _tuneEffect;
    Ref<BaseCharacterAnimation> _characterAnim;
};

COMPONENT(SeamonsterTuneAnimation)
    .needs("tuneEffect", &SeamonsterTuneAnimation::_tuneEffect)
    .needs("characterAnim", &SeamonsterTuneAnimation::_characterAnim);
