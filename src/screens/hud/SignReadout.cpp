/*
 * Shows a sign count for the park the hero is in, and a small fire whenever a sign burns. Entering
 * a park sets _currentPark and may show the object; leaving it, completing it or unloading the
 * level clears and hides both. The listeners are added before the object hides itself in OnStart.
 */
#include "core/messages/LevelMessages.h"
#include "core/messages/ParkMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"

/// Counts the signs that the hero has pulled down in the park where he is. It hears all while it is hidden.
struct SignReadout : Component {
    void OnStart() override
    {
        using Self = SignReadout;
        Messenger::AddPersistentListener<NBonfireBurnSign, &Self::OnBurnSign>(this);
        Messenger::AddPersistentListener<NParkRulesUpdated, &Self::OnRulesUpdated>(this);
        Messenger::AddPersistentListener<NParkPlayerEnter, &Self::OnEnter>(this);
        Messenger::AddPersistentListener<NParkPlayerExit, &Self::Leave>(this);
        Messenger::AddPersistentListener<NParkStatusChanged, &Self::OnStatusChanged>(this);
        Messenger::AddPersistentListener<NLevelUnloading, &Self::Leave>(this);
        _burnCanvasGroup->object().SetActive(false);
        object().SetActive(false);
    }

    void OnEnter(NParkPlayerEnter& message)
    {
        _currentPark = message.park;
        object().SetActive(message.showSigncounterHud);
    }

    void Leave()
    {
        _currentPark = nullptr;
        object().SetActive(false);
    }

    void OnStatusChanged(NParkStatusChanged& message)
    {
        if (_currentPark && _currentPark->id() == message.id && message.status == ParkStatus::Complete)
            Leave();
    }

    void OnRulesUpdated(NParkRulesUpdated& message)
    {
        // While shown, only the current park may change the text. While hidden any park may, so
        // that the numbers can be there before the readout appears.
        if (object().activeSelf() && message.park != _currentPark)
            return;
        // With 8 signs in all and 5 still standing the text is "3 / 8".
        int pulledDown = message.totalSignsCount - message.activeSignsCount;
        _signCount->SetText(std::to_string(pulledDown) + " / " + std::to_string(message.totalSignsCount));
    }

    /// A small fire hops and goes out.
    void OnBurnSign()
    {
        CanvasGroup& fire = *_burnCanvasGroup;
        // Fades left from the sign before would otherwise fight with the new ones, or switch the
        // fire off too early.
        Tween::KillAll(&fire);
        fire.SetAlpha(0);
        fire.object().SetActive(true);
        Tween::Fade(fire, 1, 0.3f).SetDelay(_burnFadeInDelay).OnComplete(this, [this] {
            Transform& place = _burnCanvasGroup->transform();
            // Brings a running hop to its end first, because the new one takes the present
            // position as its ground.
            Tween::FinishAll(place);
            Tween::MoveLocal(place, place.localPosition() + Vector3(0, 30, 0), 0.3f)
                .SetEase(Ease::InOutQuart)
                .SetLoops(2, true);
        });
        // Both delays count from the burning of the sign. By default the fire fades in from 1 to
        // 1.3 seconds, and out from 4 to 5.
        Tween::Fade(fire, 0, 1).SetDelay(_burnFadeoutDelay).OnComplete(this, [this] {
            _burnCanvasGroup->object().SetActive(false);
        });
    }

    Ref<Label> _signCount;
    Ref<CanvasGroup> _burnCanvasGroup; // the fire
    float _burnFadeInDelay = 1;
    float _burnFadeoutDelay = 4;
    Ref<IPark> _currentPark;
};

COMPONENT(SignReadout)
    .needs("signCount", &SignReadout::_signCount)
    .needs("burnCanvasGroup", &SignReadout::_burnCanvasGroup)
    .field("burnFadeInDelay", &SignReadout::_burnFadeInDelay)
    .field("burnFadeoutDelay", &SignReadout::_burnFadeoutDelay);
