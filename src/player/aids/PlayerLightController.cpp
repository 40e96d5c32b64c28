#include "core/levels/LevelSettings.h"
#include "core/messages/ParkMessages.h"
#include "engine/object/Describe.h"
#include "figures/drivers/OrvanelCharacterAnimation.h"
#include "levels/LevelManager.h"

/// The hero's lantern burns in dark levels, but not in parks, where guards would see it.
struct PlayerLightController : Component {
    void OnCreate() override
    {
        Messenger::AddListener<NParkPlayerEnter, &PlayerLightController::PutOut>(this);
        Messenger::AddListener<NParkPlayerExit, &PlayerLightController::LightIfDark>(this);
    }
    void OnStart() override { LightIfDark(); }

    void LightIfDark()
    {
        const LevelSettings* level =
            LevelManager::hasInstance() ? LevelManager::instance()->currentLevelSettings() : nullptr;
        SetShowLight(level && level->isDarkLevel());
    }
    void PutOut() { SetShowLight(false); }

    void SetShowLight(bool show)
    {
        _lightSource->SetActive(show);
        if (_anim)
            _anim->SetLanternSkin(show);
    }

    Ref<SceneObject> _lightSource;
    Ref<OrvanelCharacterAnimation> _anim;
};

COMPONENT(PlayerLightController)
    .needs("lightSource", &PlayerLightController::_lightSource)
    .field("anim", &PlayerLightController::_anim);
