#include "audio/SoundHandler.h"
#include "audio/SoundNames.h"
#include "engine/input/InputDevice.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"

// For scenes in which makers listen to steps.

/// Tells who comes into its volume and leaves it.
struct SoundTriggerTest : Component {
    void OnTriggerEnter(Collider&) override { Log::Info("Enter"); }
    void OnTriggerExit(Collider&) override { Log::Info("Exit"); }
};

COMPONENT(SoundTriggerTest);

/// Goes where W, A, S and D lead.
struct PlayerMoveTest : Component {
    void OnUpdate() override
    {
        InputDevice* keyboard = InputDevices::Current("Keyboard");
        if (!keyboard)
            return;
        auto pressed = [&](const char* key) { return float(keyboard->Find(key)->isPressed()); };
        Vector3 way{pressed("d") - pressed("a"), 0, pressed("w") - pressed("s")};
        isWalking = pressed("w") + pressed("a") + pressed("s") + pressed("d") > 0;
        transform().SetPosition(transform().position() + way * (_playerSpeed * Time::delta()));
    }

    float _playerSpeed = 2;
    bool isWalking = false;
};

COMPONENT(PlayerMoveTest).field("playerSpeed", &PlayerMoveTest::_playerSpeed);

/// The steps of who walks above it, as they sound on the ground that its volume has last touched.
struct PlayerFootSteps : Component {
    void OnCreate() override { _playerController = GetInParents<PlayerMoveTest>(); }

    void OnUpdate() override
    {
        if (!_playerController || !_playerController->isWalking)
            return;
        if (_timer > _footstepSpeed) {
            _timer = 0;
            constexpr float gravel = 1;
            float surface = _currentTerrain > 0 ? float(_currentTerrain - 1) : gravel;
            SoundHandler::SetSoundParamAndPlay(SoundNamesPlayer::player_footSteps,
                                               {{"StepSurface", surface}});
        }
        _timer += Time::delta();
    }

    void OnTriggerEnter(Collider& ground) override
    {
        constexpr const char* terrains[] = {"Grass", "Gravel", "Brick", "Wood"};
        for (int i = 0; i < 4; ++i)
            if (Layers::Name(ground.object().layer()) == terrains[i])
                _currentTerrain = i + 1;
    }

    int _currentTerrain = 0; // none yet
    float _footstepSpeed = 0.3f;
    Ref<PlayerMoveTest> _playerController;
    float _timer = 0;
};

COMPONENT(PlayerFootSteps)
    .field("currentTerrain", &PlayerFootSteps::_currentTerrain)
    .field("footstepSpeed", &PlayerFootSteps::_footstepSpeed);
