/*
 * Keeps the fingers on the screen both as controls and as a list of touches. PutDown and Lift give
 * a finger a slot and send values to its controls; when those are written, OnWritten turns them
 * into a touch that begins, moves or ends, and copies the primary finger's to the primary
 * controls. OnNewFrame drops the touches that have ended and sets the others to Stationary.
 */
#include "engine/input/Touchscreen.h"

#include "engine/input/Input.h"
#include "engine/run/Time.h"

#include <algorithm>

// A tap is short and stays where it is.
static constexpr double longestTap = 0.2;
static constexpr float widestTap = 20;

const std::vector<Touch>& Touchscreen::touches()
{
    static const std::vector<Touch> none;
    auto* screen = static_cast<Touchscreen*>(InputDevices::Current("Touchscreen"));
    return screen ? screen->_touches : none;
}

void Touchscreen::PutDown(int64_t finger, Vector2 position)
{
    for (Slot& slot : _slots)
        if (slot.isTaken && slot.finger == finger)
            return Input::Send(*slot.position, position);

    // A finger that has just lifted keeps its place for the frame that hears of it.
    auto isFree = [](const Slot& slot) { return !slot.isTaken && slot.liftedIn < Time::frame(); };
    auto slot = std::find_if(_slots.begin(), _slots.end(), isFree);
    if (slot == _slots.end())
        return;
    slot->isTaken = true;
    slot->finger = finger;
    // Press reads the start from the position control, so the position has to be sent before the
    // press.
    Input::Send(*slot->position, position);
    Input::Send(*slot->press, {1, 0});
}

void Touchscreen::Lift(int64_t finger)
{
    for (Slot& slot : _slots)
        if (slot.isTaken && slot.finger == finger) {
            slot.isTaken = false;
            slot.liftedIn = Time::frame();
            Input::Send(*slot.press, {0, 0});
        }
}

void Touchscreen::FinishSetup()
{
    // Slots are added in the order of their names, so a slot's index is also the touch's id:
    // "touch3" is _slots[3].
    for (int i = 0; i < maximumTouches; ++i) {
        std::string name = "touch" + std::to_string(i);
        _slots.push_back({InputDevice::Find(name + "/position"), InputDevice::Find(name + "/press"),
                          InputDevice::Find(name + "/tap")});
    }
}

void Touchscreen::OnNewFrame()
{
    std::erase_if(_touches, [](const Touch& touch) { return touch.phase >= Touch::Phase::Ended; });
    for (Touch& touch : _touches)
        touch.phase = Touch::Phase::Stationary;
}

void Touchscreen::OnWritten(InputControl& control)
{
    for (int id = 0; id < maximumTouches; ++id) {
        if (&control == _slots[id].position) {
            if (Touch* touch = Find(id)) {
                touch->position = control.value();
                // A touch that began in this frame stays Began though it moves, so its beginning
                // isn't missed.
                if (touch->phase == Touch::Phase::Stationary)
                    touch->phase = Touch::Phase::Moved;
            }
            // With no primary finger the position is let through too, as it comes before the press
            // that makes a finger primary.
            if (_primary == id || _primary == -1)
                WritePrimary("position", control.value());
        } else if (&control == _slots[id].press) {
            control.isPressed() ? Press(id) : Release(id);
        }
    }
}

Touch* Touchscreen::Find(int id)
{
    auto found =
        std::find_if(_touches.begin(), _touches.end(), [&](const Touch& touch) { return touch.id == id; });
    return found == _touches.end() ? nullptr : &*found;
}

void Touchscreen::Press(int id)
{
    Vector2 position = _slots[id].position->value();
    _touches.push_back({id, Touch::Phase::Began, position, position, Time::realNow()});
    if (_primary != -1)
        return;
    _primary = id;
    WritePrimary("position", position);
    WritePrimary("press", {1, 0});
}

void Touchscreen::Release(int id)
{
    bool wasPrimary = _primary == id;
    bool isTap = false;
    if (Touch* touch = Find(id)) {
        touch->phase = isLeaving() ? Touch::Phase::Canceled : Touch::Phase::Ended;
        // Lifted after 0.15 seconds and 5 pixels away it is a tap; 30 pixels away it isn't.
        isTap = !isLeaving() && Time::realNow() - touch->startTime <= longestTap &&
                glm::distance(touch->startPosition, touch->position) <= widestTap;
    }
    if (wasPrimary) {
        // Another finger that is still down doesn't take over; the next one to come down does.
        _primary = -1;
        WritePrimary("press", {0, 0});
    }
    // A tap has no length, so its control goes to 1 and straight back to 0.
    if (isTap)
        for (float value : {1.0f, 0.0f}) {
            Write(*_slots[id].tap, {value, 0});
            if (wasPrimary)
                Write(*InputDevice::Find("primaryTouch/tap"), {value, 0});
        }
}

void Touchscreen::WritePrimary(std::string_view part, Vector2 value)
{
    Write(*InputDevice::Find("primaryTouch/" + std::string(part)), value);
    Write(*InputDevice::Find(part), value);
}
