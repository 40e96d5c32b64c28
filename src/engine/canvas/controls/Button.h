#pragma once

#include "engine/canvas/controls/Selectable.h"
#include "engine/event/WiredEvent.h"

/// Does something when it is clicked, tapped or submitted.
class Button : public Selectable, public IPointerClickHandler, public ISubmitHandler {
public:
    WiredEvent onClick;

    void Click();

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { Click(); }
};

/// A switch with a mark that shows while it is on.
class Toggle : public Selectable, public IPointerClickHandler, public ISubmitHandler {
public:
    Event<bool> onValueChanged;

    bool isOn() const { return _isOn; }
    void SetIsOn(bool isOn);

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override;
    void OnCreate() override;

private:
    friend struct Description<Toggle>;

    void ShowMark();

    bool _isOn = false;
    Ref<Graphic> _mark;
};
