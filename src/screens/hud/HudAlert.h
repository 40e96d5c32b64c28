#pragma once

#include "engine/tween/TweenSlot.h"
#include "screens/tabs/InstrumentTabs.h"

#include <optional>
#include <vector>

class CanvasGroup;
class InputLocalisedTextMapping;
class InstructionSet;
class Label;
class WiggleUI;
struct NParkPlayerEnter;
struct NParkRulesUpdated;
struct NPlayingWrongTune;
struct NPopupChangedShowing;
class RootPanel;

/// A bubble beside that part of the display which explains why the music changes nothing, or what to do in a park. It
/// comes at most every ten seconds, and stays as long as it takes to read it. One thing is told at a time: it makes way for
/// cards and for whoever speaks, and comes after them.
class HudAlert : public Component {
public:
    void OnStart() override;

private:
    friend struct Description<HudAlert>;

    void OnPopupChangedShowing(NPopupChangedShowing& message);
    void OnInsufficientLevel();
    void OnWrongTune(NPlayingWrongTune& message);
    void OnParkRulesUpdated(NParkRulesUpdated& message);
    void OnParkPlayerEnter(NParkPlayerEnter& message);
    void OnParkPlayerExit();
    void OnSpeechBegins(RootPanel& bubbles);
    void OnSpeechEnds(RootPanel& bubbles);

    /// What is to be told, and until when that is worth the wait.
    struct Hint {
        int instructionId;
        Ref<SceneObject> place;
        double latest;
    };

    void Tell(int instructionId, SceneObject& place, float patience);
    void TellWanted();
    void Write();
    void MakeWay();
    void ShowAlert();
    void OnRead();
    void HideAlert();
    float ReadingTime() const;
    void Wiggle(WiggleUI& thing);

    Ref<Label> _title;
    Ref<Label> _text;
    Ref<CanvasGroup> _canvasgroup;
    Ref<SceneObject> _alertElement; // the bubble
    Ref<InstructionSet> _instructionSet;
    Ref<InputLocalisedTextMapping> _inputTextMapping;
    std::vector<InstrumentInfo> _dataByTune;

    // Which instruction says what.
    int _lackInspirationId = 0;
    int _swapInstrumentId = 0; // he has the right instrument
    int _lackInstrumentId = 0; // he hasn't found it yet
    int _pickSignsId = 0;      // pull down the signs; "<sign count>" tells how many

    Ref<WiggleUI> _wiggleLevel;
    Ref<WiggleUI> _wiggleInstrument;
    Ref<SceneObject> _pointLevel; // where the bubble stands
    Ref<SceneObject> _pointInstrument;
    Ref<SceneObject> _pointSigns;

    float _extraFadeDelay = 4; // seconds on top of the time that a speech bubble would stay
    float _minAlertDelay = 10; // from one to the next

    int _signCount = 0;
    double _alertShownTime = -1; // none yet
    bool _isShowing = false;
    bool _isWiggling = false;
    bool _isCardUp = false;
    bool _isSomebodySpeaking = false;
    std::optional<Hint> _wanted; // also while it is shown, until it has been read
    TweenSlot _scaleTween;
    TweenSlot _fadeTween;
    TweenSlot _delayTween;
};
