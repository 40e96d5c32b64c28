#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/ScreenMessages.h"
#include "dialogue/DialogueViews.h"
#include "dialogue/Person.h"
#include "engine/object/Describe.h"
#include "engine/object/NameOf.h"
#include "figures/BaseCharacterAnimation.h"
#include "ui/panels/RootPanel.h"

// What is heard of dialogues. Code never asks for these components, so they have no header.

static std::string InKeys(std::string name)
{
    if (!name.empty())
        name[0] = char(std::tolower(name[0]));
    return name;
}

/// The voices of all who speak on the screen: a syllable as letters appear, and a few when their mood changes.
struct DialogueSoundController : Component {
    void OnCreate() override
    {
        using Self = DialogueSoundController;
        Messenger::AddPersistentListener<NDialogueSpeechCharactersRevealed, &Self::OnLetters>(this);
        Messenger::AddPersistentListener<NDialogueCharacterMoodSet, &Self::OnMood>(this);
        Messenger::AddPersistentListener<NDialoguePanelOpened, &Self::OnPanelOpened>(this);
        Messenger::AddPersistentListener<NDialoguePanelClosed, &Self::OnPanelClosed>(this);
    }

    void OnLetters(NDialogueSpeechCharactersRevealed& message)
    {
        if (!letterSound)
            return;
        letterSound->SetParameter("CharacterTune", float(GetAudioCharacterIdValue(message.characterId)));
        AudioUtils::PlaySoundInstance(letterSound);
    }

    void OnMood(NDialogueCharacterMoodSet& message)
    {
        if (!emoteSound)
            return;
        emoteSound->audioName = "uI_emotes_" + InKeys(Person::Of(message.characterId).emotes) + "_" +
                                InKeys(NameOf(message.mood));
        AudioUtils::PlaySoundInstance(emoteSound);
    }

    void OnPanelOpened(NDialoguePanelOpened& message)
    {
        if (dynamic_cast<ICriticalDialogueView*>(message.panel))
            AudioUtils::StartSound(openDialougePanelSound);
    }
    void OnPanelClosed() { AudioUtils::StopSound(openDialougePanelSound); }

    Ref<SoundEventEmitter> emoteSound;
    Ref<SoundEventEmitter> letterSound;
    Ref<SoundEventEmitter> openDialougePanelSound; // as long as the full screen is there
};

COMPONENT(DialogueSoundController)
    .field("emoteSound", &DialogueSoundController::emoteSound)
    .field("letterSound", &DialogueSoundController::letterSound)
    .field("openDialougePanelSound", &DialogueSoundController::openDialougePanelSound);

/// A character in the scene makes a sound when a dialogue asks him to: "[Duck sounds quack]".
struct DialogueEventTagSoundTrigger : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<NDialoguePlayCharacterSound,
                                         &DialogueEventTagSoundTrigger::OnPlayDalogueSound>(
            this, anim->characterId());
    }

    void OnPlayDalogueSound(NDialoguePlayCharacterSound& message)
    {
        if (message.soundName != dialogueSoundId)
            return;
        // Others may have the same character; the one who speaks answers.
        Transform* speaker = BaseCharacterAnimation::TryGetCharacterTransform(anim->characterId());
        if (speaker && (Math::Same(speaker->position(), anim->transform().position()) ||
                        anim->object().IsBelow(speaker->object())))
            AudioUtils::PlaySoundInstance(sound);
    }

    Ref<BaseCharacterAnimation> anim;
    std::string dialogueSoundId;
    Ref<SoundEventEmitter> sound;
};

COMPONENT(DialogueEventTagSoundTrigger)
    .needs("anim", &DialogueEventTagSoundTrigger::anim)
    .field("dialogueSoundId", &DialogueEventTagSoundTrigger::dialogueSoundId)
    .field("sound", &DialogueEventTagSoundTrigger::sound);
