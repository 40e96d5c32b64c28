/*
 * Opens a chase by cloning the Skarrow, setting it on the hero, saving at his respawn position and
 * then blocking saves; closes it by sending the creature to a target, lifting the block and saving
 * again. A volume and a cutscene step share the same opening through ChaseStart, and the closing
 * side meets them only through the Skarrow save blocker and the controller on the clone. Flags set
 * with std::exchange let each opening or closing happen once per component. The avoided effect
 * stands apart and only reports to the statistics.
 */
#include "audio/MusicManager.h"
#include "characters/chase/SkarrowCharacterController.h"
#include "core/messages/LevelMessages.h"
#include "core/save/SaveManager.h"
#include "core/utils/FindHero.h"
#include "core/utils/HeroVolume.h"
#include "cutscenes/IngameCutsceneController.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"
#include "player/PlayerCharacter.h"
#include "progress/achievements/StatsManager.h"

// Where a chase begins and ends. In between nothing is saved: who is caught begins anew at its start. Code never asks
// for these components, so they have no header.

/// What the music is told of the chase.
struct ChaseMusic {
    bool _setSkarrowMusicParameter = false;
    int _skarrowMusicParameterValue = 0;

    void Tell() const
    {
        // Without the flag the parameter keeps whatever it had. 0 is a value like the others, so
        // it can't stand for "leave it alone".
        if (_setSkarrowMusicParameter)
            MusicManager::SetParameter("SkarrowProgress", _skarrowMusicParameterValue);
    }

    static constexpr auto describe = [](auto& type) {
        type.field("setSkarrowMusicParameter", &ChaseMusic::_setSkarrowMusicParameter)
            .field("skarrowMusicParameterValue", &ChaseMusic::_skarrowMusicParameterValue)
            .showIf("setSkarrowMusicParameter");
    };
};

/// A stretch on which the Skarrow is after the hero.
struct ChaseStart : ChaseMusic {
    Ref<SceneObject> _skarrowSpawnPosition;
    Ref<SceneObject> _playerRespawnPosition;
    Ref<SceneObject> _skarrowTemplate;

    void BeginSegment(PlayerCharacter* player, const std::string& name) const
    {
        // The spawn object gives the clone its position and is passed on as the last argument; its
        // rotation is not used.
        const Transform& place = _skarrowSpawnPosition->transform();
        SceneObject& skarrow =
            Clone(*_skarrowTemplate, place.position(), Math::identity, _skarrowSpawnPosition);
        Messenger::Dispatch(
            NLevelChunkBehavioursAdd{.behaviours = skarrow.GetAllInChildren<IOrvanelBehaviour>()});
        // A template without this controller is still cloned, but then nobody is told whom to
        // chase.
        if (auto* controller = skarrow.Get<SkarrowCharacterController>())
            controller->SetPlayer(player);
        // This has to come before the block below, or the save that puts the hero at the respawn
        // position would itself fall under it.
        SaveManager::Save(_playerRespawnPosition->transform().position());
        SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Skarrow, name);
        Tell();
    }

    static constexpr auto describe = [](auto& type) {
        type.needs("skarrowSpawnPosition", &ChaseStart::_skarrowSpawnPosition)
            .needs("playerRespawnPosition", &ChaseStart::_playerRespawnPosition)
            .needs("skarrowTemplate", &ChaseStart::_skarrowTemplate)
            .with(ChaseMusic::describe);
    };
};

/// When the hero comes.
struct SkarrowBeginSegmentTrigger : HeroVolume<>, ChaseStart {
    void OnHeroEnter() override
    {
        // The flag is set on the first entry even if the level isn't ready yet. Entering again
        // while it waits therefore can't add the listener twice.
        if (std::exchange(_triggered, true))
            return;
        if (LevelManager::isReady())
            Begin();
        else
            Messenger::AddListener<NLevelReady, &SkarrowBeginSegmentTrigger::OnLevelReady>(this);
    }

    void OnLevelReady()
    {
        // Listens for one message only: if it stayed, the next ready level would clone a second
        // Skarrow.
        Messenger::RemoveListener<NLevelReady, &SkarrowBeginSegmentTrigger::OnLevelReady>(this);
        Begin();
    }

    void Begin()
    {
        // The hero is looked up here and not on entry, as the beginning may have been put off
        // until the level was ready.
        BeginSegment(FindHero(), "skarrow segment '" + object().path() + "'");
        // Goes through a copy, so switching objects off can't disturb the loop if the list changes
        // meanwhile. Empty entries are passed over.
        for (const Ref<SceneObject>& each : std::vector(_disableObjectsOnTrigger))
            if (each)
                each->SetActive(false);
    }

    std::vector<Ref<SceneObject>> _disableObjectsOnTrigger;
    bool _triggered = false;
};

/// As part of a cutscene.
struct SkarrowBeginSegmentCutsceneStep : InstantCutsceneStep, ChaseStart {
    void Act(IngameCutsceneController& controller) override
    {
        // Playing the step again clones no second Skarrow. Unlike the volume, it doesn't ask
        // whether the level is ready.
        if (!std::exchange(_triggered, true))
            BeginSegment(controller.player(), "skarrow segment cutscene '" + object().path() + "'");
    }

    bool _triggered = false;
};

/// When the Skarrow comes: it is sent away.
struct SkarrowEndSegmentTrigger : Component, ChaseMusic {
    void OnTriggerEnter(Collider& other) override
    {
        // The controller is looked for before the flag is touched, so the hero running through
        // first doesn't use the trigger up.
        auto* skarrow = other.object().Get<SkarrowCharacterController>();
        if (!skarrow || std::exchange(_triggered, true))
            return;
        _skarrow = skarrow;
        // An explicit target goes before fires and hero in the controller's update, so this alone
        // ends the hunt.
        skarrow->SetTarget(_skarrowTargetPosition->transform().position());
        Tell();
        // Comes before the save at the end, which would otherwise still be under the block.
        SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Skarrow);
        if (_triggerAchievement)
            StatsManager::SkarrowEnd();
        SaveManager::Save();
    }

    // Meant to be called by name once the creature is out of the way. It hides the one that set
    // off this trigger, and does nothing before one has.
    void HideSkarrow()
    {
        if (_skarrow)
            _skarrow->object().SetActive(false);
    }

    Ref<SceneObject> _skarrowTargetPosition;
    bool _triggerAchievement = false; // with this the last chase is over
    bool _triggered = false;
    Ref<SkarrowCharacterController> _skarrow;
};

/// There is no chase for the hero any more. Who has found a way round it was never caught, either.
struct SkarrowAvoidedTriggerEffect : Component, IResettableTriggerEffect {
    void Trigger() override
    {
        // Only active and enabled ones count, so a Skarrow hidden by HideSkarrow is no longer
        // behind him. With none in the scenes at all, the end is reported too.
        auto all = Scenes::GetAll<SkarrowCharacterController>();
        bool isStillBehindHim =
            std::any_of(all.begin(), all.end(), [](const auto* each) { return each->isActiveAndEnabled(); });
        if (!isStillBehindHim)
            StatsManager::SkarrowEnd();
    }

    void ResetToState(bool complete) override
    {
        if (complete) // in a game from before this was noticed
            Trigger();
    }
};

COMPONENT(SkarrowBeginSegmentTrigger)
    .with(ChaseStart::describe)
    .field("disableObjectsOnTrigger", &SkarrowBeginSegmentTrigger::_disableObjectsOnTrigger);
COMPONENT(SkarrowBeginSegmentCutsceneStep).base<CutsceneStep>().with(ChaseStart::describe);
COMPONENT(SkarrowEndSegmentTrigger)
    .with(ChaseMusic::describe)
    .needs("skarrowTargetPosition", &SkarrowEndSegmentTrigger::_skarrowTargetPosition)
    .field("triggerAchievement", &SkarrowEndSegmentTrigger::_triggerAchievement)
    .call("HideSkarrow", &SkarrowEndSegmentTrigger::HideSkarrow);
COMPONENT(SkarrowAvoidedTriggerEffect);
