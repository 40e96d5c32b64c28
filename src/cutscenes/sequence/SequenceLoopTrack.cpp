#include "cutscenes/CutscenePanel.h"
#include "cutscenes/sequence/FullscreenCutsceneDialogueTrigger.h"
#include "cutscenes/sequence/FullscreenCutsceneSequence.h"
#include "dialogue/stage/CutsceneSpeechBubblePanel.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/sequence/Director.h"
#include "engine/sequence/SequenceTrack.h"

/// A section that repeats until its dialogue is over, or until the player has held the submit action.
struct SequenceLoopAsset : SequenceClip {
    DialogueName triggerDialogueAtStart;
    bool jumpOnComplete = true;
    bool loopWithoutDialogue = false;
    float loopStartMarker = -1; // where each round begins; the clip's start unless set
    float jumpSkipMarker = -1;  // where the tale goes on with `jumpOnComplete`; the clip's end unless set

    // Of this run:
    bool didTriggerDialogue = false;
    bool didComplete = false;
};
RECORD(SequenceLoopAsset)
    .base<SequenceClip>()
    .field("triggerDialogueAtStart", &SequenceLoopAsset::triggerDialogueAtStart)
    .field("jumpOnComplete", &SequenceLoopAsset::jumpOnComplete)
    .field("loopWithoutDialogue", &SequenceLoopAsset::loopWithoutDialogue)
    .field("loopStartMarker", &SequenceLoopAsset::loopStartMarker)
    .field("jumpSkipMarker", &SequenceLoopAsset::jumpSkipMarker);

/// The sections of a full-screen cutscene that repeat, with its film. It belongs to the timeline of a
/// `FullscreenCutsceneSequence`.
class SequenceLoopTrack : public ClipTrack<SequenceLoopAsset> {
    void OnBuilt() override
    {
        _cutscene = director()->Get<FullscreenCutsceneSequence>();
        for (SequenceLoopAsset& clip : clips) {
            clip.loopStartMarker =
                std::clamp(clip.loopStartMarker, clip.start, std::max(clip.start, clip.end));
            clip.jumpSkipMarker = std::max(clip.jumpSkipMarker, clip.end);
            clip.didTriggerDialogue = false;
            clip.didComplete = !_cutscene;
        }
    }

    void OnClipStarted(SequenceLoopAsset& clip) override
    {
        if (!_cutscene)
            return;
        bool hasDialogue =
            !clip.triggerDialogueAtStart.empty() && !std::exchange(clip.didTriggerDialogue, true);
        auto* trigger = director()->Get<FullscreenCutsceneDialogueTrigger>();
        if (hasDialogue && trigger)
            trigger->TriggerDialogue(clip.triggerDialogueAtStart);
        if (hasDialogue || clip.loopWithoutDialogue)
            _cutscene->StartLooping();
    }

    void OnClipEvaluated(SequenceLoopAsset& clip) override
    {
        if (clip.didComplete || !_cutscene)
            return;
        if (_cutscene->continueFromLoop() && (clip.loopWithoutDialogue || HasBubbleGone())) {
            clip.didComplete = true;
            if (clip.jumpOnComplete)
                _cutscene->StopLoopToTime(clip.jumpSkipMarker);
            else
                _cutscene->StopLooping();
        } else if (director()->time() >= clip.end - Time::delta()) { // a frame before it would be left
            _cutscene->LoopToTime(clip.loopStartMarker);
        }
    }

    void OnClipStopped(SequenceLoopAsset& clip) override
    {
        if (!clip.didComplete && _cutscene)
            _cutscene->LoopToTime(clip.loopStartMarker);
    }

    bool HasBubbleGone() const
    {
        const CutscenePanel* panel = _cutscene->panel();
        return !panel || panel->cutsceneSpeechBubblePanel()->hasFinishedHiding();
    }

    Ref<FullscreenCutsceneSequence> _cutscene;
};
COMPONENT(SequenceLoopTrack).field("clips", &SequenceLoopTrack::clips);
