#include "screens/popups/PopupController.h"

#include "core/events/BlockingEventsManager.h"
#include "core/levels/LevelStart.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/messages/TuneMessages.h"
#include "core/save/Owed.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/LevelManager.h"
#include "levels/screens/UIController.h"
#include "platform/BasePlatformSDK.h"
#include "platform/Platform.h"
#include "progress/achievements/AchievementManager.h"
#include "progress/inventory/ItemId.h"
#include "progress/quests/QuestSettings.h"
#include "screens/popups/InstructionsPopup.h"
#include "screens/popups/ItemPopups.h"
#include "screens/popups/PopupInstance.h"
#include "screens/popups/QuestPopups.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(PopupController)
    .field("receiveItemPopup", &PopupController::_receiveItemPopup)
    .field("instructionsPopup", &PopupController::_instructionsPopup)
    .field("questPopup", &PopupController::_questPopup)
    .field("questCompletePopup", &PopupController::_questCompletePopup)
    .field("questTaskUnlockedPopup", &PopupController::_questTaskUnlockedPopup)
    .field("questTaskCompletedPopup", &PopupController::_questTaskCompletedPopup)
    .field("instrumentLevelupPopup", &PopupController::_instrumentLevelupPopup)
    .field("achievementPopup", &PopupController::_achievementPopup)
    .field("canCloseDelayTime", &PopupController::_canCloseDelayTime)
    .field("automaticClosePopup", &PopupController::_automaticClosePopup)
    .field("popupDisplayTime", &PopupController::_popupDisplayTime);

BasePopup* PopupController::GetPopup(PopupType popup) const
{
    BasePopup* const popups[] = {_receiveItemPopup,       _instructionsPopup,      _questPopup,
                                 _questCompletePopup,     _questTaskUnlockedPopup, _questTaskCompletedPopup,
                                 _instrumentLevelupPopup, _achievementPopup};
    return size_t(popup) < std::size(popups) ? popups[size_t(popup)] : nullptr;
}

/// What `Owed` calls the cards of each type.
static constexpr const char* owedCards[] = {"items", "cards",      "quests", "quests done",
                                            "tasks", "tasks done", "levels", "achievements"};

bool PopupController::ShowPopup(PopupType type, const std::string& additionalData, bool stopPlayerInput,
                                Delegate<> onPopupComplete)
{
    BasePopup* popup = GetPopup(type);
    if (!popup)
        return false;
    auto settle = [kind = owedCards[size_t(type)], additionalData] { Owed::Settle(kind, additionalData); };
    auto onGone = [settle, onPopupComplete = std::move(onPopupComplete)](bool isRead) {
        if (isRead)
            settle();
        onPopupComplete();
    };
    popup->stopPlayerInput = stopPlayerInput;
    PopupTimes times{.canCloseDelayTime = _canCloseDelayTime};
    if (_automaticClosePopup)
        times.popupDisplayTime = _popupDisplayTime;
    bool isShown = PopupInstance::Show(*popup, additionalData, times, {nullptr, onGone});
    if (!isShown)
        settle(); // it is no news any more
    return isShown;
}

void PopupController::HidePopup(PopupType type)
{
    if (BasePopup* popup = GetPopup(type))
        popup->HideForced();
}

/// They make way for songs, the book and all other menus, and are there again after them.
void PopupController::OnUpdate()
{
    constexpr float fadeTime = 0.2f;
    auto* all = Get<CanvasGroup>();
    bool isHidden = UIController::hasInstance() && (UIController::instance()->isMenuStillOpen() ||
                                                    UIController::instance()->isShowingSong());
    if (all && all->alpha() != (isHidden ? 0 : 1))
        all->SetAlpha(Math::MoveTowards(all->alpha(), isHidden ? 0 : 1, Time::realDelta() / fadeTime));
    _height = Math::MoveTowards(_height, ShownHeight(), Time::realDelta());
}

float PopupController::ShownHeight() const
{
    const RectTransform& screen = RectTransform::Of(object());
    float height = 0;
    for (int type = 0; BasePopup* popup = GetPopup(PopupType(type)); ++type)
        if (StandardButton* card = popup->isShowing() ? popup->btnCloseContent() : nullptr) {
            float lowerEdge = RectTransform::Of(card->object()).worldCorners()[0].y;
            Vector3 below = screen.worldCorners()[0], above = screen.worldCorners()[1];
            height = std::max(height, (above.y - lowerEdge) / std::max(above.y - below.y, 1.0f));
        }
    return height;
}

void PopupController::OnGetCoveredEdges(QCoveredEdges& query)
{
    query.top = std::max(query.top, _height);
}

// ---- What is worth a popup ----

using Queue = BlockingEventsManager;

/// On record until he has had time to read it.
static void Promise(PopupType type, const std::string& data, bool isImportant, bool stopPlayerInput = false)
{
    Owed::Add(owedCards[size_t(type)], data);
    auto queue = isImportant ? Queue::QueueImportantPopup : Queue::QueueInsignificantPopup;
    queue(type, data, stopPlayerInput);
}

void PopupController::OnCreate()
{
    using Self = PopupController;
    Messenger::AddPersistentListener<QCoveredEdges, &Self::OnGetCoveredEdges>(this);
    Messenger::AddPersistentListener<NInventoryItemUpdate, &Self::OnInventoryItemUpdate>(this);
    Messenger::AddPersistentListener<CTriggerOpenInstructionPopup, &Self::OnOpenInstruction>(this);
    Messenger::AddPersistentListener<CLoadLevel, &Self::OnLoadLevel>(this);
    Messenger::AddPersistentListener<NLevelReady, &Self::ShowOwedCards>(this);
    Messenger::AddPersistentListener<NQuestUnlocked, &Self::OnQuestUnlocked>(this);
    Messenger::AddPersistentListener<NQuestComplete, &Self::OnQuestComplete>(this);
    Messenger::AddPersistentListener<NQuestTaskStatusChanged, &Self::OnQuestTaskChanged>(this);
    Messenger::AddPersistentListener<NPlayingTuneLevelUp, &Self::OnTuneLevelUp>(this);
    Messenger::AddPersistentListener<NAchievementGifted, &Self::OnAchievementGifted>(this);
}

void PopupController::OnInventoryItemUpdate(NInventoryItemUpdate& message)
{
    if (!LevelManager::isReady() || message.numItemsDelta <= 0 || !message.itemId ||
        !message.itemId->inventoryData().showGetItemPopup)
        return;
    Promise(PopupType::ReceiveItemPopup, message.itemId->name() + ",0",
            message.itemId->inventoryData().importantPopup);
}

void PopupController::OnOpenInstruction(CTriggerOpenInstructionPopup& message)
{
    Promise(PopupType::InstructionsPopup, message.optionalValue, true, message.stopPlayerInput);
}

void PopupController::OnLoadLevel(CLoadLevel& request)
{
    _isLoadingGame = request.isFromSave;
}

/// Those that he had no time to see before he left. Behind a door he is still told how things are done, but not what
/// has just happened.
void PopupController::ShowOwedCards()
{
    bool hasReturned = std::exchange(_isLoadingGame, false);
    for (size_t type = 0; type < std::size(owedCards); ++type)
        for (const std::string& card : Owed::All(owedCards[type]))
            if (hasReturned || PopupType(type) == PopupType::InstructionsPopup)
                Queue::QueueImportantPopup(PopupType(type), card, false);
}

void PopupController::OnQuestUnlocked(NQuestUnlocked& message)
{
    if (!message.blockPopup && message.quest->showQuestBeginPopup)
        Promise(PopupType::QuestPopup, message.quest->guid(), true);
}

void PopupController::OnQuestComplete(NQuestComplete& message)
{
    if (!message.blockPopup && message.quest->showQuestCompletePopup)
        Promise(PopupType::QuestCompletePopup, message.quest->guid(), true);
}

void PopupController::OnQuestTaskChanged(NQuestTaskStatusChanged& message)
{
    const QuestTaskData* task = message.quest->TryGetTask(message.taskGuid);
    if (!task)
        return;
    std::string data = message.quest->guid() + "," + task->guid();
    if (message.taskStatus == QuestTaskStatus::Unlocked && task->showTaskUnlockPopup)
        Promise(PopupType::QuestTaskUnlockPopup, data, false);
    if (message.taskStatus == QuestTaskStatus::Completed && task->showTaskCompletePopup)
        Promise(PopupType::QuestTaskCompletedPopup, data, false);
}

void PopupController::OnTuneLevelUp(NPlayingTuneLevelUp& message)
{
    if (LevelManager::isReady())
        Promise(PopupType::InstrumentLevelupPopup, std::to_string(message.level), true);
}

/// Whoever is signed in where the platform has achievements hears of them from there.
void PopupController::OnAchievementGifted(NAchievementGifted& message)
{
    BasePlatformSDK* platform = Platform::SDK();
    bool isToldElsewhere = platform && platform->AreFeaturesSupported(PlatformFeature::Achievements) &&
                           platform->user() && platform->user()->Authenticated();
    if (!isToldElsewhere)
        Promise(PopupType::AchievementPopup, AchievementNames::Id(message.achievement->title), true);
}
