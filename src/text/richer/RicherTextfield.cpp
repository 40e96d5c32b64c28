/*
 * Shows a text character by character and tells listeners about the tags that it passes.
 * PopulateText splits the text and resets what belongs to it, RevealText or RevealAllText starts
 * the showing, and OnUpdate carries it on through IsResting, Reveal and ShowCharacters. They share
 * _lastRevealed, the index of the last character shown: -1 before the first, and more than the
 * character count once the text is finished. Listeners may set another text in the middle of this,
 * so code that calls them can't rely on the state from before.
 */
#include "text/richer/RicherTextfield.h"

#include "core/lifetime/RoutineHelper.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/text/Label.h"

COMPONENT(RicherTextfield)
    .field("text", &RicherTextfield::_text)
    .field("waveCurve", &RicherTextfield::_waveCurve)
    .field("isAutoStarting", &RicherTextfield::_isAutoStarting)
    .field("autoStartingDelay", &RicherTextfield::_autoStartingDelay);

void RicherTextfield::OnCreate()
{
    PopulateText(_text);
    if (_isAutoStarting)
        RevealText(0);
    else
        RevealAllText();
}

void RicherTextfield::OnStart()
{
    if (!_isAutoStarting || !textfield())
        return;
    ResetReveal();
    Start(AutoStart());
}

Routine RicherTextfield::AutoStart()
{
    co_await RealSeconds{_autoStartingDelay};
    _isUpdating = true;
}

// ---- The text ----

Label* RicherTextfield::textfield()
{
    if (!_label)
        _label = Get<Label>();
    return _label;
}

const std::string& RicherTextfield::text()
{
    // Static, because the returned reference must outlive the call.
    static const std::string none;
    return textfield() ? textfield()->text() : none;
}

int RicherTextfield::characterCount()
{
    return textfield() ? textfield()->characterCount() : 0;
}

/// A line must not end behind a dash that belongs to what follows.
static std::string KeepDashes(const std::string& text)
{
    // Puts one character in place of one, so the positions found for the tags still fit. In "a -5"
    // the dash is replaced, in "well-known" it stays.
    std::string kept;
    for (char each : text) {
        bool isAfterBlank =
            !kept.empty() && (kept.back() == ' ' || kept.back() == '\n' || kept.back() == '\t');
        if (each == '-' && isAfterBlank)
            kept += "\u2011";
        else
            kept += each;
    }
    return kept;
}

void RicherTextfield::PopulateText(const std::string& text)
{
    _text = text;
    const RicherTagsSettings* settings = RicherTagsSettings::instance();
    // Without settings nothing is searched: the tags stay in the text and trigger nothing.
    _tagged = settings ? settings->SearchForTags(text) : TaggedText{text};
    _eventCount = 0;
    _motion.Begin(_tagged);
    if (textfield())
        textfield()->SetText(KeepDashes(_tagged.stripped));
}

void RicherTextfield::SetText(const std::string& text)
{
    SetText(text, false, 0);
}

void RicherTextfield::SetText(const std::string& text, bool isRevealing, float delay)
{
    _isRevealingAllText = false;
    PopulateText(text);
    if (isRevealing)
        RevealText(delay);
    else
        Hide();
}

void RicherTextfield::SkipEvents(int count)
{
    // To be called after the text was set, which fills the events anew and puts the count back to
    // 0. With two events at position 3 and two at 7, a count of 3 removes both at 3 and the first
    // at 7.
    _eventCount = count;
    for (auto& [position, events] : _tagged.events) {
        int skipped = std::min(count, int(events.size()));
        events.erase(events.begin(), events.begin() + skipped);
        count -= skipped;
    }
}

void RicherTextfield::ResetLabel()
{
    SetText("");
    Stop();
}

// ---- Starting and stopping ----

void RicherTextfield::Play(float delay)
{
    _isRevealingAllText = false;
    _showRoutine.Stop();
    if (object().activeInHierarchy())
        RevealText(delay);
}

void RicherTextfield::RevealText(float delay)
{
    Hide();
    // Character 0 counts as revealed from here on. RevealCharacters begins behind the last one, so
    // the tags at 0 have to be triggered here.
    _lastRevealed = 0;
    TriggerTags(0);
    onReady();
    _showRoutine.Start(this, RevealAfter(delay));
}

Routine RicherTextfield::RevealAfter(float delay)
{
    co_await EndOfFrame{};
    if (delay > 0)
        co_await Seconds{delay};
    _isUpdating = true;
    ShowCharacters(0);
}

void RicherTextfield::Hide()
{
    _isUpdating = false;
    if (textfield())
        textfield()->SetVisibleCharacters(0);
    ResetReveal();
}

void RicherTextfield::ResetReveal()
{
    _isComplete = false;
    _lastRevealed = -1;
    _revealSpeed = SpeedData().speed;
    _revealTime = 0;
    _nextSpeed = 0;
    _nextPause = 0;
    _restLeft = -1;
}

void RicherTextfield::Stop()
{
    // Also calls off a RevealAllText that is still waiting, since its callback asks for this flag.
    _isRevealingAllText = false;
    _showRoutine.Stop();
    _isUpdating = false;
}

void RicherTextfield::Resume()
{
    _isUpdating = object().activeInHierarchy();
}

void RicherTextfield::RevealAllText()
{
    _isUpdating = false;
    _isRevealingAllText = true;
    // Runs later: by then the component may be gone, or SetText, Play or Stop may have cleared the
    // flag.
    auto reveal = [self = Ref<RicherTextfield>(this)] {
        if (!self || !self->_isRevealingAllText)
            return;
        // Lets the next frame find nothing left to reveal, which is what completes the text.
        self->_isUpdating = true;
        // Pauses are passed over, but tags on the way are still triggered: with 5 characters and
        // none shown yet, 5 - (-1) = 6 steps reach the positions 0 to 5.
        self->_nextPause = self->_tagged.pauses.size();
        self->RevealCharacters(self->characterCount() - self->_lastRevealed);
        self->ShowCharacters(0);
    };
    RoutineHelper::WaitForSeconds(0.05f, reveal, true); // the buttons of a paused game have texts too
}

// ---- Each frame ----

void RicherTextfield::OnUpdate()
{
    if (!_isUpdating || !textfield() || !textfield()->canvas() ||
        !textfield()->canvas()->isActiveAndEnabled())
        return;
    if (!IsResting(Time::delta()))
        Reveal(Time::delta());
    // Runs during a rest too, so that moving characters don't freeze.
    ShowCharacters(Time::delta());
}

bool RicherTextfield::IsResting(float seconds)
{
    for (; _nextPause < _tagged.pauses.size(); ++_nextPause) {
        const PauseData& pause = _tagged.pauses[_nextPause];
        if (pause.startIndex > _lastRevealed)
            return false;
        // Negative means that no rest has begun, and the frame that begins one isn't counted. A
        // pause of 0.5 at 0.25 a frame leaves 0.5, 0.25 and 0, so it ends in the third.
        if (_restLeft < 0) {
            _restLeft = std::max(0.0f, pause.duration);
            return true;
        }
        _restLeft -= seconds;
        if (_restLeft > 0)
            return true;
        // The loop goes on from here, so two pauses at the same place are kept one after the
        // other.
        _restLeft = -1;
    }
    return false;
}

void RicherTextfield::Reveal(float seconds)
{
    int left = characterCount() - _lastRevealed;
    if (left <= 0) {
        // Going beyond the count is how ShowCharacters learns that the text is finished.
        _lastRevealed = characterCount() + 1;
        return;
    }
    _revealTime += seconds;
    if (_nextSpeed < _tagged.speeds.size() && _lastRevealed >= _tagged.speeds[_nextSpeed].startIndex)
        _revealSpeed = _tagged.speeds[_nextSpeed++].speed;
    if (_revealTime <= _revealSpeed)
        return;

    // IsResting has returned false, so the next pause lies ahead and the difference is at least 1.
    if (_nextPause < _tagged.pauses.size()) // a rest is never passed over
        left = std::min(left, _tagged.pauses[_nextPause].startIndex - _lastRevealed);
    // With a speed of 0.03 and 0.1 seconds gathered, 3 characters appear and about 0.01 is kept
    // for the next frame. A speed of 0 shows everything up to the next pause at once.
    if (_revealSpeed > 0)
        left = int(std::min(float(left), _revealTime / _revealSpeed));
    _revealTime -= _revealSpeed * float(left);
    RevealCharacters(left);
}

void RicherTextfield::RevealCharacters(int count)
{
    if (count <= 0)
        return;
    int last = _lastRevealed + count;
    // _lastRevealed moves to the end before the tags are triggered, so that a different value
    // afterwards gives away a listener's change. From 2 with a count of 3, the positions 3, 4 and
    // 5 are triggered.
    for (int i = std::exchange(_lastRevealed, last) + 1; i <= last; ++i) {
        TriggerTags(i);
        if (_lastRevealed != last)
            return; // somebody who heard of it has begun another text
    }
    onRevealedCharacters(count);
}

template <class T>
static T* FindAt(std::map<int, T>& tags, int position)
{
    auto found = tags.find(position);
    return found == tags.end() ? nullptr : &found->second;
}

void RicherTextfield::TriggerTags(int position)
{
    // Copies: who hears of a tag may set another text.
    if (auto* found = FindAt(_tagged.characterAnimations, position)) {
        std::vector<TagCharacterAnimationData> tags = *found;
        Messenger::Dispatch(NRicherTriggerCharacterAnimation{{}, &tags});
        onRicherTriggerCharacterAnimation(tags);
    }
    if (auto* found = FindAt(_tagged.portraitAnimations, position)) {
        std::vector<TagCharacterAnimationData> tags = *found;
        Messenger::Dispatch(NRicherTriggerCharacterAnimationUI{{}, &tags});
        onRicherTriggerCharacterAnimationUI(tags);
    }
    if (auto* found = FindAt(_tagged.events, position)) {
        for (const TagEventData& tag : std::vector<TagEventData>(*found)) {
            // Raised first, so the count includes this event when listeners run.
            ++_eventCount;
            Messenger::Dispatch(NRicherTriggerEvent{{}, &tag});
            onRicherTriggerEvent(tag);
        }
    }
}

void RicherTextfield::ShowCharacters(float seconds)
{
    if (!textfield())
        return;
    int count = characterCount();
    textfield()->SetVisibleCharacters(_lastRevealed + 1);
    if (_motion.isNeeded())
        _motion.Step(*textfield(), _waveCurve, seconds);
    // An empty text gets past this and is complete at once.
    if (_lastRevealed <= count && count > 0)
        return;
    // A finished text needs further updates just for characters that move. They come through here
    // again, so the exchange keeps onShowComplete to one call until ResetReveal.
    _isUpdating = _motion.isNeeded();
    if (!std::exchange(_isComplete, true))
        onShowComplete();
}
