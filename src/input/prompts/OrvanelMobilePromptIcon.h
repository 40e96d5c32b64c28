#pragma once

#include "engine/event/Listening.h"
#include "engine/object/Component.h"
#include "input/prompts/MobileInteractTypes.h"
#include "input/prompts/PromptPaths.h"

class Image;
class Sprite;
struct NPlayerUpdateInteractablesNearby;

/// Shows on the interact button what can be done nearby.
class OrvanelMobilePromptIcon : public Component {
public:
    /// `climb` and `jump` pin the jump icon for good; others change nothing.
    void SetIconOverride(MobilePath path);
    MobileInteractTypes lastType() const { return _lastType; }

    void OnEnable() override;
    void OnDisable() override { _whileEnabled.End(); }

private:
    friend struct Description<OrvanelMobilePromptIcon>;

    void OnInteractablesNearby(NPlayerUpdateInteractablesNearby& message);
    void Show(MobileInteractTypes type);

    Ref<Image> _icon;
    std::vector<Ref<Sprite>> _spriteIndexReference; // by MobileInteractTypes
    MobileInteractTypes _lastType = MobileInteractTypes::None;
    bool _isOverriding = false;
    Listening _whileEnabled;
};
