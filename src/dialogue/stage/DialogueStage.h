#pragma once

#include "engine/event/Event.h"
#include "engine/event/Listening.h"
#include "engine/object/SceneObject.h"

#include <memory>
#include <vector>

class ContinuePrompt;
class DialogueInstance;
class MigratedDialogueEntryData;
class RevealBgEffect;
struct CSetDialogueBGTransparency;
namespace CriticalDialogue {
class DialogueEntry;
}

/// Where the lines of a dialogue are spoken on the full screen, each on the side of its speaker, as fast as the player
/// wants it.
class DialogueStage : public Component {
public:
    Event<> onLineShown; // to its last letter
    Event<> onLastLineGone;

    /// Clears the stage for a dialogue, and tells that it starts.
    void SetDialogue(std::shared_ptr<DialogueInstance> dialogue);
    /// None before the first one.
    const std::shared_ptr<DialogueInstance>& dialogue() const { return _dialogue; }

    /// The world behind grows dark; less so while a camera pan shows something there.
    void Enter(float delay = 0);
    /// Nothing more happens by the present line, and the world can be seen again unless it `staysDark`.
    void Leave(float delay = 0, bool staysDark = false);
    /// The dialogue is over, if only because nobody wants to see the rest.
    void Complete();

    /// With its first line, or the one at which it was interrupted. Does nothing when it has begun.
    void Begin();
    bool isAtLastLine() const;
    /// Shows the rest of the line, or goes on to the next one.
    void Continue();

    void OnCreate() override;

private:
    friend struct Description<DialogueStage>;

    void PopulateEntry(int index);
    void OnShowTextComplete();

    const std::vector<MigratedDialogueEntryData*>& lines() const;
    /// The side on which a line is spoken.
    CriticalDialogue::DialogueEntry& EntryOf(const MigratedDialogueEntryData& line) const;
    /// Whoever speaks now also has the line of that index, and from the same side.
    bool IsSameSpeaker(int index) const;

    void FadeWorld(float duration, float delay = 0);
    void OnSetTransparency(CSetDialogueBGTransparency& command);

    Ref<CriticalDialogue::DialogueEntry> _dialogueEntryLeft;
    Ref<CriticalDialogue::DialogueEntry> _dialogueEntryRight;
    Ref<RevealBgEffect> _bgEffect; // the bubble's
    Ref<ContinuePrompt> _prompt;

    std::shared_ptr<DialogueInstance> _dialogue;
    Ref<CriticalDialogue::DialogueEntry>
        _currentDialogueEntry; // none before the first line and after the last one
    bool _hasBegun = false;
    bool _isTextShowComplete = false;
    bool _isDark = false;
    bool _isTransparent = false; // for a camera pan
    Listening _tags;
};
