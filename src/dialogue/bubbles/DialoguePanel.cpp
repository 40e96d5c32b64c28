#include "dialogue/bubbles/DialoguePanel.h"

#include "core/utils/CameraUtils.h"
#include "dialogue/DialogueInstance.h"
#include "dialogue/bubbles/DialogueUnit.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"
#include "figures/BaseCharacterAnimation.h"

COMPONENT(DialoguePanel)
    .base<RootPanel>()
    .needs("dialogueUnitTemplate", &DialoguePanel::_dialogueUnitTemplate);

static constexpr float fadeDuration = 0.01f; // the bubbles paint themselves onto the screen

void DialoguePanel::Initialise()
{
    if (isInitialised())
        return;
    RootPanel::Initialise();
    _dialoguesPool.emplace(object(), *_dialogueUnitTemplate, 10);
    _dialoguesPool->OnInstantiated.Add(this, &DialoguePanel::OnDialogueInstantiated);
    _dialoguesPool->Fill();
}

void DialoguePanel::OnDialogueInstantiated(DialogueUnit& unit)
{
    unit.onDialogueComplete.Add(this, &DialoguePanel::OnDialogueComplete);
    unit.dialogueCanvas = Get<Canvas>();
}

// ---- Which are shown ----

static bool AreAllOnScreen(const DialogueInstance& dialogue)
{
    if (dialogue.triggerSource() &&
        !CameraUtils::IsOnScreen(dialogue.triggerSource()->transform().position(), 1))
        return false;
    for (CharacterIds character : dialogue.involvedCharacters()) {
        CharacterPlace place = BaseCharacterAnimation::TryGetCharacterTransform(character, &dialogue);
        if (!place || !CameraUtils::IsOnScreen(place.transform->position(), 1))
            return false;
    }
    return true;
}

bool DialoguePanel::TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue)
{
    Vector2 reach = dialogue->maxOffScreenDistance();
    if (!dialogue->isForced() && reach.x < 1 && reach.y < 1 && !AreAllOnScreen(*dialogue))
        return false;
    if (DialogueUnit* other = FindUnitOf(dialogue->triggerSource())) {
        if (!dialogue->isForced() && dialogue->importance() < other->dialogue()->importance())
            return false;
        other->StopDialogue();
    }

    DialogueUnit& unit = _dialoguesPool->Spawn();
    unit.SetData(dialogue);
    dialogue->TriggerDialogue();
    if (isShowing())
        unit.StartDialogue(dialogue->currentEntry);
    else
        Show();
    return true;
}

/// None for a dialogue that nothing has triggered.
DialogueUnit* DialoguePanel::FindUnitOf(const SceneObject* source) const
{
    for (const Ref<DialogueUnit>& unit : _dialoguesPool->actives())
        if (source && unit->dialogue() && unit->dialogue()->triggerSource() == source)
            return unit;
    return nullptr;
}

void DialoguePanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    for (const Ref<DialogueUnit>& unit : std::vector(_dialoguesPool->actives()))
        if (unit->dialogue())
            unit->StartDialogue(unit->dialogue()->currentEntry);
}

// ---- Their end ----

void DialoguePanel::StopDialogue(DialogueInstance& dialogue)
{
    for (const Ref<DialogueUnit>& unit : std::vector(_dialoguesPool->actives()))
        if (unit->dialogue().get() == &dialogue)
            unit->StopDialogue();
}

void DialoguePanel::StopAllDialogues()
{
    std::vector<Ref<DialogueUnit>> units = _dialoguesPool->actives();
    for (auto unit = units.rbegin(); unit != units.rend(); ++unit)
        (*unit)->StopDialogue();
}

void DialoguePanel::OnDialogueComplete(DialogueUnit& unit)
{
    std::shared_ptr<DialogueInstance> dialogue = unit.dialogue();
    _dialoguesPool->Despawn(unit);
    if (_dialoguesPool->actives().empty())
        RootPanel::Hide(fadeDuration);
    dialogue->SetComplete();
}

void DialoguePanel::ShowTween(float delay, float)
{
    RootPanel::ShowTween(delay, fadeDuration);
}

void DialoguePanel::HideTween(float delay, float)
{
    RootPanel::HideTween(delay, fadeDuration);
}
