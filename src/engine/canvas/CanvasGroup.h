#pragma once

#include "engine/object/Component.h"

/// Fades, locks or opens to the pointer everything on and below its object.
class CanvasGroup : public Component {
public:
    float alpha() const { return _alpha; }
    void SetAlpha(float alpha);
    bool interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    /// Whether the pointer hits what is inside.
    void SetBlocksRaycasts(bool blocks) { _blocksRaycasts = blocks; }
    /// No direction leads from a control inside to one that isn't.
    void SetKeepingSelection(bool isKeeping) { _isKeepingSelection = isKeeping; }
    /// The innermost group of that kind around an object; none without.
    static const CanvasGroup* KeeperOf(const SceneObject& object);

    // The same with all groups above.
    float totalAlpha() const;
    bool isHit() const;
    static bool IsInteractable(const SceneObject& object);

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<CanvasGroup>;

    CanvasGroup* outer() const;

    float _alpha = 1;
    bool _interactable = true;
    bool _blocksRaycasts = true;
    bool _isKeepingSelection = false;
};
