#include "characters/companion/PointsOfInterest.h"

#include "core/contracts/Requirements.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"

COMPONENT(QuellipBasePointOfInterest)
    .field("quellipStoppingDistance", &QuellipBasePointOfInterest::_quellipStoppingDistance)
    .field("quellipStopPosition", &QuellipBasePointOfInterest::_quellipStopPosition)
    .field("quellipEnvironmentElement", &QuellipBasePointOfInterest::_quellipEnvironmentElement)
    .field("dialogues", &QuellipBasePointOfInterest::_dialogues)
    .field("dialoguePlayOrder", &QuellipBasePointOfInterest::_dialoguePlayOrder)
    .field("dialogueLoops", &QuellipBasePointOfInterest::_dialogueLoops)
    .saved("numTriggered", &QuellipBasePointOfInterest::_numTriggered);

COMPONENT(QuellipTutorialPointOfInterest)
    .field("quellipStoppingDistance", &QuellipTutorialPointOfInterest::_quellipStoppingDistance)
    .field("quellipStopPosition", &QuellipTutorialPointOfInterest::_quellipStopPosition)
    .field("quellipEnvironmentElement", &QuellipTutorialPointOfInterest::_quellipEnvironmentElement)
    .field("state", &QuellipTutorialPointOfInterest::_state)
    .field("requirements", &QuellipTutorialPointOfInterest::_requirements)
    .field("dialogueIntro", &QuellipTutorialPointOfInterest::_dialogueIntro)
    .field("dialoguePreIntro", &QuellipTutorialPointOfInterest::_dialoguePreIntro)
    .field("dialogueChatter", &QuellipTutorialPointOfInterest::_dialogueChatter)
    .saved("isTriggered", &QuellipTutorialPointOfInterest::_isTriggered);

/// Says a line as the hero comes.
struct QuellipPlayerTriggeredPointOfInterest : HeroVolume<QuellipBasePointOfInterest> {
    void OnHeroEnter() override { TryTriggerDialogue(); }
};
COMPONENT(QuellipPlayerTriggeredPointOfInterest).base<QuellipBasePointOfInterest>();

// ---- Lines of its own ----

/// Once its lines have been said as often as they may, it has nothing more to tell.
bool QuellipBasePointOfInterest::isTriggered() const
{
    return !_dialogues.empty() && _dialogueLoops != 0 &&
           _numTriggered >= int(_dialogues.size()) * _dialogueLoops;
}

Transform& QuellipBasePointOfInterest::quellipStopPosition()
{
    return _quellipStopPosition ? _quellipStopPosition->transform() : transform();
}

size_t QuellipBasePointOfInterest::NextIndex() const
{
    bool isRandom = _dialoguePlayOrder == DialoguePlayOrders::Random;
    return isRandom ? size_t(Random::Range(0, int(_dialoguesAvailable->size()))) : 0;
}

bool QuellipBasePointOfInterest::TryGetDialogueIndex(size_t& index)
{
    if (_dialogues.empty())
        return false;
    if (!_dialoguesAvailable)
        _dialoguesAvailable = _dialogues;
    if (_dialoguesAvailable->empty()) {
        if (_dialogueLoops != 0 && _numLoops + 1 >= _dialogueLoops)
            return false;
        ++_numLoops;
        _dialoguesAvailable = _dialogues;
    }
    index = NextIndex();
    return true;
}

bool QuellipBasePointOfInterest::TryTriggerDialogue()
{
    size_t index = 0;
    if (!TryGetDialogueIndex(index))
        return false;
    DialogueReference line = (*_dialoguesAvailable)[index];
    auto onStarted = [this](DialogueInstance& started) {
        ++_numTriggered;
        auto said = std::find_if(_dialoguesAvailable->begin(), _dialoguesAvailable->end(),
                                 [&](const auto& each) { return each.dialogueId() == started.guid(); });
        if (said != _dialoguesAvailable->end())
            _dialoguesAvailable->erase(said);
    };
    Answer<DialogueEnding> said =
        DialogueManager::Say(line, &quellipStopPosition().object(), {.onStarted = {this, onStarted}});
    return !said.isGiven();
}

void QuellipBasePointOfInterest::OnLoaded()
{
    _numTriggered = std::max(_numTriggered, 0);
    int count = int(_dialogues.size());
    if (_numTriggered == 0 || count == 0)
        return;
    // After a whole round the last one is over, and the next has not begun.
    int said = (_numTriggered - 1) % count + 1;
    _numLoops = (_numTriggered - 1) / count;
    _dialoguesAvailable = _dialogues;
    while (said-- > 0)
        _dialoguesAvailable->erase(_dialoguesAvailable->begin() + std::ptrdiff_t(NextIndex()));
}

// ---- Lessons ----

Transform& QuellipTutorialPointOfInterest::quellipStopPosition()
{
    return _quellipStopPosition ? _quellipStopPosition->transform() : transform();
}

Vector3 QuellipTutorialPointOfInterest::GetForward(Vector3 oldPosition, Vector3, Vector2)
{
    return Math::Normalize(transform().position() - oldPosition);
}

void QuellipTutorialPointOfInterest::OnHeroEnter()
{
    if (_isTriggered)
        return;
    _whileInside.End();
    _whileInside.To<NPlayerTutorialStepComplete, &QuellipTutorialPointOfInterest::OnStepComplete>(this,
                                                                                                  _state);
    _whileInside.To<CQuellipInteract, &QuellipTutorialPointOfInterest::OnInteract>(this,
                                                                                   QuellipStates::Tutorial);
    Messenger::Dispatch(CQuellipTutorialEnter{.source = this, .chatter = &_dialogueChatter});
}

void QuellipTutorialPointOfInterest::OnHeroExit()
{
    if (!_isTriggered)
        Leave(false);
}

void QuellipTutorialPointOfInterest::Leave(bool isCompleted)
{
    _whileInside.End();
    Messenger::Dispatch(CQuellipTutorialExit{.isCompleted = isCompleted, .chatter = &_dialogueChatter});
}

void QuellipTutorialPointOfInterest::OnInteract()
{
    if (!_explaining)
        _explaining.Start(this, Explain());
}

/// The hero stands and listens, and can ask again afterwards.
Routine QuellipTutorialPointOfInterest::Explain()
{
    _isReqMet = _isReqMet || _requirements.empty() || IsAnySatisfied(_requirements);
    const DialogueReference& line = _isReqMet ? _dialogueIntro : _dialoguePreIntro;
    auto onStarted = [this](DialogueInstance&) { SetBlocking(true); };
    Answer<DialogueEnding> explained =
        DialogueManager::Say(line, &object(), {.onStarted = {this, onStarted}, .isAnswer = true});
    co_await explained;
    SetBlocking(false);
}

void QuellipTutorialPointOfInterest::SetBlocking(bool isBlocking)
{
    if (std::exchange(_isBlocking, isBlocking) == isBlocking)
        return;
    if (isBlocking)
        Messenger::Dispatch(CPlayerSetMovementBlocker{.movementBlocker = this});
    else
        Messenger::Dispatch(CPlayerRemoveMovementBlocker{.movementBlocker = this});
}

/// What needs something counts only when the hero had it as he was told how, and had done it once before.
void QuellipTutorialPointOfInterest::OnStepComplete()
{
    _isTriggered = _requirements.empty() || _isReqTriggered;
    _isReqTriggered = _isReqMet;
    Leave(_isTriggered);
}

void QuellipTutorialPointOfInterest::OnDisable()
{
    HeroVolume::OnDisable();
    SetBlocking(false);
}
