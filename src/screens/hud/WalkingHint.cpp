/*
 * Shows a walking hint when the hero has not moved for a while after the level is ready. Begin
 * reads from the save whether he has ever walked and notes time and place; OnUpdate then waits for
 * either a step or the end of the delay. Having walked is saved, so later levels don't wait at
 * all.
 */
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/PersistentDataManager.h"
#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "input/navigation/ControllerType.h"

/// Shows how to walk, with the device in hand, to whoever stands there at the beginning of a game. It stays until he has
/// walked.
struct WalkingHint : Component {
    void OnStart() override
    {
        Messenger::AddPersistentListener<NLevelReady, &WalkingHint::Begin>(this);
        Messenger::AddPersistentListener<NLevelUnloading, &WalkingHint::End>(this);
        Messenger::AddPersistentListener<NControllerUpdate, &WalkingHint::OnControllerUpdate>(this);
        SetShown(_hint, false);
    }

    void Begin()
    {
        _isWaiting = !PersistentDataManager::GetOtherData(key).GetBool(walked);
        _readyAt = Time::now();
        _start = HeroPosition();
    }

    void End()
    {
        // Also serves when the level unloads. Nothing is saved then, so the hint gets another
        // chance at the next Begin.
        _isWaiting = false;
        SetShown(_hint, false);
    }

    void OnUpdate() override
    {
        constexpr float aStep = 1;
        if (!_isWaiting || !_hint)
            return;
        // Measured in a straight line from the start, and tested before the delay: whoever sets
        // off at once never sees the hint.
        if (glm::distance(HeroPosition(), _start) > aStep) {
            PersistentDataManager::SetOtherData(key, "", [](SaveData& data) { data.SetBool(walked, true); });
            End();
        } else if (Time::now() > _readyAt + _delay && !_hint->activeSelf()) {
            // Asks for the device now, as no NControllerUpdate need have come yet.
            Show(Messenger::Ask<QConsoleType>().controllerType);
            _hint->SetActive(true);
        }
    }

    void OnControllerUpdate(NControllerUpdate& message) { Show(message.controllerType); }

    void Show(ControllerType device)
    {
        SetShown(_stick, device == ControllerType::Gamepad);
        SetShown(_finger, device == ControllerType::Touch);
        // Any device that is neither gamepad nor touch gets the keys, so exactly one picture is
        // chosen.
        SetShown(_keys, device != ControllerType::Gamepad && device != ControllerType::Touch);
    }

    static void SetShown(SceneObject* part, bool isShown)
    {
        if (part)
            part->SetActive(isShown);
    }

    static constexpr const char* key = "walkingHint";
    static constexpr const char* walked = "hasWalked";

    Ref<SceneObject> _hint;
    Ref<SceneObject> _keys;
    Ref<SceneObject> _stick;
    Ref<SceneObject> _finger;
    float _delay = 1.5f; // seconds

    bool _isWaiting = false;
    double _readyAt = 0;
    Vector3 _start{0};
};

COMPONENT(WalkingHint)
    .needs("hint", &WalkingHint::_hint)
    .needs("keys", &WalkingHint::_keys)
    .needs("stick", &WalkingHint::_stick)
    .needs("finger", &WalkingHint::_finger)
    .field("delay", &WalkingHint::_delay);
