/*
 * Drives the HUD button for the selected instrument and the inspiration level. Initialise
 * subscribes to the messages, and from then on they do the work: a changed tune swaps the picture,
 * and a changed inspiration item goes through UpdateInspirationCount. That method compares the
 * level with _prevLevel to choose between celebrating and merely moving the bar. _prevLevel is
 * saved and loaded, so a level that was already celebrated is not celebrated again after a load.
 */
#include "screens/hud/MusicButton.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/messages/TuneMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/text/Label.h"
#include "progress/achievements/AchievementManager.h"
#include "progress/inventory/InspirationLevelSettings.h"
#include "progress/inventory/ItemId.h"
#include "text/settings/SettingsManager.h"
#include "tunes/TuneSettings.h"
#include "ui/fonts/FontManager.h"
#include "ui/widgets/UIProgressBar.h"

COMPONENT(MusicButton)
    .base<StandardButton>()
    .needs("icon", &MusicButton::_icon)
    .needs("textfield", &MusicButton::_textfield)
    .needs("levelLabel", &MusicButton::_levelLabel)
    .needs("levelProgress", &MusicButton::_levelProgress)
    .needs("anim", &MusicButton::_anim)
    .field("masterpieceId", &MusicButton::_masterpieceId);

static constexpr const char* SAVE_IDENTIFIER = "MusicButton";

void MusicButton::Initialise()
{
    // A second pass would add every listener twice, and one click would then ask for two tunes.
    if (isInitialised())
        return;
    StandardButton::Initialise();
    ShowInstrument(Tune::Lure);
    _textfield->SetText("0");
    FitLabelToLanguage();
    Log::Info("Music button initalize");

    using Self = MusicButton;
    onSetEnabled.Add(this, [this](StandardButton&, bool) { UpdateInspirationCount(false); });
    onClickDirect.Add(this, &Self::OnClickDirect);
    Messenger::AddPersistentListener<NPlayerChangedSelectedTune, &Self::OnChangedTune>(this);
    Messenger::AddPersistentListener<NInventoryItemUpdate, &Self::OnItemUpdate>(this);
    Messenger::AddPersistentListener<NPlayingInsufficientLevel, &Self::OnInsufficientLevel>(this);
    Messenger::AddPersistentListener<CLevelSave, &Self::Save>(this);
    Messenger::AddPersistentListener<NStartChunkLoaded, &Self::Load>(this);
    Messenger::AddPersistentListener<NFontUpdated, &Self::FitLabelToLanguage>(this);
}

// ---- The instrument ----

void MusicButton::OnClickDirect(StandardButton&)
{
    Log::Info("Music button CLICK");
    // Only asks for the next tune. The picture changes in OnChangedTune, once the choice is
    // announced.
    Messenger::Dispatch(CPlayerSetNextTune{});
}

void MusicButton::OnChangedTune(NPlayerChangedSelectedTune& message)
{
    ShowInstrument(message.tune);
    UpdateInspirationCount(false);
}

void MusicButton::ShowInstrument(Tune tune)
{
    const TuneSettings* settings = TuneSettings::instance();
    const InstrumentData* data = settings ? settings->GetTuneData(tune) : nullptr;
    // Without settings, data or an item the former picture stays.
    if (data && data->item())
        _icon->SetSprite(data->item()->guiData().sprite);
}

void MusicButton::OnInsufficientLevel()
{
    _anim->SetTrigger("InsufficientInspiration");
}

// ---- The level ----

void MusicButton::OnItemUpdate(NInventoryItemUpdate& message)
{
    if (message.itemId && message.itemId->isItemInspiration())
        UpdateInspirationCount(true);
    // Only gains count towards the achievement; giving a masterpiece away takes nothing back.
    if (message.itemId && message.itemId == _masterpieceId && message.numItemsDelta > 0)
        AchievementManager::Increment(AchievementNames::FindAllMasterpieces, message.numItemsDelta);
}

void MusicButton::UpdateInspirationCount(bool doBounce)
{
    const InspirationLevelSettings* settings = InspirationLevelSettings::instance();
    if (!settings)
        return;
    int level = settings->GetInspirationLevel();
    // Levels count from 0 here and from 1 on the screen, so level 7 is the eighth.
    if (level + 1 == 8)
        AchievementManager::SetValue(AchievementNames::ReachInspirationLevel8, 1);
    float progress = settings->GetLevelProgress();
    _textfield->SetText(std::to_string(level + 1));
    // A level that has fallen is not celebrated, but _prevLevel follows it down, so climbing back
    // counts as new. While the fall tween runs the bar is left to it. Otherwise progress 0.05
    // shows as 0.12, 0.95 as 0.88, and exactly 0 as empty.
    if (_prevLevel < level)
        ShowLevelUp(level, progress);
    else if (_moreLevels && !_fallTween) // a little of it is always seen, and a little always missing
        _levelProgress->SetFill(progress > 0 ? std::clamp(progress, 0.12f, 0.88f) : 0);
    _prevLevel = level;
    if (doBounce)
        BounceBar();
}

void MusicButton::ShowLevelUp(int level, float progress)
{
    _anim->SetTrigger("LevelUp");
    Messenger::Dispatch(NPlayingTuneLevelUp{.level = level + 1});
    // An older fall must stop first, or it would go on pulling the bar down from full.
    _fallTween.Kill();
    _levelProgress->SetFill(1);
    // So near to the next level the bar just stays full. With _moreLevels off, progress within the
    // level no longer moves it until Load turns that on again.
    if (progress > 0.8f) {
        _moreLevels = false;
        return;
    }
    UIProgressBar& bar = *_levelProgress;
    // With progress 0.3 the bar stands full for 0.8 seconds, then sinks from 1 to 0.3 in 0.7.
    _fallTween = Tween::Between(&bar, 1.0f, progress, 0.7f, [&bar](float fill) { bar.SetFill(fill); })
                     .SetDelay(0.8f)
                     .OnComplete(this, [this] { // more notes may have come meanwhile
                         _levelProgress->SetFill(InspirationLevelSettings::instance()->GetLevelProgress());
                     });
}

void MusicButton::BounceBar()
{
    Transform& bar = _levelProgress->transform();
    _shakeTween.Kill();
    // A punch that was cut short can leave the bar at an odd scale, and the next one would build
    // on that.
    bar.SetLocalScale({1, 1, bar.localScale().z});
    _shakeTween = Tween::PunchScale(bar, Vector3(0.25f), 0.75f, 5, 0.35f).SetRealTime();
}

/// A script with small letters gets larger ones.
void MusicButton::FitLabelToLanguage()
{
    static constexpr int languageOfSmallLetters = 9;
    float extra = SettingsManager::language() == languageOfSmallLetters ? 10 : 0;
    // Takes off the extra of the last call and adds the new one, so repeated calls don't add up.
    // Size 30 becomes 40 in language 9, stays 40 on a second call (40 + 10 - 10), and returns to
    // 30 in another language.
    _levelLabel->SetSize(_levelLabel->size() + extra - std::exchange(_languageExtra, extra));
}

// ---- Saving ----

void MusicButton::Save()
{
    PersistentDataManager::SetOtherData(SAVE_IDENTIFIER, "",
                                        [this](SaveData& data) { data.SetInt("prevLevel", _prevLevel); });
}

void MusicButton::Load()
{
    // Must come before the update below, which celebrates if the level now is above the saved one.
    _prevLevel = PersistentDataManager::GetOtherData(SAVE_IDENTIFIER).GetInt("prevLevel");
    _moreLevels = true;
    _fallTween.Kill();
    UpdateInspirationCount(false);
}
