#pragma once

#include "engine/canvas/controls/Selectable.h"
#include "engine/event/Event.h"

#include <string>
#include <vector>

class Label;

/// Shows one of several options, and a list of them when it is clicked. The list is authored below the
/// dropdown, inactive, with one inactive item: a `Button` that has a `Label` on or below it.
class Dropdown : public Selectable,
                 public IPointerClickHandler,
                 public ISubmitHandler,
                 public ICancelHandler {
public:
    Event<int> onValueChanged;

    int value() const { return _value; }
    void SetValue(int value);
    void SetOptions(std::vector<std::string> options);

    bool isOpen() const { return _isOpen; }
    void Open();
    void Close();

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { Open(); }
    void OnCancel() override { Close(); }
    void OnCreate() override;
    void OnDisable() override;

private:
    friend struct Description<Dropdown>;

    void ShowCaption();
    void Choose(int value);

    std::vector<std::string> _options;
    int _value = 0;
    Ref<Label> _caption;
    Ref<SceneObject> _list;
    Ref<SceneObject> _item;

    bool _isOpen = false;
    Ref<SceneObject> _front; // holds the open list, and a curtain behind it that closes it when clicked
    std::vector<Ref<SceneObject>> _shown;
};
