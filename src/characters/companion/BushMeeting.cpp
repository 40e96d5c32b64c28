#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "dialogue/DialogueManager.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "engine/run/RoutineSlot.h"

/// A bush that rustles now and then. When the hero comes near, somebody talks out of it. As a requirement it is satisfied
/// once he has heard that.
struct QuellipBushMeetingTrigger : HeroVolume<Saver>, IOrvanelBehaviour, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return _hasSpoken; }
    Event<>& onChanged() override { return _onChanged; }

    Routine ManualStart() override
    {
        if (!_isTriggered) {
            Show("Attention");
            _rustling.Start(this, WaitForRustle());
        }
        co_return;
    }

    Routine WaitForRustle()
    {
        while (true) {
            co_await Seconds{Random::Range(_rustleDelay.x, _rustleDelay.y)};
            AudioUtils::PlaySound(_rustleSound);
            if (_bushRustleAnim)
                _bushRustleAnim->SetTrigger("trigger");
        }
    }

    void OnHeroEnter() override
    {
        if (std::exchange(_isTriggered, true))
            return;
        Show("Talking");
        AudioUtils::PlaySound(_appearSound);
        _rustling.Stop();
        Start(Meet());
    }

    Routine Meet()
    {
        co_await Seconds{_dialogueTriggerDelay};
        Answer<DialogueEnding> met = DialogueManager::Say(_dialogueMeeting, &object());
        _hasSpoken = (co_await met).isSettled();
        _onChanged();
        Show("Nothing");
        if (_hasSpoken)
            AudioUtils::PlaySound(_appearSound);
        if (_dialogueReaction.dialogueId().empty())
            co_return;
        co_await Seconds{1};
        DialogueManager::TryTriggerDialogue(_dialogueReaction, &object());
    }

    void Show(const char* mood)
    {
        if (_bushAnim)
            _bushAnim->SetTrigger(mood);
    }

    void Save(SaveData& data) override { data.SetBool("isTriggered", _hasSpoken); }
    void Load(const SaveData& data) override
    {
        _isTriggered = _hasSpoken = data.GetBool("isTriggered");
        _onChanged();
    }

    Ref<Animator> _bushAnim;       // by "Attention", "Talking" and "Nothing"
    Ref<Animator> _bushRustleAnim; // by "trigger"
    Vector2 _rustleDelay{3, 7};    // seconds, the least and the most
    Ref<SoundEventEmitter> _rustleSound;
    Ref<SoundEventEmitter> _appearSound;
    float _dialogueTriggerDelay = 0.5f;
    DialogueReference _dialogueMeeting;
    DialogueReference _dialogueReaction; // a second later

    bool _isTriggered = false;
    bool _hasSpoken = false; // a game that is left before that lets them meet again
    RoutineSlot _rustling;
    Event<> _onChanged;
};

COMPONENT(QuellipBushMeetingTrigger)
    .base<Saver>()
    .field("bushAnim", &QuellipBushMeetingTrigger::_bushAnim)
    .field("bushRustleAnim", &QuellipBushMeetingTrigger::_bushRustleAnim)
    .field("rustleDelay", &QuellipBushMeetingTrigger::_rustleDelay)
    .field("rustleSound", &QuellipBushMeetingTrigger::_rustleSound)
    .field("appearSound", &QuellipBushMeetingTrigger::_appearSound)
    .field("dialogueTriggerDelay", &QuellipBushMeetingTrigger::_dialogueTriggerDelay)
    .field("dialogueMeeting", &QuellipBushMeetingTrigger::_dialogueMeeting)
    .field("dialogueReaction", &QuellipBushMeetingTrigger::_dialogueReaction);
