#include "engine/input/InputModule.h"

#include "engine/canvas/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/input/Touchscreen.h"
#include "engine/object/Describe.h"

#include <algorithm>

COMPONENT(InputModule).order(-101).field("actions", &InputModule::_actions).field("map", &InputModule::_map);

void InputModule::OnEnable()
{
    Input::onControl().Add(this, &InputModule::OnControl);
}

void InputModule::OnDisable()
{
    Input::onControl().RemoveAllOf(this);
    _mouse.clear();
    if (auto* events = Get<EventSystem>())
        for (int id : std::exchange(_touching, {}))
            events->CancelPointer(id);
}

void InputModule::OnUpdate()
{
    auto* events = Get<EventSystem>();
    if (!events)
        return;
    for (const auto& tell : std::exchange(_mouse, {}))
        tell(*events);
    TellTouches(*events);

    ActionMap* map = _actions ? _actions->FindMap(_map) : nullptr;
    if (!map)
        return;
    if (InputAction* navigate = map->Find("Navigate"))
        events->SetMove(navigate->Read());
    if (InputAction* submit = map->Find("Submit"); submit && submit->WasPressedThisFrame())
        events->Submit();
    if (InputAction* cancel = map->Find("Cancel"); cancel && cancel->WasPressedThisFrame())
        events->Cancel();
}

void InputModule::OnControl(InputControl& control)
{
    static constexpr std::pair<std::string_view, int> buttons[] = {
        {"leftButton", -1}, {"rightButton", -2}, {"middleButton", -3}};

    if (!control.device().Is("Mouse"))
        return;
    Vector2 position = control.device().Find("position")->value();
    if (control.name() == "position")
        _mouse.push_back([=](EventSystem& events) { events.MovePointer(-1, position); });
    if (control.name() == "scroll" && control.value() != Vector2(0))
        _mouse.push_back(
            [=, delta = control.value()](EventSystem& events) { events.Scroll(position, delta); });

    auto tell = control.isPressed()            ? &EventSystem::PressPointer
                : control.device().isLeaving() ? nullptr
                                               : &EventSystem::ReleasePointer;
    for (auto [name, id] : buttons)
        if (control.name() == name)
            _mouse.push_back([=, id = id](EventSystem& events) {
                tell ? (events.*tell)(id, position) : events.CancelPointer(id);
            });
}

void InputModule::TellTouches(EventSystem& events)
{
    std::vector<Touch> touches = Touchscreen::touches();
    for (int id : std::vector(_touching))
        if (std::none_of(touches.begin(), touches.end(),
                         [&](const Touch& touch) { return touch.id == id; })) {
            std::erase(_touching, id); // its screen has gone
            events.CancelPointer(id);
        }

    for (const Touch& touch : touches) {
        // A short one may have come and gone within the frame.
        if (std::find(_touching.begin(), _touching.end(), touch.id) == _touching.end()) {
            _touching.push_back(touch.id);
            events.PressPointer(touch.id, touch.startPosition);
        }
        if (touch.position != touch.startPosition || touch.phase == Touch::Phase::Moved)
            events.MovePointer(touch.id, touch.position);
        if (touch.phase < Touch::Phase::Ended)
            continue;
        std::erase(_touching, touch.id);
        if (touch.phase == Touch::Phase::Ended)
            events.ReleasePointer(touch.id, touch.position);
        else
            events.CancelPointer(touch.id);
    }
}
