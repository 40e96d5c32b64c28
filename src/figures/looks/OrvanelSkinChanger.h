#pragma once

#include "engine/animation/Skeleton.h"

#include <vector>

class Sprite;

/// Dresses the hero, and whatever stands for him: what he has in his mouth and on his hat as the player chose it, the
/// lantern in the dark, and what he carries.
class OrvanelSkinChanger : public Component {
public:
    /// At the first use at the latest.
    void Initialize();

    void SetLanternSkin(bool enabled);
    /// The thing in the world is what is seen in his hands, with its lights; `sprite` is by what it is known again.
    /// Without a solid thing it is the picture itself.
    void SetCarryItem(Sprite& sprite, const SceneObject* thing = nullptr);
    /// Answers false for none.
    bool SetBaseSkin(const Skin* skin);
    void UpdateDeluxeSkin();

private:
    friend struct Description<OrvanelSkinChanger>;

    struct Carried {
        Ref<Sprite> sprite;
        Ref<SceneObject> body; // in the slot
    };

    void ShowCarried(const SceneObject* body);
    SceneObject& MakeBody(Sprite& sprite, const SceneObject* thing) const;

    Ref<Skeleton> _skeletonAnimation;
    std::string _carrySlot = "Carried"; // path of the part that animations show while he carries something

    Skin _currentBaseSkin;
    Skin _currentLanternSkin;
    bool _skinsInitialized = false;
    bool _hasLantern = false;
    std::vector<Carried> _carried; // each that he has had in his hands
};
