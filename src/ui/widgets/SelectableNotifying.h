#pragma once

#include "core/bus/Messenger.h"
#include "engine/event/Event.h"
#include "input/navigation/CustomSelectable.h"

class CanvasGroup;

/// A control that tells when the player comes to it and leaves it.
class ISelectableNotifying {
public:
    virtual ~ISelectableNotifying() = default;

    Event<Transform&> onSelected;
    Event<Transform&> onDeselected;
};

/// The player has come to a control of that kind.
struct NControlSelected : IMessage {
    CustomSelectable* selectable = nullptr;
};

/// Tells of its selection while it can be used. The last one selected is where the player goes on after a
/// change of the device.
class SelectableNotifying : public CustomSelectable, public ISelectableNotifying {
public:
    void OnSelect() override;
    void OnDeselect() override;
};

/// Faded unless it is selected.
class SelectableFadeInOut : public SelectableNotifying {
public:
    void OnCreate() override;
    void OnSelect() override;
    void OnDeselect() override;

private:
    friend struct Description<SelectableFadeInOut>;

    float _alphaFaded = 0.5f;
    Ref<CanvasGroup> _cG;
};

/// The same for entries of a list; with a mouse they stay as they are.
class SelectableFady : public SelectableNotifying {
public:
    CanvasGroup* cG() const { return _cG; }
    void SetAlpha(float alphaFaded) { _alphaFaded = alphaFaded; }
    /// As faded as usual when the alpha is -1 or less.
    void SetAsFaded(float alpha = -1);

    void OnCreate() override;
    void OnSelect() override;
    void OnDeselect() override;

private:
    friend struct Description<SelectableFady>;

    float _alphaFaded = 0.5f;
    Ref<CanvasGroup> _cG;
};
