/*
 * Works out when a component's hooks are due. SetEnabled and End change the flags, and Refresh
 * compares them with the object's activity, calls the hooks that follow and keeps the component in
 * ComponentLists just while it runs.
 */
#include "engine/object/Component.h"

#include "engine/object/ComponentLists.h"
#include "engine/object/SceneObject.h"

Component::~Component() = default;

Transform& Component::transform() const
{
    return _object->transform();
}

const std::string& Component::name() const
{
    return _object->name();
}

void Component::SetEnabled(bool enabled)
{
    _enabled = enabled;
    Refresh();
}

bool Component::isActiveAndEnabled() const
{
    return _enabled && _object->activeInHierarchy();
}

bool Component::destroyRequested() const
{
    return _destroyRequested || _object->destroyRequested();
}

RoutineHandle Component::Start(Routine routine)
{
    if (!_object->activeInHierarchy())
        return {};
    _hasRoutines = true;
    return Routines::Start(this, std::move(routine));
}

void Component::StopRoutines()
{
    if (std::exchange(_hasRoutines, false))
        Routines::StopAllOf(this);
}

void Component::Refresh()
{
    if (_hasEnded)
        return;
    bool isActive = _object->activeInHierarchy();
    if (isActive && !_created) {
        _created = true;
        ComponentLists::Guard(*this, "OnCreate", [&] { OnCreate(); });
        // OnCreate may have deactivated the object, or disabled or ended this component, so its
        // state is read again before OnEnable is considered.
        isActive = _object->activeInHierarchy();
    }
    bool runs = isActive && _enabled && !_hasEnded;
    if (runs == _isRunning)
        return;
    // Set before the hook is called, so that a Refresh from within it sees the new state and does
    // not run the same hook again.
    _isRunning = runs;
    if (runs) {
        ComponentLists::Add(*this);
        ComponentLists::Guard(*this, "OnEnable", [&] { OnEnable(); });
    } else {
        ComponentLists::Remove(*this);
        ComponentLists::Guard(*this, "OnDisable", [&] { OnDisable(); });
    }
}

void Component::End()
{
    _enabled = false;
    Refresh();
    StopRoutines();
    if (std::exchange(_hasEnded, true)) // also by the hook that has just run
        return;
    if (_created)
        ComponentLists::Guard(*this, "OnDestroy", [&] { OnDestroy(); });
    EndLife();
}
