#pragma once

#include "engine/object/Component.h"

/// Beside a camera that shows only while the loading screen does.
class UICameraOnly : public Component {
public:
    void OnCreate() override;
    void OnStart() override;
};

namespace UISystem {
/// The same for scenes that come and go: the camera shows from the moment that everything is covered until
/// the next scene is there.
class UICameraOnly : public Component {
public:
    void OnCreate() override;

private:
    void OnLoadSceneComplete();
    void OnCovered();
};
} // namespace UISystem
