/*
 * Builds the least a button needs to be clicked by position: an event system, a root canvas with a
 * raycaster, and helpers that hang panels and buttons under it. Everything is created in the
 * constructor, so derived fixtures can build their panels in member initialisers.
 */
#pragma once

#include "engine/World.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/canvas/Image.h"
#include "input/navigation/CustomSelectable.h"
#include "ui/buttons/StandardButton.h"
#include "ui/panels/RootPanel.h"

/// A screen of 1000 by 500 with an event system and a canvas, for panels with buttons.
class UIWorld : public World {
protected:
    UIWorld()
    {
        Author({{"resources/Data/Load Settings.json", R"({ "type": "LoadSettings" })"}});
        events = &SceneObject::Create("Events").Add<EventSystem>();
        root = &SceneObject::Create("UI");
        root->Add<Canvas>();
        root->Add<GraphicRaycaster>();
    }

    template <class P>
    P& AddPanel(std::string name)
    {
        SceneObject& object = SceneObject::Create(std::move(name), root);
        // Each panel gets its own canvas before the panel component is added, so it can be shown
        // and hidden apart from the root.
        object.Add<Canvas>();
        object.Add<GraphicRaycaster>();
        return object.Add<P>();
    }

    /// 100 by 50 around a point.
    static StandardButton& AddButton(Component& panel, Vector2 center)
    {
        SceneObject& object = SceneObject::Create("Button", &panel.object());
        object.Add<Image>();
        auto& place = RectTransform::Of(object);
        place.SetSizeDelta({100, 50});
        place.transform().SetPosition(Vector3(center, 0));
        // The selectable comes before the button that works with it. The button starts locked
        // until someone calls SetInteractable.
        object.Add<CustomSelectable>();
        return object.Add<StandardButton>();
    }

    EventSystem* events;
    SceneObject* root;
};
