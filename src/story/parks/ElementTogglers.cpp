#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/StoryMessages.h"
#include "engine/object/Describe.h"
#include "progress/parks/ParkReference.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "progress/quests/TaskCompletion.h"
#include "scripting/Leaving.h"

// Show or hide their own object by what the hero has completed. Code never asks for these, so they have no header.

/// Without parks it is always shown.
struct ShownByParks : Component {
    /// `completed` is the park that is being completed just now; the save doesn't know it yet.
    void CheckStatus(const std::string& completed)
    {
        bool isAllComplete =
            std::all_of(_parkReferences.begin(), _parkReferences.end(), [&](const ParkReference* park) {
                return (park && !completed.empty() && park->parkId() == completed) ||
                       ParkManager::GetParkStatus(park) == ParkStatus::Complete;
            });
        object().SetActive(_parkReferences.empty() || isAllComplete == _isShowingIfParkComplete);
    }

    void OnParkStatusChanged(NParkStatusChanged& message)
    {
        if (message.status == ParkStatus::Complete)
            CheckStatus(message.id);
    }

    std::vector<Ref<ParkReference>> _parkReferences;
    bool _isShowingIfParkComplete = false; // else while they are not all complete

    static constexpr auto describe = [](auto& type) {
        type.field("parkReferences", &ShownByParks::_parkReferences)
            .field("isShowingIfParkComplete", &ShownByParks::_isShowingIfParkComplete);
    };
};

/// For what stands in a level.
struct ParkElementToggler : ShownByParks, ICriticalAwake {
    void CriticalAwake() override
    {
        CheckStatus("");
        Messenger::AddListener<NParkStatusChanged, &ParkElementToggler::OnParkStatusChanged>(this);
    }
};

COMPONENT(ParkElementToggler).with(ShownByParks::describe);

/// For what belongs to a screen, and stays from level to level.
struct GUIParkElementToggler : ShownByParks {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<NParkStatusChanged, &GUIParkElementToggler::OnStatusChanged>(this);
    }

    void OnEnable() override { CheckStatus(_justCompleted); }

    void OnStatusChanged(NParkStatusChanged& message)
    {
        _justCompleted = message.status == ParkStatus::Complete ? message.id : "";
        OnParkStatusChanged(message); // which may enable it
        _justCompleted.clear();
    }

    std::string _justCompleted;
};

COMPONENT(GUIParkElementToggler).with(ShownByParks::describe);

/// Without tasks it is always shown.
struct QuestElementToggler : Component, ICriticalAwake {
    void CriticalAwake() override
    {
        CheckStatus(false);
        Messenger::AddListener<NQuestTaskStatusChanged, &QuestElementToggler::OnQuestTaskStatusChanged>(this);
    }

    void OnQuestTaskStatusChanged() { CheckStatus(true); }

    void CheckStatus(bool animate)
    {
        bool isAllComplete = std::all_of(_questTaskReferences.begin(), _questTaskReferences.end(), IsDone);
        SetState(_questTaskReferences.empty() || isAllComplete == _isShowingIfQuestTasksComplete, animate);
    }

    void SetState(bool state, bool animate)
    {
        _leaving.SetThere(object(), state, !animate);
        if (state && animate) // its sound may be below it
            AudioUtils::PlaySound(_appearSound);
    }

    std::vector<QuestAndTaskReference> _questTaskReferences;
    bool _isShowingIfQuestTasksComplete = false; // else while they are not all completed
    Ref<SoundEventEmitter> _appearSound;
    Leaving _leaving;
};

COMPONENT(QuestElementToggler)
    .field("questTaskReferences", &QuestElementToggler::_questTaskReferences)
    .field("isShowingIfQuestTasksComplete", &QuestElementToggler::_isShowingIfQuestTasksComplete)
    .field("appearSound", &QuestElementToggler::_appearSound);
