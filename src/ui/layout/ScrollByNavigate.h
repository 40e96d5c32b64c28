#pragma once

#include "engine/event/Listening.h"
#include "engine/object/SceneObject.h"

#include <vector>

class ScrollView;

/// Scrolls a list to the entry that a keyboard or gamepad has selected.
class ScrollByNavigate : public Component {
public:
    /// Scrolls to the top and follows the entries that are there now, also those that are not active yet.
    void AddListeners();

    void OnEnable() override { AddListeners(); }
    void OnDisable() override { RemoveListeners(); }

private:
    friend struct Description<ScrollByNavigate>;

    void RemoveListeners();
    void OnAnyItemSelected(Transform& item);

    struct Item {
        Ref<SceneObject> control;
        Ref<SceneObject> row; // directly below the content
    };

    Ref<ScrollView> _scrollRect;
    std::vector<Item> _items;
    Listening _whileEnabled;
};
