/*
 * Runs the companion as a state machine, in which each state is served by the first entry of
 * `_behaviours` that names it. SetState ends the old behaviour and starts the new one. In every
 * frame that isn't paused, GoOn reads `isComplete` of the current behaviour and decides what
 * follows, and then that behaviour does its own work. When following or idling is done, he may
 * search for points of interest; the chosen one is handed over in `pointOfInterest` before the
 * state changes. State and position are copied into `_saveData` along the way.
 */
#include "characters/companion/Quellip.h"

#include "characters/companion/PointsOfInterest.h"
#include "core/utils/CameraUtils.h"
#include "core/utils/FindHero.h"
#include "core/utils/ListUtils.h"
#include "core/utils/Nearest.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/run/Time.h"
#include "figures/BaseCharacterAnimation.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/vision/FieldOfView.h"
#include "player/PlayerCharacter.h"
#include "player/aids/FootStepTracker.h"

#include <algorithm>

COMPONENT(Quellip)
    .field("tutorialDelay", &Quellip::_tutorialDelay)
    .needs("mover", &Quellip::_mover)
    .needs("anim", &Quellip::_anim)
    .needs("visuals", &Quellip::_visuals)
    .needs("fov", &Quellip::_fov)
    .field("interactablePrompt", &Quellip::_interactablePrompt)
    .field("maskPlayer", &Quellip::_maskPlayer)
    .field("maskGround", &Quellip::_maskGround)
    .field("maskPointsOfInterest", &Quellip::_maskPointsOfInterest)
    .needs("behaviours", &Quellip::_behaviours)
    .field("dialoguesPointOfInterest", &Quellip::_dialoguesPointOfInterest)
    .field("dialogueWaitOutsidePark", &Quellip::_dialogueWaitOutsidePark)
    .field("questQuellipCompleted", &Quellip::_questQuellipCompleted);

// The behaviours get their owner first, because SetState may start one of them at once. `_state`
// begins as Nothing, so the change to Hidden isn't dropped as a repeated state.
void Quellip::OnCreate()
{
    for (const auto& each : _behaviours)
        each->Initialise(*this);
    _fov->isSearchActive = false; // he looks when he wants to go somewhere
    SetInteractable(false);
    SetState(QuellipStates::Hidden);
    ListenToStory();
}

void Quellip::SetState(QuellipStates newState)
{
    if (newState == _state || _hasHiddenQL || !object().activeInHierarchy() || !_visuals)
        return;
    // The old behaviour is told before `_state` changes: during OnComplete state() still answers
    // the state that ends, during OnStart the one that begins.
    if (_currentBehaviour)
        _currentBehaviour->OnComplete();
    _visuals->SetActive(newState != QuellipStates::Hidden);
    _anim->SetState("isWaiting", newState == QuellipStates::WaitAtPark || _doWaitByDuckMom);
    _saveData.currentState = _state = newState;
    auto serving = std::find_if(_behaviours.begin(), _behaviours.end(),
                                [&](const auto& each) { return each->state() == newState; });
    if (serving == _behaviours.end())
        return;
    _currentBehaviour = serving->get();
    _currentBehaviour->OnStart();
}

// ---- A frame ----

void Quellip::OnUpdate()
{
    if (GameManager::ShuldBePaused() || _hasHiddenQL)
        return;
    // GoOn sets the flag, and a later frame acts on it here, once he is out of view.
    if (_saveData.hasRunToPark && !IsInView())
        HideForGood();
    // Comes before the behaviour's update, so a behaviour that is started here gets its first
    // update in the same frame.
    GoOn();
    _saveData.position = transform().position();
    if (_currentBehaviour)
        _currentBehaviour->OnUpdate();
}

/// What follows what he has done.
void Quellip::GoOn()
{
    bool isDone = _currentBehaviour && _currentBehaviour->isComplete;
    switch (_state) {
    case QuellipStates::FollowPlayer:
        // SetState would ignore the state he is already in, so another round of following is begun
        // by calling OnStart directly.
        if (isDone && !TryTriggerPointOfInterest())
            _currentBehaviour->OnStart();
        break;
    case QuellipStates::Idle:
        if (isDone && !TryTriggerPointOfInterest())
            SetState(QuellipStates::FollowPlayer);
        break;
    case QuellipStates::PointOfInterest:
        if (isDone)
            SetState(QuellipStates::Idle);
        break;
    // The margin of 0.5 is wider than the 0.07 of IsInView. If he is that far off, the next update
    // hides him; if he arrives in sight, hiding waits until he is out of view.
    case QuellipStates::RunToPark:
        // Once he is far away, he is there even if he never came to run.
        if (isDone || !CameraUtils::IsOnScreen(transform().position(), 0.5f))
            _saveData.hasRunToPark = true;
        break;
    case QuellipStates::RunAway:
        if (isDone && !IsInView())
            SetState(QuellipStates::Hidden);
        break;
    // The state isn't changed here. The message goes out in each frame that finds him done in this
    // state, until something moves him on.
    case QuellipStates::Tutorial:
        if (isDone)
            Messenger::Dispatch(CQuellipTutorialExit{});
        break;
    default:
        break;
    }
}

bool Quellip::isOnScreen() const
{
    return CameraUtils::IsOnScreen(transform().position());
}

bool Quellip::IsInView() const
{
    return CameraUtils::IsOnScreen(transform().position(), 0.07f);
}

const FootStepTracker* Quellip::orvanelFootsteps()
{
    PlayerCharacter* hero = FindHero();
    return hero ? hero->Get<FootStepTracker>() : nullptr;
}

// ---- What he notices ----

bool Quellip::TryTriggerPointOfInterest()
{
    auto* visit = Behaviour<QuellipBehaviours::PointOfInterestBehaviour>();
    // About half of the attempts end here, before the search is paid for.
    if (!visit || _doWaitByDuckMom || Random::Range(0, 100) >= 50)
        return false;
    PopulatePotentialTargets();
    // Tutorials go before plain places. If some are in sight but all were shown within the delay,
    // ChooseTutorial finds none, and he goes nowhere this time even if `_pois` has entries.
    if (!_poisTutorial.empty())
        visit->pointOfInterest = ChooseTutorial();
    else if (!_pois.empty())
        visit->pointOfInterest = // where he was longest ago
            ListUtils::GetMin(_pois, [](const auto& poi) { return poi->quellipTriggerTime; });
    else
        return false;
    if (!visit->pointOfInterest)
        return false;
    // `pointOfInterest` has to be set by now, since SetState calls the behaviour's OnStart.
    SetState(QuellipStates::PointOfInterest);
    return true;
}

/// The nearest to the hero among those that he hasn't shown lately.
QuellipTutorialPointOfInterest* Quellip::ChooseTutorial() const
{
    // With a delay of 120, one shown at 300 is eligible again from 420. The -1 of one never shown
    // needs its own test: at time 30 the difference would be only 31, and it would be refused.
    return Nearest(_poisTutorial, HeroPosition(), [this](const QuellipTutorialPointOfInterest& each) {
        return each.quellipTriggerTime == -1 || Time::now() - each.quellipTriggerTime >= _tutorialDelay;
    });
}

// Needs a PointOfInterestBehaviour, which it uses without a check; TryTriggerPointOfInterest makes
// sure of it before calling.
void Quellip::PopulatePotentialTargets()
{
    _pois.clear();
    _poisTutorial.clear();
    // The view doesn't search by itself, as OnCreate switched that off, so `visibleTargets` has to
    // be refreshed here.
    _fov->SearchForTargets();
    float highest = Behaviour<QuellipBehaviours::PointOfInterestBehaviour>()->heightDifferenceMax;
    for (SceneObject* target : _fov->visibleTargets()) {
        // With the default limit of 2, a target 2.5 above or below him is skipped.
        float height = target->transform().position().y - transform().position().y;
        if (std::abs(height) > highest || _maskPlayer.Has(target->layer()) ||
            !_maskPointsOfInterest.Has(target->layer()))
            continue;
        if (auto* plain = QuellipBasePointOfInterest::FetchComponent(target)) {
            if (!plain->isTriggered())
                _pois.push_back(plain);
            continue;
        }
        // What is seen may be a child of the tutorial, so its direct parent is tried too, but
        // nothing higher up.
        auto* tutorial = QuellipTutorialPointOfInterest::FetchComponent(target);
        if (!tutorial && target->parent())
            tutorial = QuellipTutorialPointOfInterest::FetchComponent(target->parent());
        if (tutorial && !tutorial->isTriggered())
            _poisTutorial.push_back(tutorial);
    }
}

// Takes both by value, so that they live in the routine after the caller has returned. The ending
// isn't looked at: `then` is called for each of them.
static Routine CallWhenOver(Answer<DialogueEnding> said, Kept<Delegate<>> then)
{
    co_await said;
    (*then)();
}

bool Quellip::TryTriggerPointOfInterestDialogue(Delegate<> onComplete)
{
    // Lines are drawn at random without repeats until the round is used up, then all are available
    // again. The last line of one round can therefore be the first of the next.
    if (_dialoguesPointOfInterestAvailable.empty())
        _dialoguesPointOfInterestAvailable = _dialoguesPointOfInterest;
    auto* visit = Behaviour<QuellipBehaviours::PointOfInterestBehaviour>();
    if (_dialoguesPointOfInterestAvailable.empty() || !visit || !visit->pointOfInterest)
        return false;
    DialogueReference line = Random::Pick(_dialoguesPointOfInterestAvailable);
    // A line leaves the round only when it really starts, not when it is picked, so one that was
    // refused can be drawn again.
    auto onStarted = [this](DialogueInstance& started) {
        std::erase_if(_dialoguesPointOfInterestAvailable,
                      [&](const DialogueReference& each) { return each.dialogueId() == started.guid(); });
    };
    Answer<DialogueEnding> said =
        DialogueManager::Say(line, &visit->pointOfInterest->sceneObject(), {.onStarted = {this, onStarted}});
    // An answer that is there already leaves nothing to wait for. The caller gets false, and
    // `onComplete` isn't called.
    if (said.isGiven())
        return false;
    Start(CallWhenOver(said, onComplete));
    return true;
}

// ---- The hero talks to him ----

void Quellip::SetInteractable(bool isInteractable)
{
    // CanTalk answers with this flag, so the prompt and the possibility to talk change together.
    // The prompt is optional.
    _isInteractable = isInteractable;
    if (_interactablePrompt)
        _interactablePrompt->SetActive(isInteractable);
}

void Quellip::Talk()
{
    Messenger::Dispatch(CQuellipInteract{}, _state);
}
