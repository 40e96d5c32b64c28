#pragma once

#include "core/messages/CharacterMessages.h"
#include "dialogue/bubbles/SpeechBubble.h"
#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"

#include <memory>
#include <optional>

class Canvas;
class DialogueInstance;
class DialoguePanel;
class RevealBgEffect;
class SpeechBubbleOptions;
struct NCanvasVisibility;

/// Shows one dialogue in a bubble that follows whoever speaks. Each line stays for a while and then makes way for the
/// next. What its end means is up to the panel that it belongs to.
class DialogueUnit : public Component {
public:
    Event<DialogueUnit&> onDialogueComplete;    // ended or stopped; it still has its dialogue
    Event<DialogueUnit&> onCompleteShowText;    // a line is there as a whole
    Event<DialogueUnit&, int> onDialogueChosen; // an answer, by its number

    bool canContinue = true; // by itself; else it waits for clicks
    Ref<Canvas> dialogueCanvas;

    /// Takes a dialogue, which is seen once it is started.
    void SetData(std::shared_ptr<DialogueInstance> data);
    /// Does nothing for one that has started.
    void StartDialogue(int dialogueEntryIndex);
    /// The player wants to see the rest of the line, or the next one.
    void TriggerClick();
    /// Ends it now. What its other lines would have done for the story still happens.
    void StopDialogue();
    void OnClickOption(int index) { onDialogueChosen(*this, index); }

    const std::shared_ptr<DialogueInstance>& dialogue() const { return _dialogueInstance; }
    int dialogueEntryIndex() const { return _dialogueEntryIndex; }
    bool isTextShowComplete() const { return _isTextShowComplete; }

    void OnCreate() override;
    void OnEnable() override;
    void OnLateUpdate() override { UpdatePosition(); }
    void OnDisable() override;

private:
    friend struct Description<DialogueUnit>;

    void PopulateEntry(int index);
    void Write();
    void OnLanguageChanged();
    std::string NameOf(CharacterIds character) const;
    void OnShowTextComplete();
    Routine ContinueDialogueWaiter();
    float BubbleDelay() const;
    void GotoNextEntry();
    void ShowEntryOrEnd();
    void End();

    void UpdatePosition();
    void PlaceOnScreen(Vector3 speaker);
    void PlaceInWorld(Vector3 speaker, bool useCharacterHeight);
    void Place(SpeechBubbleBase::ForceArrowPointSide arrowSide, Vector3 foot, Vector3 head);
    std::optional<Vector3> WorldToUISpace(Vector3 point) const;
    float WheelClearance(float headY) const;
    void OnWorldSpaceCanvasToggle(NCanvasVisibility& message);

    Ref<SpeechBubble> _speechBubble;
    Ref<SpeechBubbleOptions> _speechBubbleOptions; // for panels that show answers in it; may be none
    float _speechBubbleOffsetY = 50;
    Ref<RevealBgEffect> _bgEffect;

    std::shared_ptr<DialogueInstance> _dialogueInstance;
    int _dialogueEntryIndex = 0;
    bool _hasStarted = false;
    bool _isTextShowComplete = false;
    CharacterIds _currentCharacterId = CharacterIds::None;
    Ref<Canvas> _shownCanvas; // in the world, told last
    RoutineSlot _continueRoutine;
    Ref<DialoguePanel> _panel;
    Listening _whileEnabled;
    Listening _whileBound;
};
