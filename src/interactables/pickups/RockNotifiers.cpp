/*
 * Two components turn messages about the hero into change events. RockInWaterNotifier looks at a
 * rock shortly after it is put down and is satisfied from the first one found in water.
 * JumpOnRockTutorialNotifier counts what is put down and fires at every third, until a jump with a
 * rock as its moving platform silences it through a flag in the save.
 */
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"
#include "interactables/pickups/RockPickupable.h"
#include "movement/navigation/MovingPlatform.h"

// What the hero does with rocks, told to whatever follows a change. Code never asks for these components, so they have
// no header.

/// He has put one into the water.
struct RockInWaterNotifier : Component, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return _triggerd; }
    Event<>& onChanged() override { return _onChanged; }

    void OnStart() override
    {
        Messenger::AddListener<NPlayerIsPuttingDown, &RockInWaterNotifier::OnPutDown>(this);
    }

    void OnPutDown(NPlayerIsPuttingDown& message)
    {
        auto* rock = dynamic_cast<RockPickupable*>(message.pickup);
        if (rock && isActiveAndEnabled())
            _waitRoutine.Start(this, LookAt(rock));
    }

    Routine LookAt(Ref<RockPickupable> rock)
    {
        // A rock finds out what it lies on in its OnDrop, which may come later than this message,
        // so the answer is asked for after a second. By then the rock may be gone, hence the check
        // of the Ref.
        co_await Seconds{1};
        if (!rock || !rock->isInWater())
            co_return;
        // Set before the event, because a listener may ask isSatisfied right away. Nothing here
        // sets it back.
        _triggerd = true;
        _onChanged();
    }

    bool _triggerd = false;
    RoutineSlot _waitRoutine;
    Event<> _onChanged;
};
COMPONENT(RockInWaterNotifier);

/// He has put down three, and never in this game jumped onto one.
struct JumpOnRockTutorialNotifier : Component, IChangeNotifier, IOrvanelBehaviour {
    static constexpr const char *SAVE_DATA_ID = "JumpOnRockTutorial", *HAS_JUMPED_BOOL_NAME = "HasJumped";

    Event<>& onChanged() override { return _onChanged; }

    Routine ManualStart() override
    {
        // Read before the listeners are added, so that no message is handled with the flag still
        // at its default.
        _hasJumped = PersistentDataManager::GetOtherData(SAVE_DATA_ID).GetBool(HAS_JUMPED_BOOL_NAME);
        Messenger::AddListener<NPlayerIsPuttingDown, &JumpOnRockTutorialNotifier::OnPutDown>(this);
        Messenger::AddListener<NPlayerJumped, &JumpOnRockTutorialNotifier::OnJumped>(this);
        co_return;
    }

    void OnJumped(NPlayerJumped& message)
    {
        if (_hasJumped || !message.movingPlatform || !message.movingPlatform->Get<RockPickupable>())
            return;
        _hasJumped = true;
        PersistentDataManager::SetOtherData(
            SAVE_DATA_ID, "", [](SaveData& record) { record.SetBool(HAS_JUMPED_BOOL_NAME, true); });
    }

    void OnPutDown(NPlayerIsPuttingDown& message)
    {
        constexpr int often = 3;
        // The count is raised last, so only items with the rock's id get that far. The first two
        // leave it at 1 and 2 and return; the third reaches 3, sets it back to 0 and notifies, so
        // the next event comes at the sixth.
        if (_hasJumped || !message.pickup || !AreSame(message.pickup->id(), _rockPickupId) ||
            ++_pickupCounter < often)
            return;
        _pickupCounter = 0;
        _onChanged();
    }

    Ref<PickupableId> _rockPickupId;
    int _pickupCounter = 0;
    bool _hasJumped = false;
    Event<> _onChanged;
};
COMPONENT(JumpOnRockTutorialNotifier).field("rockPickupId", &JumpOnRockTutorialNotifier::_rockPickupId);
