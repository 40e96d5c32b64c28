/*
 * Collects what the mouse and the actions of one map do as calls to make later, and makes them on
 * the event system beside it at the next update. OnControl and OnAction add to _heard in the order
 * of events, and OnUpdate empties it; touches are not queued but compared with _touching. Pointer
 * ids keep the two apart: the mouse has -1 to -3, touches have 0 and up.
 */
#include "engine/input/InputModule.h"

#include "engine/canvas/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/input/Touchscreen.h"
#include "engine/object/Describe.h"

#include <algorithm>

COMPONENT(InputModule).order(-101).field("actions", &InputModule::_actions).field("map", &InputModule::_map);

void InputModule::OnEnable()
{
    _whileEnabled.To(Input::onControl(), this, &InputModule::OnControl);
    _whileEnabled.To(Input::onAction(), this, &InputModule::OnAction);
}

void InputModule::OnDisable()
{
    _whileEnabled.End();
    _heard.clear();
    auto* events = Get<EventSystem>();
    if (!events)
        return;
    events->SetMove(Vector2(0));
    for (int id : std::exchange(_touching, {}))
        events->CancelPointer(id);
}

void InputModule::OnUpdate()
{
    auto* events = Get<EventSystem>();
    if (!events)
        return;
    // Taken out first, so a call that causes new input adds to a fresh list and not to the one
    // being walked through.
    for (const auto& tell : std::exchange(_heard, {}))
        tell(*events);
    TellTouches(*events);
}

void InputModule::OnAction(const ActionEvent& event)
{
    ActionMap* map = _actions ? _actions->FindMap(_map) : nullptr;
    const std::string& name = event.action.name();
    // Another map may have an action of the same name, so the action itself must be the one in
    // this map.
    if (!map || map->Find(name) != &event.action)
        return;
    if (name == "Navigate")
        _heard.push_back([way = event.action.Read()](EventSystem& events) { events.SetMove(way); });
    else if (name == "Submit" && event.phase == InputPhase::Performed)
        _heard.push_back([](EventSystem& events) { events.Submit(); });
    else if (name == "Cancel" && event.phase == InputPhase::Performed)
        _heard.push_back([](EventSystem& events) { events.Cancel(); });
}

void InputModule::OnControl(InputControl& control)
{
    static constexpr std::pair<std::string_view, int> buttons[] = {
        {"leftButton", -1}, {"rightButton", -2}, {"middleButton", -3}};

    if (!control.device().Is("Mouse"))
        return;
    // Kept with the call, since the mouse may have moved on by the update.
    Vector2 position = control.device().Find("position")->value();
    if (control.name() == "position")
        _heard.push_back([=](EventSystem& events) { events.MovePointer(-1, position); });
    if (control.name() == "scroll" && control.value() != Vector2(0))
        _heard.push_back(
            [=, delta = control.value()](EventSystem& events) { events.Scroll(position, delta); });

    // A button that goes up because its device is leaving is no click, so it gets no method here
    // and its pointer is cancelled below.
    auto tell = control.isPressed()            ? &EventSystem::PressPointer
                : control.device().isLeaving() ? nullptr
                                               : &EventSystem::ReleasePointer;
    for (auto [name, id] : buttons)
        if (control.name() == name)
            _heard.push_back([=, id = id](EventSystem& events) {
                tell ? (events.*tell)(id, position) : events.CancelPointer(id);
            });
}

void InputModule::TellTouches(EventSystem& events)
{
    std::vector<Touch> touches = Touchscreen::touches();
    // A copy is walked through because the loop erases from the list.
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
        // A touch that began and moved within one frame still has the phase Began, so the places
        // are compared as well.
        if (touch.position != touch.startPosition || touch.phase == Touch::Phase::Moved)
            events.MovePointer(touch.id, touch.position);
        // Ended and Canceled come last in the enum, so this passes over fingers that are still
        // down.
        if (touch.phase < Touch::Phase::Ended)
            continue;
        std::erase(_touching, touch.id);
        if (touch.phase == Touch::Phase::Ended)
            events.ReleasePointer(touch.id, touch.position);
        else
            events.CancelPointer(touch.id);
    }
}
