#include "dialogue/bubbles/DialogueUnit.h"

#include "core/messages/DialogueMessages.h"
#include "core/utils/CameraUtils.h"
#include "dialogue/DialogueInstance.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/LineView.h"
#include "dialogue/Person.h"
#include "dialogue/bubbles/DialoguePanel.h"
#include "dialogue/bubbles/SpeechBubbleOptions.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/layout/Layout.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/text/Label.h"
#include "figures/BaseCharacterAnimation.h"
#include "levels/screens/UIController.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "progress/quests/TaskCompletion.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/richer/RicherTextfield.h"
#include "ui/effects/RevealBgEffect.h"
#include "ui/layout/ScreenPlaces.h"

COMPONENT(DialogueUnit)
    .needs("speechBubble", &DialogueUnit::_speechBubble)
    .field("speechBubbleOptions", &DialogueUnit::_speechBubbleOptions)
    .needs("bgEffect", &DialogueUnit::_bgEffect)
    .field("speechBubbleOffsetY", &DialogueUnit::_speechBubbleOffsetY);

void DialogueUnit::OnCreate()
{
    _speechBubble->onShowTextComplete.Add(this, &DialogueUnit::OnShowTextComplete);
    _speechBubble->onRevealedCharacters.Add(this, [this](int count) {
        Messenger::Dispatch(NDialogueSpeechCharactersRevealed{.characterId = _currentCharacterId,
                                                              .textCharacterCount = count});
    });
    if (_speechBubbleOptions)
        _speechBubbleOptions->onClickOption.Add(this, &DialogueUnit::OnClickOption);
}

void DialogueUnit::OnEnable()
{
    _whileEnabled.To<NCanvasVisibility, &DialogueUnit::OnWorldSpaceCanvasToggle>(this);
    _whileEnabled.To<NLocalisationChange, &DialogueUnit::OnLanguageChanged>(this);
}

void DialogueUnit::OnDisable()
{
    _whileEnabled.End();
    _currentCharacterId = CharacterIds::None;
    _shownCanvas = nullptr;
}

// ---- Lines ----

void DialogueUnit::SetData(std::shared_ptr<DialogueInstance> data)
{
    _continueRoutine.Stop();
    _hasStarted = false;
    _speechBubble->object().SetActive(false);
    RectTransform::Of(_speechBubble->object())
        .SetAnchoredPosition({0, 0}); // for speakers whom nobody can find
    _dialogueInstance = std::move(data);
    _whileBound.End();
    if (_dialogueInstance)
        LineView::ForwardTags(_whileBound, _speechBubble->textfield(), *_dialogueInstance);
}

void DialogueUnit::StartDialogue(int dialogueEntryIndex)
{
    if (!_dialogueInstance || std::exchange(_hasStarted, true))
        return;
    PopulateEntry(dialogueEntryIndex);
}

void DialogueUnit::PopulateEntry(int index)
{
    DialogueSettings& dialogue = _dialogueInstance->dialogueData();
    const MigratedDialogueEntryData& line = *dialogue.entries().at(size_t(index));
    _dialogueEntryIndex = _dialogueInstance->currentEntry = index;
    _currentCharacterId = line.character;
    LineView::CountSpeaker(*_dialogueInstance, line.character, true);

    _bgEffect->Init();
    _speechBubble->object().SetActive(true);
    Write();
    _bgEffect->ShowBg(0, {_speechBubble.get(), &SpeechBubble::PlayText});
    line.TriggerEntryEffects(dialogue); // comes last: it may end the dialogue
}

void DialogueUnit::Write()
{
    const DialogueSettings& dialogue = _dialogueInstance->dialogueData();
    const MigratedDialogueEntryData& line = *dialogue.entries()[size_t(_dialogueEntryIndex)];
    _isTextShowComplete = false;
    _speechBubble->SetLook(line.speechBubbleType, NameOf(line.character));
    std::string text = line.GetText(dialogue);
    _speechBubble->SetData(text.empty() ? "Missing text?" : text);
    Layout::RebuildNow(RectTransform::Of(_speechBubble->object()));
}

/// The line begins anew in the new language, but nothing happens twice by it.
void DialogueUnit::OnLanguageChanged()
{
    bool isSpeaking =
        _dialogueInstance && _hasStarted && _dialogueEntryIndex == _dialogueInstance->currentEntry;
    if (!isSpeaking)
        return; // the bubble is on its way out
    int eventCount = _speechBubble->textfield().eventCount();
    _continueRoutine.Stop();
    Write();
    _speechBubble->textfield().SkipEvents(eventCount);
    if (!_bgEffect->isFading())
        _speechBubble->PlayText();
}

std::string DialogueUnit::NameOf(CharacterIds character) const
{
    const Person& person = Person::Of(character);
    bool isNamed = person.namedBy.questId.empty() || IsDone(person.namedBy);
    return isNamed ? person.displayName() : "";
}

void DialogueUnit::OnShowTextComplete()
{
    if (!_dialogueInstance)
        return;
    _isTextShowComplete = true;
    _continueRoutine.Start(this, ContinueDialogueWaiter());
    onCompleteShowText(*this);
}

// ---- From one to the next ----

Routine DialogueUnit::ContinueDialogueWaiter()
{
    co_await Seconds{BubbleDelay()};
    if (canContinue)
        GotoNextEntry();
}

float DialogueUnit::BubbleDelay() const
{
    const DialogueMasterSettings* settings = DialogueMasterSettings::instance();
    if (!settings)
        return 0;
    int extraLines = std::max(0, _speechBubble->textfield().textfield()->lineCount() - 2);
    return settings->baseSpeechBubbleDelay() + settings->extraDelay() +
           settings->delayPerExtraLine() * float(extraLines);
}

void DialogueUnit::TriggerClick()
{
    if (!_dialogueInstance || _bgEffect->isFading())
        return;
    if (_isTextShowComplete)
        GotoNextEntry();
    else
        _speechBubble->textfield().RevealAllText();
}

void DialogueUnit::GotoNextEntry()
{
    _continueRoutine.Stop();
    ++_dialogueEntryIndex;
    _speechBubble->FadeText(_bgEffect->revealDuration());
    _bgEffect->HideBg(0, {this, &DialogueUnit::ShowEntryOrEnd});
}

void DialogueUnit::ShowEntryOrEnd()
{
    if (_dialogueEntryIndex < int(_dialogueInstance->dialogueData().entries().size()))
        return PopulateEntry(_dialogueEntryIndex);
    End();
}

void DialogueUnit::StopDialogue()
{
    if (!_dialogueInstance)
        return;
    std::shared_ptr<DialogueInstance> dialogue = _dialogueInstance;
    LineView::SkipToEnd(*dialogue, _hasStarted);
    if (_dialogueInstance == dialogue)
        End();
}

void DialogueUnit::End()
{
    std::shared_ptr<DialogueInstance> ended = _dialogueInstance;
    _continueRoutine.Stop();
    _speechBubble->object().SetActive(false);
    onDialogueComplete(*this);
    if (_dialogueInstance == ended) // it may have got another one already
        SetData(nullptr);
}

// ---- Where it stands ----

void DialogueUnit::UpdatePosition()
{
    if (!_dialogueInstance || _currentCharacterId == CharacterIds::None)
        return;
    CharacterPlace speaker =
        BaseCharacterAnimation::TryGetCharacterTransform(_currentCharacterId, _dialogueInstance.get());
    if (!speaker)
        return;
    if (speaker.isUiPosition)
        PlaceOnScreen(transform().ToLocal(speaker.transform->position()));
    else
        PlaceInWorld(speaker.transform->position(), speaker.useCharacterHeight);
}

void DialogueUnit::PlaceOnScreen(Vector3 speaker)
{
    using Side = SpeechBubbleBase::ForceArrowPointSide;
    const auto& lines = _dialogueInstance->dialogueData().entries();
    if (_dialogueEntryIndex >= int(lines.size()))
        return;
    bool isOnRight = lines[size_t(_dialogueEntryIndex)]->entrySide() == DialogueEntrySide::Right;
    Place(isOnRight ? Side::Left : Side::Right, speaker, speaker);
}

void DialogueUnit::PlaceInWorld(Vector3 speaker, bool useCharacterHeight)
{
    if (_dialogueInstance->importance() == DialogueImportance::Insignificant &&
        !CameraUtils::IsOnScreen(speaker))
        return StopDialogue();
    Vector2 reach = _dialogueInstance->maxOffScreenDistance();
    if (reach.x < 1 && reach.y < 1 && !CameraUtils::IsOnScreen(speaker, 1))
        return;

    Vector3 head = speaker;
    if (useCharacterHeight)
        head.y += GetCharacterHeight(_currentCharacterId);
    std::optional<Vector3> foot = WorldToUISpace(speaker), top = WorldToUISpace(head);
    if (!foot || !top) { // who is behind the camera has left the picture, and what he says with him
        constexpr float farBelow = -1e5f;
        foot = top = Vector3(0, farBelow, 0);
    }
    Vector3 clearance(0, WheelClearance(head.y), 0);
    Place(SpeechBubbleBase::ForceArrowPointSide::None, *foot + clearance, *top + clearance);
}

void DialogueUnit::Place(SpeechBubbleBase::ForceArrowPointSide arrowSide, Vector3 foot, Vector3 head)
{
    if (!_panel)
        _panel = UIController::Find<DialoguePanel>();
    if (_panel)
        _speechBubble->SetPosition(arrowSide, foot, head, _speechBubbleOffsetY,
                                   RectTransform::Of(_panel->object()).rect(),
                                   _dialogueInstance->maxOffScreenDistance());
}

/// None for what is behind the camera.
std::optional<Vector3> DialogueUnit::WorldToUISpace(Vector3 point) const
{
    Camera* camera = Camera::main();
    Vector3 onScreen = camera ? camera->WorldToScreen(point) : Math::zero;
    Vector3 onCanvas;
    if (onScreen.z <= 0 || !dialogueCanvas || !dialogueCanvas->ToWorld(Vector2(onScreen), onCanvas))
        return {};
    Vector3 local = transform().ToLocal(onCanvas);
    return Vector3(local.x, local.y, 0);
}

/// How much higher the bubble has to be not to cover a wheel that is shown over the speaker's head.
float DialogueUnit::WheelClearance(float headY) const
{
    static constexpr float halfWheel = 25;
    float height = _speechBubble->bgHeight();
    if (!_shownCanvas || std::abs(_shownCanvas->transform().position().y - height - headY) >= height)
        return 0;
    return halfWheel + height / 2 * dialogueCanvas->scaleFactor();
}

void DialogueUnit::OnWorldSpaceCanvasToggle(NCanvasVisibility& message)
{
    _shownCanvas = message.canvas;
    UpdatePosition();
}
