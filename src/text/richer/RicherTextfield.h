#pragma once

#include "core/bus/Messenger.h"
#include "engine/event/Event.h"
#include "engine/math/Curve.h"
#include "engine/object/SceneObject.h"
#include "engine/run/RoutineSlot.h"
#include "text/richer/TextMotion.h"

class Label;

// The reveal of a text has reached tags. What these point to is there only during the call.

struct NRicherTriggerCharacterAnimation : IMessage {
    const std::vector<TagCharacterAnimationData>* tags = nullptr;
};

struct NRicherTriggerCharacterAnimationUI : IMessage {
    const std::vector<TagCharacterAnimationData>* tags = nullptr;
};

struct NRicherTriggerEvent : IMessage {
    const TagEventData* tag = nullptr;
};

/// Writes a text character by character into the label on its object, and does what the text's tags ask for
/// on the way; RicherTags.h has them. Speed, rests and movements are in game time.
class RicherTextfield : public Component {
public:
    Event<> onReady; // a reveal begins
    Event<> onShowComplete;
    Event<int> onRevealedCharacters; // how many appeared just now
    Event<const std::vector<TagCharacterAnimationData>&> onRicherTriggerCharacterAnimation;
    Event<const std::vector<TagCharacterAnimationData>&> onRicherTriggerCharacterAnimationUI;
    Event<const TagEventData&> onRicherTriggerEvent;

    Label* textfield();
    /// What the label shows once all is revealed.
    const std::string& text();
    /// Nothing of it is seen yet.
    void SetText(const std::string& text);
    void SetText(const std::string& text, bool isRevealing, float delay);
    /// How many of the text's events have happened.
    int eventCount() const { return _eventCount; }
    /// The first ones have happened already, when the same was said in another language.
    void SkipEvents(int count);

    /// Reveals the text from its beginning. Does nothing while its object is not active.
    void Play(float delay = 0);
    void Stop();
    /// Goes on where it was stopped.
    void Resume();
    /// Shows everything in a moment. Tags that were not reached yet all take effect; rests don't.
    void RevealAllText();
    void Hide();
    void ResetLabel();

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    friend struct Description<RicherTextfield>;

    void PopulateText(const std::string& text);
    void ResetReveal();
    void RevealText(float delay);
    Routine RevealAfter(float delay);
    Routine AutoStart();

    bool IsResting(float seconds);
    void Reveal(float seconds);
    void RevealCharacters(int count);
    void TriggerTags(int position);
    void ShowCharacters(float seconds);
    int characterCount();

    std::string _text;
    Curve _waveCurve{{{0, -1}, {0.25f, 1}, {0.5f, -1}, {0.75f, 1}, {1, -1}}};
    bool _isAutoStarting = false;
    float _autoStartingDelay = 0.2f; // real seconds

    Ref<Label> _label;
    TaggedText _tagged;
    TextMotion _motion;
    RoutineSlot _showRoutine;
    bool _isUpdating = false;
    bool _isRevealingAllText = false;
    bool _isComplete = false; // and has told so

    int _lastRevealed = -1; // the index of a character; beyond the text's end once all has been told
    float _revealSpeed = 0; // seconds for each character
    float _revealTime = 0;  // passed since the last one
    size_t _nextSpeed = 0;
    size_t _nextPause = 0;
    float _restLeft = -1; // of the present rest; negative without one
    int _eventCount = 0;
};
