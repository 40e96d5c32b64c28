#pragma once

#include "engine/object/SceneObject.h"

/// Dresses the hero's portrait with the hat and the straw or pipe that the player has chosen.
class OrvanelAccessoryEnabler : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<OrvanelAccessoryEnabler>;

    void UpdateSkins();

    std::vector<Ref<SceneObject>> _normalMouthAccessories;
    std::vector<Ref<SceneObject>> _normalHatAccessories;
    std::vector<Ref<SceneObject>> _pipeMouthAccessories;
    std::vector<Ref<SceneObject>> _fruitHatAccessories;
};
