#pragma once

#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/canvas/Image.h"
#include "engine/window/Screen.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

/// A screen of 800 x 600 with a canvas over all of it and an event system.
class CanvasWorld : public World {
protected:
    CanvasWorld()
    {
        Screen::SetSize(800, 600);
        canvas = &SceneObject::Create("Canvas").Add<Canvas>();
        canvas->object().Add<GraphicRaycaster>();
        events = &SceneObject::Create("Events").Add<EventSystem>();
    }

    /// A new object with a rectangle that is held at the lower left of its parent's.
    static SceneObject& Box(const char* name, SceneObject& parent, Rect place)
    {
        SceneObject& object = SceneObject::Create(name, &parent);
        RectTransform& rect = RectTransform::Of(object);
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetOffsetMin({place.x, place.y});
        rect.SetOffsetMax({place.xMax(), place.yMax()});
        return object;
    }

    void Click(Vector2 position)
    {
        events->PressPointer(-1, position);
        events->ReleasePointer(-1, position);
    }

    Canvas* canvas;
    EventSystem* events;
};
