#pragma once

#include "engine/event/Listening.h"

class DialogueInstance;
class RicherTextfield;
enum class CharacterIds : int;

/// What everybody does who shows the lines of a dialogue.
namespace LineView {
/// What the tags of the text ask for happens in the dialogue, as long as that is listened to.
void ForwardTags(Listening& listening, RicherTextfield& text, DialogueInstance& dialogue);

/// A line is shown. Who speaks to the hero, or to nobody, counts among those he has talked to; with `needsHero` only the
/// former.
void CountSpeaker(const DialogueInstance& dialogue, CharacterIds speaker, bool needsHero);

/// It ends before its last line: what the lines that nobody saw would have done for the story still happens, once, if need
/// be when the hero asks again.
void SkipToEnd(DialogueInstance& dialogue, bool hasStarted);
} // namespace LineView
