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
        _hint->SetActive(false);
    }

    void Begin()
    {
        _isWaiting = !PersistentDataManager::GetOtherData(key).GetBool(walked);
        _readyAt = Time::now();
        _start = HeroPosition();
    }

    void End()
    {
        _isWaiting = false;
        _hint->SetActive(false);
    }

    void OnUpdate() override
    {
        constexpr float aStep = 1;
        if (!_isWaiting)
            return;
        if (glm::distance(HeroPosition(), _start) > aStep) {
            PersistentDataManager::SetOtherData(key, "", [](SaveData& data) { data.SetBool(walked, true); });
            End();
        } else if (Time::now() > _readyAt + _delay && !_hint->activeSelf()) {
            Show(Messenger::Ask<QConsoleType>().controllerType);
            _hint->SetActive(true);
        }
    }

    void OnControllerUpdate(NControllerUpdate& message) { Show(message.controllerType); }

    void Show(ControllerType device)
    {
        _stick->SetActive(device == ControllerType::Gamepad);
        _finger->SetActive(device == ControllerType::Touch);
        _keys->SetActive(!_stick->activeSelf() && !_finger->activeSelf());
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
