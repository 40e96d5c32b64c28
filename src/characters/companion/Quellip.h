#pragma once

#include "characters/companion/QuellipBehaviours.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/SaveData.h"
#include "dialogue/DialogueReference.h"
#include "dialogue/activators/Talking.h"
#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"
#include "progress/quests/QuestReferences.h"

class BaseCharacterAnimation;
class CharacterMoverNavmesh;
class FieldOfView;
class FootStepTracker;
class QuellipBasePointOfInterest;
struct CPlayerLoadPosition;
struct CTriggerQuellipRunToPark;
struct NDialogueStarted;
struct NLevelUnloading;
struct NParkStatusChanged;
struct NQuestComplete;
struct NQuestUnlocked;

/// What the save knows of the companion.
struct QuellipSaveStateData {
    bool isUnlocked = false; // he belongs to the hero
    bool isTutorialActive = false;
    bool hasRunToPark = false;
    bool hasCompleted = false; // his own quest is over, and he has gone
    QuellipStates currentState = QuellipStates::Nothing;
    std::string scene; // where he was last
    Vector3 position{0};
};

/// The companion: found in a bush, given a name, and from then on beside the hero. He is always in one state, served by
/// one of his behaviours. Levels lead him by messages only, see CompanionMessages.h. Each has a body for him, and the game
/// one record of him, so that he walks along from level to level.
class Quellip : public Component, public Talking, public ICriticalAwake {
public:
    /// Nothing when he is in that state already, or has gone for good.
    void SetState(QuellipStates newState);
    QuellipStates state() const { return _state; }
    bool isUnlocked() const { return _saveData.isUnlocked; }
    /// Somebody else needs him more at the moment.
    bool doWaitByDuckMom() const { return _doWaitByDuckMom; }

    CharacterMoverNavmesh& mover() const { return *_mover; }
    FieldOfView& fov() const { return *_fov; }
    SceneObject& visuals() const { return *_visuals; }
    /// Where the hero walked lately; none without him.
    static const FootStepTracker* orvanelFootsteps();
    /// None when he has none of that kind.
    template <class T>
    T* Behaviour() const
    {
        for (const auto& each : _behaviours)
            if (T* found = dynamic_cast<T*>(each.get()); found && typeid(*found) == typeid(T))
                return found;
        return nullptr;
    }

    bool isOnScreen() const;
    /// The same with a little around the screen.
    bool IsInView() const;

    /// Sometimes he sees something and goes there.
    bool TryTriggerPointOfInterest();
    /// He says something about where he is; afterwards, whatever became of it, `onComplete` is called.
    bool TryTriggerPointOfInterestDialogue(Delegate<> onComplete);

    // ---- Coming near (QuellipPlacement.cpp) ----

    /// Brings him to the hero, out of sight where possible; answers where he goes or stands.
    Vector3 MoveToPlayer(Vector3 playerPosition, SceneObject* source);
    /// Where ground is below that place.
    bool TryTeleportToPosition(Vector3 position, float sampleDistance);
    bool TryTeleport(Vector3 position);
    /// Off the screen, to where the hero came from.
    void MoveCloseToScreen();
    /// To one side or ahead; his own place when no way leads there.
    Vector3 GetRunawayEndPos(int distance) const;
    /// What he could hide behind, or come out of, within sight of the hero: the nearest to himself.
    const SceneObject* FindNearby(Vector3 playerPosition, bool onHisLevel) const;

    // ---- The hero talks to him ----

    void SetInteractable(bool isInteractable);
    SceneObject& sceneObject() override { return object(); }
    bool CanTalk() override { return _isInteractable; }
    void Talk() override;

    void Save(SaveData& data) const;
    void Load(const SaveData& data);

    void OnCreate() override;
    void CriticalAwake() override;
    void OnUpdate() override;

private:
    friend struct Description<Quellip>;

    /// He has left the hero for good.
    bool isGone() const { return _saveData.hasRunToPark || _saveData.hasCompleted; }

    void GoOn();
    void PopulatePotentialTargets();
    QuellipTutorialPointOfInterest* ChooseTutorial() const;

    void TeleportTo(Vector3 position);
    float GetPlayerAngle(Vector3 playerPosition) const;
    bool TryTeleportToEdgeOfScreen(Vector3 playerPosition);
    bool TryTeleportToEdgeOfCardinalScreen(Vector3 playerPosition);
    bool TryTeleportToEnvironment(Vector3 playerPosition);
    bool CanRunToEnd(Vector3 position) const;

    // ---- What happens to him (QuellipStory.cpp) ----

    void ListenToStory();
    void ListenToParks();
    void OnPlayerLoaded(CPlayerLoadPosition& message);
    void OnSpawnPosition(CQuellipSpawnPosition& message);
    void OnUnlock();
    void OnTriggerState(CQuellipTriggerState& message);
    void OnWalkTo(CQuellipGetQuestMoveToPosition& message);
    void OnDialogueStarted(NDialogueStarted& message);
    void OnIntroComplete(NQuellipIntroComplete& message);
    void OnTutorialEnter(CQuellipTutorialEnter& message);
    void OnTutorialExit();
    void OnRunToPark(CTriggerQuellipRunToPark& message);
    void OnQuestUnlocked(NQuestUnlocked& message);
    void OnQuestComplete(NQuestComplete& message);
    void OnParkEnter();
    void OnParkExit();
    void OnParkStatusChanged(NParkStatusChanged& message);
    void OnSave();
    void OnLevelUnloading(NLevelUnloading& message);
    void HideForGood();
    Routine FollowUnlessInPark();

    // ---- What designers set ----

    float _tutorialDelay = 120; // seconds until he shows the same again
    Ref<CharacterMoverNavmesh> _mover;
    Ref<BaseCharacterAnimation> _anim;
    Ref<SceneObject> _visuals;
    Ref<FieldOfView> _fov; // what he notices
    Ref<SceneObject> _interactablePrompt;
    LayerMask _maskPlayer{Layers::Mask("Player")};
    LayerMask _maskGround{Layers::Mask("Ground")};
    LayerMask _maskPointsOfInterest;
    std::vector<std::unique_ptr<QuellipBaseBehaviour>> _behaviours; // the first of each state counts
    std::vector<DialogueReference> _dialoguesPointOfInterest;
    DialogueReference _dialogueWaitOutsidePark;
    QuestReference _questQuellipCompleted; // his own: he waits while it is open, and leaves with it

    // ---- What he remembers ----

    QuellipSaveStateData _saveData;
    QuellipStates _state = QuellipStates::Nothing;
    QuellipBaseBehaviour* _currentBehaviour = nullptr; // one of his
    bool _isInteractable = false;
    bool _doWaitByDuckMom = false;
    bool _waitByDuckTriggered = false; // he does so once
    bool _isWithinPark = false;
    bool _hasHiddenQL = false; // for good
    Vector3 _cameFrom{0};      // out of sight; from there he walks, however long it takes

    std::vector<DialogueReference> _dialoguesPointOfInterestAvailable; // not said in this round
    std::vector<Ref<QuellipBasePointOfInterest>> _pois;                // seen in the last search
    std::vector<Ref<QuellipTutorialPointOfInterest>> _poisTutorial;
    Listening _whileWithHero;
};
