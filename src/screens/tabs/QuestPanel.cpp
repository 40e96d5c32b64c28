/*
 * Shows the quest log: pooled slots list the active or the completed quests, and the details of
 * one chosen quest stand beside them. FillLog() rebuilds the list, links the slots for navigation
 * and hands an id to SetText(), which fills title, tasks and map button. Selecting a slot or a
 * sub-tab comes back into these two methods, so _currentQuestId and _showCompleted are the state
 * they share. Initialise() must have built the pools before any of this runs. Input is heard only
 * from OnShowComplete() until OnHideStart().
 */
#include "screens/tabs/QuestPanel.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/canvas/layout/Layout.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "screens/tabs/MainTabs.h"
#include "screens/tabs/QuestRows.h"
#include "screens/tabs/map/MapPanel.h"
#include "ui/buttons/BtnFlourishToggler.h"
#include "ui/buttons/StandardButton.h"
#include "ui/layout/ScrollByNavigate.h"
#include "ui/widgets/SelectableNotifying.h"

#include <climits>

// What is listed with needs is dereferenced below without a check. The map button and its
// underline are plain fields, and each use of them tests for null first.
COMPONENT(QuestPanel)
    .base<TabBasePanel>()
    .needs("scrollQuests", &QuestPanel::_scrollQuests)
    .needs("questSlotTemplate", &QuestPanel::_questSlotTemplate)
    .needs("questTaskSlotTemplate", &QuestPanel::_questTaskSlotTemplate)
    .needs("objectives", &QuestPanel::_objectives)
    .needs("scrollTasks", &QuestPanel::_scrollTasks)
    .needs("selectedDescriptionObj", &QuestPanel::_selectedDescriptionObj)
    .needs("selectedDescriptionBg", &QuestPanel::_selectedDescriptionBg)
    .needs("questMasterSettings", &QuestPanel::_questMasterSettings)
    .needs("mainQuestsSettings", &QuestPanel::_mainQuestsSettings)
    .field("mainQuestSprite", &QuestPanel::_mainQuestSprite)
    .field("sideQuestSprite", &QuestPanel::_sideQuestSprite)
    .needs("icon", &QuestPanel::_icon)
    .needs("title", &QuestPanel::_title)
    .needs("description", &QuestPanel::_description)
    .needs("subTabQuests", &QuestPanel::_subTabQuests)
    .needs("subTabCompleted", &QuestPanel::_subTabCompleted)
    .field("showOnMap", &QuestPanel::_showOnMap)
    .field("underlineShowOnMap", &QuestPanel::_underlineShowOnMap);

// Adds the toggler when the tab has none, so callers get a reference and need no null check.
static BtnFlourishToggler& FlourishOf(const StandardButton& tab)
{
    auto* flourish = tab.Get<BtnFlourishToggler>();
    return flourish ? *flourish : tab.object().Add<BtnFlourishToggler>();
}

// ---- Showing and hiding ----

void QuestPanel::Initialise()
{
    // A second run would replace the pools while their slots are in use.
    if (isInitialised())
        return;
    TabBasePanel::Initialise();
    ShowDetails(false);
    _questSlotPool.emplace(_scrollQuests->content()->object(), *_questSlotTemplate, 20);
    // The handlers are hooked up before Fill(), so that the slots it creates get them too. A slot
    // is wired once when it is made, not each time it is spawned.
    _questSlotPool->OnInstantiated.Add(this, [this](QuestSlot& slot) {
        slot.onSelected.Add(this, &QuestPanel::OnSlotSelected);
        slot.onDeselected.Add(this, &QuestPanel::OnSlotDeselected);
        slot.onClicked.Add(this, &QuestPanel::OnSlotClicked);
    });
    _questSlotPool->Fill();
    _taskPool.emplace(_scrollTasks->content()->object(), *_questTaskSlotTemplate, 9);
    _taskPool->Fill();
}

void QuestPanel::OnShowStart()
{
    // The log opens on the active quests, whichever sub-tab was open before. Passing false for the
    // second argument keeps an id from PreSetQuestInfo(). DeFlourishSubTabs() has to follow,
    // because it reads the _showCompleted that is set here.
    FillLog(false, false);
    DeFlourishSubTabs();
    TabBasePanel::OnShowStart();
}

void QuestPanel::OnShowComplete()
{
    TabBasePanel::OnShowComplete();
    Messenger::Dispatch(NLastPanelOpen{.panel = this});
    // From here on one close is accepted again; OnClickClose() ignores further clicks until the
    // next showing.
    _isCloseTriggered = false;
    Listen();
    if (mainTabs())
        mainTabs()->SetTabSelected(*this);
    // FillLog() did this at the start of showing; doing it again also renews the scroll position
    // and the state of the map button.
    if (!_currentQuestId.empty())
        SetText(_currentQuestId);
}

void QuestPanel::Listen()
{
    _whileShown.End(); // it may be shown again without having hidden
    for (StandardButton* tab : {_subTabQuests.get(), _subTabCompleted.get()})
        if (auto* selectable = tab->Get<SelectableNotifying>())
            _whileShown.To(selectable->onSelected, this, &QuestPanel::OnSubTabSelected);
    if (_btnClose)
        _whileShown.To(_btnClose->onClickDirect, this, &QuestPanel::OnClickClose);
    if (_showOnMap) {
        _whileShown.To(_showOnMap->onClickDirect, this, &QuestPanel::OnClickShowOnMap);
        if (auto* selectable = _showOnMap->Get<SelectableNotifying>()) {
            _whileShown.To(selectable->onSelected, this, [this](Transform&) { UnderlineShowOnMap(true); });
            _whileShown.To(selectable->onDeselected, this, [this](Transform&) { UnderlineShowOnMap(false); });
        }
    }
    _whileShown.To<NMainTabSelected, &QuestPanel::DeFlourishSubTabs>(this);
}

void QuestPanel::OnHideStart()
{
    TabBasePanel::OnHideStart();
    _whileShown.End();
    // Slots become usable again in FillLog(), which enables each one it spawns.
    for (const Ref<QuestSlot>& slot : _questSlotPool->actives())
        slot->SetInteractable(false);
}

void QuestPanel::OnHideComplete()
{
    TabBasePanel::OnHideComplete();
    ShowDetails(false);
    // Without this the next showing would open on the old quest instead of the first in the list.
    // A preset id must therefore be set after hiding is complete.
    _currentQuestId = "";
}

void QuestPanel::OnClickClose(StandardButton&)
{
    // The exchange returns the former value, so only the first click gets through.
    if (!std::exchange(_isCloseTriggered, true))
        UIController::instance()->OnCancel(false);
}

// ---- The list ----

void QuestPanel::FillLog(bool showCompleted, bool updateShownQuest)
{
    _showCompleted = showCompleted;
    // The tween may still be scaling a slot that Reset() is about to take back, so it is ended
    // first.
    _slotTween.Finish();
    _questSlotPool->Reset();
    for (QuestSettings* quest : QuestsToList()) {
        QuestSlot& slot = _questSlotPool->Spawn();
        // Moves the slot behind its siblings. Reused slots would otherwise keep their old places
        // and the rows would not follow the order of QuestsToList().
        slot.object().SetSiblingIndex(INT_MAX);
        slot.UpdateContent(*quest, GetIcon(*quest));
        slot.SetInteractable(true);
        slot.selectable().SetAsFaded();
    }
    // Needs the finished list, since each slot is linked to its neighbours.
    ConnectSlots();
    if (auto* scroller = _scrollQuests->Get<ScrollByNavigate>())
        scroller->AddListeners();

    const auto& slots = _questSlotPool->actives();
    // A known id survives unless the caller asks for a new choice. It need not be in this list:
    // SetText() looks it up among all quests, and then no slot is marked.
    if (_currentQuestId.empty() || updateShownQuest)
        _currentQuestId = slots.empty() ? "" : slots.front()->questId();
    ShowDetails(false);
    if (!_currentQuestId.empty())
        SetText(_currentQuestId);
}

/// Those of the main story in the order of their settings, then the others in that of their beginning.
std::vector<QuestSettings*> QuestPanel::QuestsToList() const
{
    std::vector<QuestSettings*> quests;
    for (const std::string& guid : _showCompleted ? QuestSaveDataManager::GetCompletedQuestGuids()
                                                  : QuestSaveDataManager::GetActiveQuestGuids())
        if (QuestSettings* quest = _questMasterSettings->TryGetQuest(guid); quest && quest->showInQuestLog)
            quests.push_back(quest);
    const auto& mainQuests = _mainQuestsSettings->mainQuestSettings();
    // Quests outside the main story all get end(), so they compare as equal and the stable sort
    // keeps them in their incoming order. With main quests A, B, C and incoming X, C, Y, A the
    // result is A, C, X, Y.
    auto placeOf = [&](QuestSettings* quest) {
        return std::find(mainQuests.begin(), mainQuests.end(), quest);
    };
    std::stable_sort(quests.begin(), quests.end(),
                     [&](QuestSettings* a, QuestSettings* b) { return placeOf(a) < placeOf(b); });
    return quests;
}

// Changes the way down only; the other directions are read and written back as they were.
static void LeadDown(Selectable& from, Selectable* to)
{
    Navigation navigation = from.navigation();
    navigation.down = to;
    from.SetNavigation(navigation);
}

/// Up and down lead through the list, to the sides to the tabs above it.
void QuestPanel::ConnectSlots()
{
    CustomSelectable &quests = _subTabQuests->selectable(), &completed = _subTabCompleted->selectable();
    CustomSelectable& open = _showCompleted ? completed : quests;
    const auto& slots = _questSlotPool->actives();
    // With three slots, the second leads up to the first and down to the third. The first leads up
    // to the open sub-tab, and the third has nothing below it.
    for (size_t i = 0; i < slots.size(); ++i)
        slots[i]->selectable().SetNavigation({
            .mode = Navigation::Mode::Explicit,
            .left = &quests,
            .right = &completed,
            .up = i > 0 ? &slots[i - 1]->selectable() : &open,
            .down = i + 1 < slots.size() ? &slots[i + 1]->selectable() : nullptr,
        });
    // An empty list clears the link, which would otherwise still point to a slot that went back to
    // the pool.
    LeadDown(open, slots.empty() ? nullptr : &slots.front()->selectable());
    if (_initialSelectable)
        LeadDown(*_initialSelectable, &open);
}

void QuestPanel::OnSlotSelected(QuestSlot& slot)
{
    // Merely moving onto a slot shows its quest; no click is needed.
    SetText(slot.questId());
    // Ending the former tween first keeps a new one from starting at a half-enlarged width. The
    // two loops go out to 1.1 and back, in real time.
    _slotTween.Finish();
    _slotTween =
        Tween::Scale(slot.transform(), Vector3(1.1f), 0.1f, Tween::X).SetLoops(2, true).SetRealTime();
    if (mainTabs())
        mainTabs()->SetOnlyOneInteractable(*this);
}

void QuestPanel::OnSlotDeselected(QuestSlot&)
{
    if (mainTabs())
        mainTabs()->ResetInteractable();
}

void QuestPanel::OnSlotClicked(QuestSlot&)
{
    // Leads on to the map button if the shown quest has one; otherwise a click has no further
    // effect here.
    if (_showOnMap && _showOnMap->object().activeInHierarchy())
        _showOnMap->selectable().Select();
}

// ---- The quest ----

void QuestPanel::SetText(const std::string& questId)
{
    const QuestSettings* quest = _questMasterSettings->TryGetQuest(questId);
    // An unknown id leaves the placeholder showing and _currentQuestId unchanged.
    ShowDetails(quest);
    if (!quest)
        return;
    // Some callers pass _currentQuestId itself; assigning a string to itself is harmless.
    _currentQuestId = questId;
    _title->SetText(quest->GetTitleText());
    _description->SetText(quest->GetDescriptionText());
    _icon->SetSprite(GetIcon(*quest));
    // The order matters: scrolling needs the new rows and the _lastOpenTask that ShowTasks()
    // finds.
    ShowTasks(*quest);
    ScrollToWhatIsOpen();
    for (const Ref<QuestSlot>& slot : _questSlotPool->actives())
        slot->selectable().SetAsFaded(slot->questId() == questId ? 1 : -1);
    UpdateShowOnMap();
}

void QuestPanel::ShowTasks(const QuestSettings& quest)
{
    _taskPool->Reset();
    // The old row has just gone back to the pool and must not be scrolled to.
    _lastOpenTask = nullptr;
    bool hasAny = false;
    for (const QuestTaskData& task : quest.tasks) {
        if (!task.showInQuestLog)
            continue;
        // Set before the status is looked at, so the heading also appears when all listed tasks
        // are still to come and no row is made.
        hasAny = true;
        QuestTaskStatus status = QuestSaveDataManager::GetQuestTaskStatus(quest, task);
        if (status != QuestTaskStatus::Unlocked && status != QuestTaskStatus::Completed)
            continue; // still to come
        QuestTaskInfo& row = _taskPool->Spawn();
        row.object().SetSiblingIndex(INT_MAX);
        row.SetData(quest, task, status);
        // Later rows overwrite earlier ones. For completed, unlocked, unlocked it ends on the
        // third.
        if (status == QuestTaskStatus::Unlocked)
            _lastOpenTask = &row;
    }
    _objectives->SetActive(hasAny);
}

/// In a long quest that is below all that was done already.
void QuestPanel::ScrollToWhatIsOpen()
{
    // The rows were only just spawned, so the layout is brought up to date before its sizes are
    // read.
    Layout::RebuildNow(RectTransform::Of(*_selectedDescriptionObj));
    float window = _scrollTasks->viewport()->size().y, hidden = _scrollTasks->content()->size().y - window;
    // Position 1 is the top. It is used when no task is open or everything fits, which also avoids
    // dividing by zero below.
    if (!_lastOpenTask || hidden <= 0)
        return _scrollTasks->SetVerticalNormalizedPosition(1);
    RectTransform& row = RectTransform::Of(_lastOpenTask->object());
    // Distance from the top of the content to the lower edge of the row, as y falls downwards. At
    // y -300 with a rect starting at -20 it is 320. With a window of 200 and 300 hidden, (320 -
    // 200) / 300 = 0.4, so the position becomes 0.6 and the row ends at the window's lower edge. A
    // row already within the first window clamps to the top.
    float bottom = -row.transform().localPosition().y - row.rect().y;
    _scrollTasks->SetVerticalNormalizedPosition(1 - Math::Clamp01((bottom - window) / hidden));
}

void QuestPanel::ShowDetails(bool areShown)
{
    _selectedDescriptionObj->SetActive(areShown);
    // Exactly one of the two is active at a time.
    _selectedDescriptionBg->SetActive(!areShown);
}

Sprite* QuestPanel::GetIcon(const QuestSettings& quest) const
{
    return _mainQuestsSettings->Has(quest) ? _mainQuestSprite : _sideQuestSprite;
}

// ---- On to the map ----

void QuestPanel::UpdateShowOnMap()
{
    if (!_showOnMap)
        return;
    const auto* map = UIController::Find<MapPanel>();
    // Completed quests never offer the map, and neither does a quest for which the map has
    // nothing.
    bool isThere = !_showCompleted && UIController::canShowMap() && map && map->IsQuestOnMap(_currentQuestId);
    _showOnMap->object().SetActive(isThere);
    CustomSelectable& button = _showOnMap->selectable();
    for (const Ref<QuestSlot>& slot : _questSlotPool->actives()) {
        Navigation navigation = slot->selectable().navigation();
        // Replaces the way right that ConnectSlots() set, so this must run after it. Without the
        // map button the way leads to the completed tab again.
        navigation.right = isThere ? &button : &_subTabCompleted->selectable();
        slot->selectable().SetNavigation(navigation);
        // Left from the button returns to the slot of the quest it belongs to.
        if (slot->questId() == _currentQuestId)
            button.SetNavigation({.mode = Navigation::Mode::Explicit, .left = &slot->selectable()});
    }
}

void QuestPanel::UnderlineShowOnMap(bool isSelected)
{
    if (_underlineShowOnMap)
        _underlineShowOnMap->SetActive(isSelected);
    if (isSelected)
        Messenger::Dispatch(NButtonSelected{});
}

void QuestPanel::OnClickShowOnMap(StandardButton&)
{
    auto* map = UIController::Find<MapPanel>();
    if (_currentQuestId.empty() || !map || !mainTabs())
        return;
    // The map is told of the quest before it opens, so that it is known by the time the tab
    // changes.
    map->PrepMarkerBounce(_currentQuestId);
    mainTabs()->OpenMap();
}

// ---- Its two tabs ----

void QuestPanel::OnSubTabSelected(Transform& tab)
{
    // Read before the loop below changes the toggles. It tells a move between the two tabs, which
    // plays the underline tween, from an arrival from elsewhere, which does not.
    bool wasAtTabs = FlourishOf(*_subTabQuests).isToggled() || FlourishOf(*_subTabCompleted).isToggled();
    for (StandardButton* each : {_subTabQuests.get(), _subTabCompleted.get()}) {
        if (wasAtTabs)
            FlourishOf(*each).UnderlineTween();
        FlourishOf(*each).ToggleFlourish(&each->transform() == &tab, 0.2f, false, true);
    }
    Messenger::Dispatch(NSubTabSelected{});
    // Selecting is enough to refill the list. The details then jump to its first quest, even if
    // the tab was already the open one.
    FillLog(&tab == &_subTabCompleted->transform(), true);
}

/// The player is elsewhere; which of them is open stays legible.
void QuestPanel::DeFlourishSubTabs()
{
    // With both toggles off, the next OnSubTabSelected() counts as an arrival from elsewhere. The
    // label of the open tab is set afterwards, so that the loop does not have the last word on it.
    for (StandardButton* each : {_subTabQuests.get(), _subTabCompleted.get()})
        FlourishOf(*each).ToggleFlourish(false, 0.5f, false, true);
    StandardButton& open = _showCompleted ? *_subTabCompleted : *_subTabQuests;
    FlourishOf(open).SetLabelAlpha(1, 0.5f, true);
}
