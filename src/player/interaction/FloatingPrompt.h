#pragma once

#include "engine/object/SceneObject.h"

/// A button that floats in the world at the thing it belongs to, and faces the camera. It pops up and shrinks away.
class FloatingPrompt : public Component {
public:
    void OnLateUpdate() override;

protected:
    void ShowAt(SceneObject& target);
    void HideSoftly();
    /// Pops up to that size.
    void GrowTo(float scale);
    virtual void InternalHide();

    void HideAtUnload();

private:
    void Follow();

    Ref<SceneObject> _target;
};
