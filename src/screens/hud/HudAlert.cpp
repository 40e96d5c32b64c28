#include "screens/hud/HudAlert.h"

#include "core/messages/ParkMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/TuneMessages.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/bubbles/DialoguePanel.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/text/Label.h"
#include "engine/text/Strings.h"
#include "input/prompts/InputLocalisedTextMapping.h"
#include "input/prompts/InstructionSet.h"
#include "input/prompts/PromptPaths.h"
#include "levels/screens/UIController.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "text/localisation/LocalisationSettings.h"
#include "ui/effects/WiggleUI.h"

COMPONENT(HudAlert)
    .needs("title", &HudAlert::_title)
    .needs("text", &HudAlert::_text)
    .needs("canvasgroup", &HudAlert::_canvasgroup)
    .needs("alertElement", &HudAlert::_alertElement)
    .needs("instructionSet", &HudAlert::_instructionSet)
    .needs("inputTextMapping", &HudAlert::_inputTextMapping)
    .field("dataByTune", &HudAlert::_dataByTune)
    .field("lackInspirationId", &HudAlert::_lackInspirationId)
    .field("swapInstrumentId", &HudAlert::_swapInstrumentId)
    .field("lackInstrumentId", &HudAlert::_lackInstrumentId)
    .field("pickSignsId", &HudAlert::_pickSignsId)
    .needs("wiggleLevel", &HudAlert::_wiggleLevel)
    .needs("wiggleInstrument", &HudAlert::_wiggleInstrument)
    .needs("pointLevel", &HudAlert::_pointLevel)
    .needs("pointInstrument", &HudAlert::_pointInstrument)
    .needs("pointSigns", &HudAlert::_pointSigns)
    .field("extraFadeDelay", &HudAlert::_extraFadeDelay)
    .field("minAlertDelay", &HudAlert::_minAlertDelay);

void HudAlert::OnStart()
{
    _alertElement->SetActive(false);
    Messenger::AddPersistentListener<NPlayingWrongTune, &HudAlert::OnWrongTune>(this);
    Messenger::AddPersistentListener<NPlayingInsufficientLevel, &HudAlert::OnInsufficientLevel>(this);
    Messenger::AddPersistentListener<NPopupChangedShowing, &HudAlert::OnPopupChangedShowing>(this);
    Messenger::AddPersistentListener<NParkRulesUpdated, &HudAlert::OnParkRulesUpdated>(this);
    Messenger::AddPersistentListener<NParkPlayerEnter, &HudAlert::OnParkPlayerEnter>(this);
    Messenger::AddPersistentListener<NParkPlayerExit, &HudAlert::OnParkPlayerExit>(this);
    Messenger::AddPersistentListener<NLocalisationChange, &HudAlert::Write>(this);
    if (auto* bubbles = UIController::Find<DialoguePanel>()) {
        bubbles->onShowStartCallback.Add(this, &HudAlert::OnSpeechBegins);
        bubbles->onHideCompleteCallback.Add(this, &HudAlert::OnSpeechEnds);
    }
}

// ---- What it tells ----

static constexpr float forAMoment = 5; // then the music is forgotten; it can be tried again

void HudAlert::OnInsufficientLevel()
{
    Wiggle(*_wiggleLevel);
    Tell(_lackInspirationId, *_pointLevel, forAMoment);
}

void HudAlert::OnWrongTune(NPlayingWrongTune& message)
{
    Wiggle(*_wiggleInstrument);
    for (const InstrumentInfo& each : _dataByTune)
        if (each.tune == message.correctTune)
            return Tell(InventorySaveDataManager::HasItem(each.itemId) ? _swapInstrumentId
                                                                       : _lackInstrumentId,
                        *_pointInstrument, forAMoment);
}

void HudAlert::OnParkRulesUpdated(NParkRulesUpdated& message)
{
    _signCount = message.totalSignsCount;
}

void HudAlert::OnParkPlayerEnter(NParkPlayerEnter& message)
{
    if (!message.shouldTriggerSignsAlert || !message.showSigncounterHud)
        return;
    object().SetActive(true);
    Tell(_pickSignsId, *_pointSigns, INFINITY);
}

void HudAlert::OnParkPlayerExit()
{
    if (!_wanted || _wanted->instructionId != _pickSignsId)
        return;
    MakeWay();
    _wanted.reset();
}

void HudAlert::Tell(int instructionId, SceneObject& place, float patience)
{
    bool isTooSoon = _alertShownTime >= 0 && Time::now() < _alertShownTime + _minAlertDelay;
    if (_isShowing || isTooSoon)
        return; // the one that is up keeps its words
    _wanted = {instructionId, &place, Time::now() + patience};
    TellWanted();
}

void HudAlert::TellWanted()
{
    bool isWorthIt = _wanted && _wanted->latest >= Time::now();
    if (!isWorthIt || _isShowing || _isCardUp || _isSomebodySpeaking)
        return;
    Write();
    _alertElement->transform().SetPosition(_wanted->place->transform().position());
    ShowAlert();
}

/// In the player's language, also when he chooses another one.
void HudAlert::Write()
{
    const NavigationInfo* instruction = _wanted ? _instructionSet->Find(_wanted->instructionId) : nullptr;
    if (!instruction)
        return;
    _title->SetText(instruction->title.text());
    std::string text = _inputTextMapping->GetReplacedText(instruction->description.text(), MobilePath::none);
    _text->SetText(Replaced(text, "<sign count>", std::to_string(_signCount)));
}

// ---- One thing at a time ----

void HudAlert::OnPopupChangedShowing(NPopupChangedShowing& message)
{
    _isCardUp = message.isShowing;
    if (_isCardUp)
        MakeWay();
    else
        TellWanted();
}

void HudAlert::OnSpeechBegins(RootPanel&)
{
    _isSomebodySpeaking = true;
    MakeWay();
}

void HudAlert::OnSpeechEnds(RootPanel&)
{
    _isSomebodySpeaking = false;
    TellWanted();
}

void HudAlert::MakeWay()
{
    constexpr float readingTime = 5;
    if (!_isShowing)
        return;
    if (Time::now() > _alertShownTime + readingTime)
        _wanted.reset();
    else
        _alertShownTime = -1; // it comes once more
    _scaleTween.Kill();
    _delayTween.Kill();
    HideAlert();
}

// ---- Coming and going ----

void HudAlert::ShowAlert()
{
    _alertShownTime = Time::now();
    _isShowing = true;
    _fadeTween.Kill();
    _canvasgroup->SetAlpha(0);
    _alertElement->transform().SetLocalScale({0.1f, 1, 1});
    _scaleTween = Tween::Scale(_alertElement->transform(), Vector3(1), 0.3f, Tween::X)
                      .SetEase(Ease::OutBack, 1.5f)
                      .SetDelay(1)
                      .OnStart(this,
                               [this] {
                                   _alertElement->SetActive(true);
                                   _fadeTween = Tween::Fade(*_canvasgroup, 1, 0.2f);
                               })
                      .OnComplete(this, [this] {
                          _delayTween = Tween::Call(this, ReadingTime(), &HudAlert::OnRead).SetRealTime();
                      });
}

float HudAlert::ReadingTime() const
{
    const DialogueMasterSettings* speech = DialogueMasterSettings::instance();
    if (!speech)
        return _extraFadeDelay;
    int linesToo = std::max(0, _text->lineCount() - 2);
    return _extraFadeDelay + speech->baseSpeechBubbleDelay() + speech->extraDelay() +
           speech->delayPerExtraLine() * float(linesToo);
}

void HudAlert::OnRead()
{
    _wanted.reset();
    HideAlert();
}

void HudAlert::HideAlert()
{
    _isShowing = false;
    _fadeTween = Tween::Fade(*_canvasgroup, 0, 0.5f).OnComplete(this, [this] {
        _alertElement->SetActive(false);
        _isWiggling = false;
    });
}

/// Once for each bubble; one after the other while none comes.
void HudAlert::Wiggle(WiggleUI& thing)
{
    bool hasWiggled = std::exchange(_isWiggling, true) && _isShowing;
    if (!hasWiggled && !Tween::AnyOf(thing.transform()))
        thing.WiggleMe(thing.transform(), 0.2f);
}
