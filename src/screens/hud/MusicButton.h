#pragma once

#include "engine/tween/TweenSlot.h"
#include "ui/buttons/StandardButton.h"

class Animator;
class Image;
class ItemId;
class Label;
class UIProgressBar;
struct NInventoryItemUpdate;
struct NPlayerChangedSelectedTune;
enum class Tune : int;

/// Shows the selected instrument, how inspired the hero is, and how near he is to the next level. A click takes the
/// next instrument.
class MusicButton : public StandardButton {
public:
    void Initialise() override;

    /// Brings level and bar up to date, and celebrates a new level.
    void UpdateInspirationCount(bool doBounce);

private:
    friend struct Description<MusicButton>;

    void OnClickDirect(StandardButton& button);
    void OnChangedTune(NPlayerChangedSelectedTune& message);
    void OnItemUpdate(NInventoryItemUpdate& message);
    void OnInsufficientLevel();
    void ShowInstrument(Tune tune);

    void ShowLevelUp(int level, float progress);
    void BounceBar();
    void FitLabelToLanguage();

    void Save();
    void Load();

    Ref<Image> _icon;
    Ref<Label> _textfield;             // the level's number
    Ref<Label> _levelLabel;            // the word beside it
    Ref<UIProgressBar> _levelProgress; // within the level
    Ref<Animator> _anim;
    Ref<ItemId> _masterpieceId; // that counts towards an achievement

    int _prevLevel = 1;       // as last shown, counted from 0
    bool _moreLevels = true;  // the bar still follows the progress
    float _languageExtra = 0; // of the label's size
    TweenSlot _fallTween;     // of the bar, from full to what is left of the next level
    TweenSlot _shakeTween;
};
