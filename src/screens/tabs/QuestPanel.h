#pragma once

#include "core/utils/ObjectPool.h"
#include "engine/event/Listening.h"
#include "engine/tween/TweenSlot.h"
#include "screens/tabs/TabBasePanel.h"

#include <optional>

class BtnFlourishToggler;
class Image;
class Label;
class MainQuestsSettings;
class QuestMasterSettings;
class QuestSettings;
class QuestSlot;
class QuestTaskInfo;
class ScrollByNavigate;
class ScrollView;
class Sprite;

/// The quest log: a list of the quests under way, or of those that are done, and what there is to know of one of them.
/// Those of the main story come first.
class QuestPanel : public TabBasePanel {
public:
    /// The quest with which the log opens next, in place of the first one.
    void PreSetQuestInfo(const std::string& questId) { _currentQuestId = questId; }

    void Initialise() override;

protected:
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideStart() override;
    void OnHideComplete() override;
    void OnClickClose(StandardButton& button) override;

private:
    friend struct Description<QuestPanel>;

    void Listen();

    // ---- The list ----

    void FillLog(bool showCompleted, bool updateShownQuest);
    std::vector<QuestSettings*> QuestsToList() const;
    void ConnectSlots();
    void OnSlotSelected(QuestSlot& slot);
    void OnSlotDeselected(QuestSlot& slot);
    void OnSlotClicked(QuestSlot& slot);

    // ---- The quest ----

    void SetText(const std::string& questId);
    void ShowTasks(const QuestSettings& quest);
    void ScrollToWhatIsOpen();
    void ShowDetails(bool areShown);
    void UpdateShowOnMap();
    void UnderlineShowOnMap(bool isSelected);
    void OnClickShowOnMap(StandardButton&);
    Sprite* GetIcon(const QuestSettings& quest) const;

    // ---- Its two tabs ----

    void OnSubTabSelected(Transform& tab);
    void DeFlourishSubTabs();

    Ref<ScrollView> _scrollQuests;
    Ref<QuestSlot> _questSlotTemplate;
    Ref<QuestTaskInfo> _questTaskSlotTemplate;
    Ref<SceneObject> _objectives; // their heading
    Ref<ScrollView> _scrollTasks;
    Ref<SceneObject> _selectedDescriptionObj; // all about one quest
    Ref<SceneObject> _selectedDescriptionBg;  // in its place when there is none
    Ref<QuestMasterSettings> _questMasterSettings;
    Ref<MainQuestsSettings> _mainQuestsSettings;
    Ref<Sprite> _mainQuestSprite;
    Ref<Sprite> _sideQuestSprite;
    Ref<Image> _icon;
    Ref<Label> _title;
    Ref<Label> _description;
    Ref<StandardButton> _subTabQuests;
    Ref<StandardButton> _subTabCompleted;
    Ref<StandardButton> _showOnMap; // there while the map has something for the quest
    Ref<SceneObject> _underlineShowOnMap;

    std::optional<ObjectPool<QuestSlot>> _questSlotPool;
    std::optional<ObjectPool<QuestTaskInfo>> _taskPool;
    std::string _currentQuestId; // none when empty
    Ref<QuestTaskInfo> _lastOpenTask;
    bool _showCompleted = false;
    Ref<QuestSlot> _currentSlot; // the one that was selected last
    bool _isCloseTriggered = false;
    TweenSlot _slotTween;
    Listening _whileShown;
};
