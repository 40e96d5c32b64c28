#include "core/contracts/Requirements.h"
#include "core/messages/LevelMessages.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "dialogue/DialogueManager.h"
#include "dialogue/activators/Talking.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"

// What lets a single dialogue begin. Code never asks for these components, so they have no header.

/// Holds one dialogue, once in a game unless it may be repeated.
class BaseDialogueActivator : public Saver {
public:
    virtual void StartDialogue()
    {
        auto onStarted = [this](DialogueInstance& dialogue) {
            _triggered = _triggered || _oneshot;
            dialogue.OnComplete.Add(this, &BaseDialogueActivator::OnComplete);
        };
        DialogueManager::Say(_dialogueReference, &object(),
                             {.onStarted = {this, onStarted},
                              .onRefused = {this, &BaseDialogueActivator::OnRefused},
                              .isForced = _isForcingDialogueToPlay,
                              .isAnswer = isAnswering()});
    }

protected:
    void StartUnlessTriggered()
    {
        if (!_triggered)
            StartDialogue();
    }

    /// The hero has spoken to it.
    virtual bool isAnswering() const { return false; }

    bool _triggered = false;

private:
    friend struct Description<BaseDialogueActivator>;

    /// It may be heard another time, unless the scene has done already what it ties to it.
    void OnRefused()
    {
        if (_oneshot && !_dialogueReference.objectReferences().onTriggerDialogueEffects.empty())
            _triggered = true;
    }

    void OnComplete(DialogueInstance& dialogue)
    {
        _triggered = _triggered && dialogue.ending.value().isSettled();
    }

    DialogueReference _dialogueReference;
    bool _oneshot = true;
    bool _isForcingDialogueToPlay = false; // before all others that wait
};

COMPONENT(BaseDialogueActivator)
    .base<Saver>()
    .field("dialogueReference", &BaseDialogueActivator::_dialogueReference)
    .field("oneshot", &BaseDialogueActivator::_oneshot)
    .field("isForcingDialogueToPlay", &BaseDialogueActivator::_isForcingDialogueToPlay)
    .saved("triggered", &BaseDialogueActivator::_triggered);

/// The hero talks to it.
struct InteractionDialogueActivator : BaseDialogueActivator, Talking {
    SceneObject& sceneObject() override { return object(); }
    void OnStart() override { WidenReach(object()); }

    bool CanTalk() override { return !_triggered && IsAllSatisfied(_requirements); }
    void Talk() override { StartUnlessTriggered(); }
    bool isAnswering() const override { return true; }

    std::vector<Ref<IInteractionRequirement>> _requirements;
};

COMPONENT(InteractionDialogueActivator)
    .base<BaseDialogueActivator>()
    .field("requirements", &InteractionDialogueActivator::_requirements);

/// The hero comes near, or is there when the level begins.
struct TriggerDialogue : HeroVolume<BaseDialogueActivator> {
    void OnHeroEnter() override
    {
        if (LevelManager::isReady())
            return StartUnlessTriggered();
        Messenger::AddListener<NLevelReady, &TriggerDialogue::OnLevelReady>(this);
    }

    void OnLevelReady()
    {
        Messenger::RemoveListener<NLevelReady, &TriggerDialogue::OnLevelReady>(this);
        if (isHeroHere())
            StartUnlessTriggered();
    }
};

COMPONENT(TriggerDialogue).base<BaseDialogueActivator>();

/// Something that it watches changes.
struct NotifiedDialogue : BaseDialogueActivator {
    void OnStart() override
    {
        for (const Ref<IChangeNotifier>& notifier : _notifiers)
            if (notifier)
                notifier->onChanged().Add(this, &NotifiedDialogue::OnNotifiedChange);
    }

    void OnNotifiedChange() { StartUnlessTriggered(); }

    std::vector<Ref<IChangeNotifier>> _notifiers;
};

COMPONENT(NotifiedDialogue).base<BaseDialogueActivator>().field("notifiers", &NotifiedDialogue::_notifiers);

/// A designer's trigger lets it begin.
struct TriggerEffectDialogueActivator : BaseDialogueActivator, ITriggerEffect {
    void Trigger() override { StartUnlessTriggered(); }
};

COMPONENT(TriggerEffectDialogueActivator).base<BaseDialogueActivator>();
