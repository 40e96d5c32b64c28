/*
 * Waits for any of several authored happenings and then raises an achievement by a set amount.
 * ManualStart begins to listen and also looks at what is already done; after that, OnDisable and
 * OnEnable pause and resume the listening. Every source ends in TriggerAchievement, where
 * _isComplete lets only the first one through. The flag is saved, so a trigger that has fired does
 * not listen again after loading.
 */
#include "ai/AgentZones.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "cutscenes/IngameCutsceneController.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "interactables/collectables/Collectable.h"
#include "progress/achievements/AchievementManager.h"
#include "progress/quests/TaskCompletion.h"
#include "tunes/TuneContracts.h"

/// Brings an achievement forward, once in a game, as soon as one of the things happens that are set. Several triggers can
/// share one achievement that needs more than 1.
struct AchievementTrigger : HeroVolume<Saver>, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        // An OnEnable that comes before this does nothing; later ones listen by themselves.
        _isReady = true;
        Listen();
        // It may have been done before there was an achievement for it.
        if ((_completableTrigger && _completableTrigger->isComplete()) ||
            (_triggerByQuest && IsDone(_questTaskReference)))
            TriggerAchievement();
        co_return;
    }

    void OnEnable() override
    {
        if (_isReady)
            Listen();
    }

    void OnDisable() override
    {
        // This override replaces the one of HeroVolume, whose own work on disabling must still be
        // done.
        HeroVolume::OnDisable();
        _whileWaiting.End();
    }

    void Listen()
    {
        using Self = AchievementTrigger;
        // Makes a repeated call harmless: without it, a second Listen with no OnDisable in between
        // would add each listener twice.
        _whileWaiting.End();
        if (_isComplete)
            return;
        // Each source is optional and stands for itself. With a collectable and a cutscene both
        // set, whichever comes first triggers and the other no longer counts.
        if (_completableTrigger)
            _whileWaiting.To(_completableTrigger->OnComplete(), this, &Self::TriggerAchievement);
        if (_impactTrigger)
            _whileWaiting.To(_impactTrigger->OnTriggerTuneImpact(), this,
                             [this](Tune, int, TuneImpactEmitter&) { TriggerAchievement(); });
        if (_agentEnterTrigger)
            _whileWaiting.To(_agentEnterTrigger->onAdd, this,
                             [this](Agent&, Collider&) { TriggerAchievement(); });
        if (_collectableTrigger)
            _whileWaiting.To(_collectableTrigger->OnCollected, this, &Self::TriggerAchievement);
        if (_cutsceneEndTrigger)
            _whileWaiting.To(_cutsceneEndTrigger->onCompleted(), this, &Self::TriggerAchievement);
        // The message is not tied to one task, so OnTaskChanged has to pick out the completion of
        // its own.
        if (_triggerByQuest)
            _whileWaiting.To<NQuestTaskStatusChanged, &Self::OnTaskChanged>(this);
    }

    void OnTaskChanged(NQuestTaskStatusChanged& message)
    {
        if (TellsCompletion(message, _questTaskReference))
            TriggerAchievement();
    }

    void OnHeroEnter() override
    {
        // The volume reports the hero whether or not this source is wanted, and independently of
        // _whileWaiting, so the choice is made here.
        if (_triggerByCollider)
            TriggerAchievement();
    }

    void TriggerAchievement()
    {
        // The order matters: with None the test ends before the exchange, and _isComplete stays
        // false. Otherwise the exchange raises the flag and returns its former value, so a second
        // call gets true and leaves.
        if (_acheivement == AchievementNames::None || std::exchange(_isComplete, true))
            return;
        _whileWaiting.End();
        // Each trigger has its own _isComplete, so three triggers with an _incrementBy of 1 add 3
        // to a shared achievement, however often each source repeats.
        AchievementManager::Increment(_acheivement, _incrementBy);
    }

    // Reports an achievement that the collection does not know. None, or a collection that could
    // not be loaded, passes without a report.
    void Check(FieldReader& reader) const
    {
        const AchievementCollection* tale = AchievementCollection::Load();
        if (_acheivement != AchievementNames::None && tale && !tale->Has(_acheivement))
            reader.Problem(tale->address() + " lacks " + AchievementNames::Id(_acheivement));
    }

    AchievementNames::AchievementEnum _acheivement = AchievementNames::None;
    int _incrementBy = 1;

    bool _triggerByCollider = false; // the hero comes into its volume
    Ref<ICompleteStateProvider> _completableTrigger;
    Ref<ITuneImpactListener> _impactTrigger; // a drum is heard there
    Ref<ComponentSetTrigger<Agent>> _agentEnterTrigger;
    Ref<Collectable> _collectableTrigger;
    Ref<IngameCutsceneController> _cutsceneEndTrigger;
    bool _triggerByQuest = false;
    // Only looked at when _triggerByQuest is set.
    QuestAndTaskReference _questTaskReference;

    // Not saved, unlike _isComplete, so each new instance waits for its own ManualStart.
    bool _isReady = false;
    bool _isComplete = false;
    Listening _whileWaiting;
};

COMPONENT(AchievementTrigger)
    .base<Saver>()
    .field("acheivement", &AchievementTrigger::_acheivement)
    .field("incrementBy", &AchievementTrigger::_incrementBy)
    .field("triggerByCollider", &AchievementTrigger::_triggerByCollider)
    .field("completableTrigger", &AchievementTrigger::_completableTrigger)
    .field("impactTrigger", &AchievementTrigger::_impactTrigger)
    .field("agentEnterTrigger", &AchievementTrigger::_agentEnterTrigger)
    .field("collectableTrigger", &AchievementTrigger::_collectableTrigger)
    .field("cutsceneEndTrigger", &AchievementTrigger::_cutsceneEndTrigger)
    .field("triggerByQuest", &AchievementTrigger::_triggerByQuest)
    .field("questTaskReference", &AchievementTrigger::_questTaskReference)
    .saved("complete", &AchievementTrigger::_isComplete)
    .check(&AchievementTrigger::Check);
