/*
 * Moves the companion through the story by answering messages, and keeps what a saved game knows
 * of him. Handlers first check whether he may be disturbed, then fill in what the next behaviour
 * needs and call SetState last, so that the behaviour finds its inputs when it starts. While
 * _doWaitByDuckMom is set, he is deaf to parks, dialogues and spawn points. Park listeners live in
 * _whileWithHero, apart from the others, so they can end when he leaves the hero. CriticalAwake
 * restores the record through Load, and OnSave writes it back.
 */
#include "characters/companion/PointsOfInterest.h"
#include "characters/companion/Quellip.h"
#include "core/messages/CharacterMessages.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ParkMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "core/utils/CameraUtils.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/run/Time.h"
#include "figures/BaseCharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "progress/quests/QuestSettings.h"

#include <charconv>

// What happens to the companion, and what a saved game knows of it.

void Quellip::ListenToStory()
{
    Messenger::AddPersistentListener<CPlayerLoadPosition, &Quellip::OnPlayerLoaded>(this);
    Messenger::AddPersistentListener<CQuellipSpawnPosition, &Quellip::OnSpawnPosition>(this);
    Messenger::AddPersistentListener<CQuellipUnlock, &Quellip::OnUnlock>(this);
    Messenger::AddPersistentListener<CQuellipTriggerState, &Quellip::OnTriggerState>(this);
    Messenger::AddPersistentListener<CQuellipGetQuestMoveToPosition, &Quellip::OnWalkTo>(this);
    Messenger::AddPersistentListener<NDialogueStarted, &Quellip::OnDialogueStarted>(this);
    Messenger::AddPersistentListener<NQuellipIntroComplete, &Quellip::OnIntroComplete>(this);
    Messenger::AddPersistentListener<CQuellipTutorialEnter, &Quellip::OnTutorialEnter>(this);
    Messenger::AddPersistentListener<CQuellipTutorialExit, &Quellip::OnTutorialExit>(this);
    Messenger::AddPersistentListener<CTriggerQuellipRunToPark, &Quellip::OnRunToPark>(this);
    Messenger::AddPersistentListener<NQuestUnlocked, &Quellip::OnQuestUnlocked>(this);
    Messenger::AddPersistentListener<NQuestComplete, &Quellip::OnQuestComplete>(this);
    Messenger::AddPersistentListener<CLevelSave, &Quellip::OnSave>(this);
    Messenger::AddPersistentListener<NLevelUnloading, &Quellip::OnLevelUnloading>(this);
}

/// Only who belongs to the hero minds where he goes.
void Quellip::ListenToParks()
{
    // Ending the old subscriptions first lets OnUnlock and Load both call this without a park
    // message being handled twice.
    _whileWithHero.End();
    _whileWithHero.ToPersistent<NParkPlayerEnter, &Quellip::OnParkEnter>(this);
    _whileWithHero.ToPersistent<NParkPlayerExit, &Quellip::OnParkExit>(this);
    _whileWithHero.ToPersistent<NParkStatusChanged, &Quellip::OnParkStatusChanged>(this);
}

// ---- Led by the level ----

void Quellip::OnPlayerLoaded(CPlayerLoadPosition& message)
{
    if (_doWaitByDuckMom || _state == QuellipStates::WaitAtPark)
        return;
    Vector3 beside = message.position + Math::right * 2.0f;
    NavigationPoint ground = _mover->Sample(beside, 1); // none behind a wall
    _mover->SetPosition(ground ? beside : message.position, _mover->rotation(), true);
}

void Quellip::OnSpawnPosition(CQuellipSpawnPosition& message)
{
    if (!_doWaitByDuckMom && !isGone())
        TryTeleport(message.position);
}

void Quellip::OnUnlock()
{
    _saveData.isUnlocked = true;
    _saveData.isTutorialActive = true;
    if (!isGone())
        ListenToParks();
}

void Quellip::OnTriggerState(CQuellipTriggerState& message)
{
    if (_doWaitByDuckMom || isGone())
        return;
    auto* quest = Behaviour<QuellipBehaviours::GetQuestBehaviour>();
    // The start position is set before the state because GetQuestBehaviour::OnStart teleports him
    // to it. Without a source in the message he begins where he already is.
    if (message.state == QuellipStates::GetQuest && quest)
        quest->positionStart = (message.source ? message.source->transform() : transform()).position();
    SetState(message.state);
}

void Quellip::OnWalkTo(CQuellipGetQuestMoveToPosition& message)
{
    // While he waits in his own quest the mover is led directly, whatever the state. In GetQuest
    // the behaviour has to do it, since it watches for the arrival and reports it; in other states
    // the request is dropped.
    if (_doWaitByDuckMom)
        _mover->SetTarget(message.position);
    else if (_state == QuellipStates::GetQuest)
        Behaviour<QuellipBehaviours::GetQuestBehaviour>()->WalkTo(message.position);
}

void Quellip::OnIntroComplete(NQuellipIntroComplete& message)
{
    _saveData.isTutorialActive = message.isTutorialActive;
    SetState(QuellipStates::FollowPlayer);
}

// ---- Dialogues and lessons ----

void Quellip::OnDialogueStarted(NDialogueStarted& message)
{
    using enum QuellipStates;
    bool isBusy = _state == Dialogue || _state == GetQuest || _state == Tutorial || _state == WaitAtPark;
    auto* listening = Behaviour<QuellipBehaviours::DialogueBehaviour>();
    if (!isUnlocked() || _doWaitByDuckMom || isGone() || isBusy || !listening ||
        message.dialogue->importance() != DialogueImportance::Critical)
        return;
    listening->source = message.dialogue->triggerSource();
    SetState(Dialogue);
    // The dialogue may end after something else has taken him over, so he goes back to following
    // only if he is still listening. Completion and cancelling share this, or a broken-off
    // dialogue could leave him in the Dialogue state.
    auto goOn = [this](DialogueInstance&) {
        if (_state == Dialogue && !_doWaitByDuckMom)
            SetState(FollowPlayer);
    };
    message.dialogue->OnComplete.Add(this, goOn);
    message.dialogue->OnCancelled.Add(this, goOn);
}

void Quellip::OnTutorialEnter(CQuellipTutorialEnter& message)
{
    auto* teaching = Behaviour<QuellipBehaviours::TutorialBehaviour>();
    if (!teaching || !isUnlocked() || isGone())
        return;
    teaching->source = message.source;
    SetState(QuellipStates::Tutorial);
}

void Quellip::OnTutorialExit()
{
    auto* teaching = Behaviour<QuellipBehaviours::TutorialBehaviour>();
    // Leaving a lesson that he has already left for another state must not pull him back to the
    // hero.
    if (_state != QuellipStates::Tutorial)
        return;
    if (teaching->source)
        teaching->source->quellipTriggerTime = Time::now();
    SetState(QuellipStates::FollowPlayer);
}

// ---- Parks, into which he doesn't follow ----

void Quellip::OnParkEnter()
{
    if (_doWaitByDuckMom)
        return;
    _isWithinPark = true;
    _mover->Stop();
    SetState(QuellipStates::WaitAtPark);
    DialogueManager::TryTriggerDialogue(_dialogueWaitOutsidePark, &object());
}

void Quellip::OnParkExit()
{
    if (_doWaitByDuckMom)
        return;
    _isWithinPark = false;
    Start(FollowUnlessInPark());
}

/// The hero may have gone straight into the next one.
Routine Quellip::FollowUnlessInPark()
{
    // Leaving a park clears _isWithinPark and entering sets it, so when both happen in one frame
    // the flag is true again by its end and he keeps waiting. Deciding at once would make him
    // follow the hero into the next park.
    co_await EndOfFrame{};
    if (!_isWithinPark)
        SetState(QuellipStates::FollowPlayer);
}

void Quellip::OnParkStatusChanged(NParkStatusChanged& message)
{
    if (!_doWaitByDuckMom && !_saveData.hasCompleted && message.status == ParkStatus::Complete)
        SetState(QuellipStates::FollowPlayer);
}

// ---- His own quest, and farewell ----

void Quellip::OnQuestUnlocked(NQuestUnlocked& message)
{
    // The exchange runs only when the quest is his, because || stops at the first true side. Other
    // quests leave _waitByDuckTriggered alone, and a second message for his own changes nothing.
    if (message.quest->guid() != _questQuellipCompleted.questId || std::exchange(_waitByDuckTriggered, true))
        return;
    // The state itself isn't changed here, so the running behaviour is told to finish; a lesson,
    // for instance, makes him no longer interactable in its OnComplete.
    if (_currentBehaviour)
        _currentBehaviour->OnComplete();
    _anim->SetState("isWaiting", true);
    _doWaitByDuckMom = true;
}

void Quellip::OnQuestComplete(NQuestComplete& message)
{
    if (message.quest->guid() != _questQuellipCompleted.questId)
        return;
    // Park listeners go together with the flag that kept them quiet; left in place, the next park
    // entered would turn his run into WaitAtPark.
    _whileWithHero.End();
    _doWaitByDuckMom = false;
    _saveData.hasCompleted = true;
    SetState(QuellipStates::RunAway);
}

// The whole text has to be one finite number. "1.5" gives 1.5 and "3" is clamped to 2, while
// "1.5x" and "inf", which from_chars itself accepts, give nothing.
static std::optional<float> ReadSpeed(const std::string& text)
{
    float speed = 0;
    auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), speed);
    bool isNumber = problem == std::errc() && end == text.data() + text.size() && std::isfinite(speed);
    return isNumber ? std::optional(Math::Clamp(speed, 0, 2)) : std::nullopt;
}

/// How far it is from the middle of the picture to its side.
static int HalfTheViewAt(Vector3 position)
{
    const Camera* camera = Camera::main();
    if (!camera)
        return 0;
    // The z of the viewport point is the depth in front of the camera. At depth 10, with a field
    // of view of 60 degrees and an aspect of 2, half the height is about 5.77 and half the width
    // 11.5, cut to 11. A point behind the camera has a negative depth and ends up as 0.
    float depth = camera->WorldToViewport(position).z;
    float height = camera->orthographic ? camera->orthographicSize
                                        : depth * std::tan(glm::radians(camera->fieldOfView / 2));
    return std::max(int(height * camera->aspect()), 0);
}

void Quellip::OnRunToPark(CTriggerQuellipRunToPark& message)
{
    auto* run = Behaviour<QuellipBehaviours::RunToParkBehaviour>();
    if (_saveData.hasRunToPark || !run)
        return;
    // From here on nobody calls him back, also when the game is left while he runs.
    _saveData.hasRunToPark = true;
    _doWaitByDuckMom = false;
    _whileWithHero.End();
    if (!object().activeInHierarchy())
        return HideForGood();
    if (std::optional<float> speed = ReadSpeed(message.speed))
        run->SetSpeedModifierOverrider(speed);

    // An end equal to his own position counts as no way found at this distance. The search then
    // reaches one unit farther each time: from 11 it tries 12, 13 and so on, with 21 as the last.
    // A start beyond 20 gets a single try.
    int distance = HalfTheViewAt(transform().position());
    Vector3 end = GetRunawayEndPos(distance);
    while (Math::Same(end, transform().position()) && distance <= 20)
        end = GetRunawayEndPos(++distance);
    // If no distance worked, run->target is left untouched and he is sent off all the same.
    if (!Math::Same(end, transform().position()))
        run->target = end;
    SetState(QuellipStates::RunToPark);
}

void Quellip::HideForGood()
{
    DialogueManager::StopDialogueByCharacterID(CharacterIds::Quellip);
    SetState(QuellipStates::Hidden);
    _hasHiddenQL = true;
}

// ---- Saved, for the whole game ----

static constexpr const char* record = "Quellip";

void Quellip::OnSave()
{
    PersistentDataManager::SetOtherData(record, "", [this](SaveData& data) { Save(data); });
}

void Quellip::OnLevelUnloading(NLevelUnloading& message)
{
    if (message.saving)
        OnSave();
}

/// Saves from when he never left the valley have him among its objects.
static Json FindInScenes()
{
    for (const auto& [scene, objects] : PersistentDataManager::GetOrCreate("chunks").members())
        for (const auto& [guid, object] : objects["permanent"].members())
            if (Json found = object[record])
                return found;
    return {};
}

void Quellip::CriticalAwake()
{
    // The record for the whole game has precedence; the scenes are searched only when it is empty.
    ImmutableJSONSaveData known = PersistentDataManager::GetOtherData(record);
    Load(known.hasAny() ? known : ImmutableJSONSaveData(FindInScenes()));
}

void Quellip::Save(SaveData& data) const
{
    Vector3 position = _saveData.position;
    // ReadRecord looks these names up again, so a renamed key has to change in both places. The
    // state is stored as its number, which means that reordering QuellipStates would give existing
    // saves another meaning.
    data.SetJsonNode(
        "QuellipSaveData",
        Json::Object(
            {{"isUnlocked", _saveData.isUnlocked},
             {"isTutorialActive", _saveData.isTutorialActive},
             {"hasRunToPark", _saveData.hasRunToPark},
             {"hasCompleted", _saveData.hasCompleted},
             {"currentState", int(_saveData.currentState)},
             {"scene", _saveData.scene},
             {"position", Json::Object({{"x", position.x}, {"y", position.y}, {"z", position.z}})}}));
    data.SetBool("doWaitByDuckMom", _doWaitByDuckMom);
}

static QuellipSaveStateData ReadRecord(const SaveData& data)
{
    Json json = data.GetJsonNode("QuellipSaveData");
    // The record may also be stored as a text holding Json; it is unpacked first, and both forms
    // are then read alike.
    if (json.isText())
        json = Json::Parse(json.AsText());
    Json place = json["position"];
    // Filled by position, so the order must follow the members of QuellipSaveStateData.
    return {json["isUnlocked"].AsBool(),
            json["isTutorialActive"].AsBool(),
            json["hasRunToPark"].AsBool(),
            json["hasCompleted"].AsBool(),
            QuellipStates(json["currentState"].AsInt()),
            json["scene"].AsText(),
            {place["x"].AsFloat(), place["y"].AsFloat(), place["z"].AsFloat()}};
}

/// Whatever he was doing, he follows again; only where he waited does he go on waiting.
void Quellip::Load(const SaveData& data)
{
    using enum QuellipStates;
    _doWaitByDuckMom = data.GetBool("doWaitByDuckMom");
    _saveData = ReadRecord(data);
    // The choices below use this copy and so rest on what was stored, whatever SetState does to
    // _saveData.
    QuellipSaveStateData saved = _saveData;
    _whileWithHero.End();
    const std::string& here = object().scene()->name();
    bool wasHere = saved.scene.empty() || saved.scene == here;
    // Returning before the scene name is overwritten keeps _saveData pointing at the level where
    // he waits.
    if (_doWaitByDuckMom && !wasHere) // he stays there, and nothing here concerns him
        return object().SetActive(false);
    if (saved.isUnlocked && !isGone())
        ListenToParks();

    // A stored state counts only in the scene it was saved in. RunAway becomes Hidden here, as he
    // was already on his way out; WaitAtPark from another scene becomes FollowPlayer.
    bool wasHidden = wasHere && (saved.currentState == Hidden || saved.currentState == RunAway);
    bool waits = wasHere && saved.currentState == WaitAtPark;
    if (!saved.isUnlocked || isGone() || wasHidden)
        SetState(Hidden);
    else
        SetState(waits ? WaitAtPark : FollowPlayer);
    // The stored place matters only to one who waits; OnPlayerLoaded puts a follower beside the
    // hero instead.
    if (_state == WaitAtPark || _doWaitByDuckMom)
        transform().SetPosition(saved.position);
    _saveData.currentState = _state; // also when he was in it already
    _saveData.scene = here;
    _hasHiddenQL = saved.isUnlocked && saved.hasRunToPark && !saved.hasCompleted;
}
