#include "engine/canvas/EventSystem.h"

#include "engine/canvas/Canvas.h"
#include "engine/object/ComponentLists.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <cmath>

COMPONENT(EventSystem).order(-100);

static constexpr float dragThreshold = 10; // pixels
static constexpr float moveThreshold = 0.6f;
static constexpr double firstRepeat = 0.5; // real seconds
static constexpr double nextRepeat = 0.1;

static PerRun<std::vector<EventSystem*>> enabledSystems;

// ---- Telling handlers ----

template <class Handler>
static bool Hears(const SceneObject& object)
{
    if (!object.activeInHierarchy())
        return false;
    return std::any_of(object.components().begin(), object.components().end(), [](const Component* each) {
        return each->enabled() && dynamic_cast<const Handler*>(each);
    });
}

/// The object or the nearest above it that has such a handler.
template <class Handler>
static SceneObject* HandlerAt(SceneObject* object)
{
    while (object && !Hears<Handler>(*object))
        object = object->parent();
    return object;
}

template <class Handler, class Call>
static void Tell(SceneObject* object, Call call)
{
    if (!object)
        return;
    for (Component* each : std::vector(object->components()))
        if (auto* handler = dynamic_cast<Handler*>(each);
            handler && each->life()->object && each->isActiveAndEnabled())
            ComponentLists::Guard(*each, "canvas event", [&] { call(*handler); });
}

// ---- The one that serves ----

EventSystem* EventSystem::current()
{
    return enabledSystems->empty() ? nullptr : enabledSystems->front();
}

void EventSystem::OnEnable()
{
    enabledSystems->push_back(this);
}

void EventSystem::OnDisable()
{
    std::erase(*enabledSystems, this);
    OnApplicationFocus(false);
}

void EventSystem::OnApplicationFocus(bool hasFocus)
{
    if (hasFocus)
        return;
    std::vector<int> ids;
    for (const auto& [id, pointer] : _pointers)
        ids.push_back(id);
    for (int id : ids)
        CancelPointer(id);
    _move = Vector2(0);
}

void EventSystem::OnUpdate()
{
    std::erase_if(_pointers, [](const auto& each) { return each.second.hasLeft; });
    for (auto& [id, pointer] : _pointers)
        Hover(pointer); // things move under a resting one
    if (_move != Vector2(0) && Time::realNow() >= _nextMove) {
        _nextMove = Time::realNow() + nextRepeat;
        SendMove();
    }
}

// ---- Pointers ----

std::vector<RaycastHit> EventSystem::HitTest(Vector2 position)
{
    return Canvas::HitTestAll(position);
}

EventSystem::Pointer& EventSystem::Find(int pointerId, Vector2 position)
{
    auto [found, isNew] = _pointers.try_emplace(pointerId);
    Pointer& pointer = found->second;
    isNew |= std::exchange(pointer.hasLeft, false);
    pointer.event.pointerId = pointerId;
    pointer.event.delta = isNew ? Vector2(0) : position - pointer.event.position;
    pointer.event.position = position;
    return pointer;
}

void EventSystem::MovePointer(int pointerId, Vector2 position)
{
    Pointer& pointer = Find(pointerId, position);
    Hover(pointer);
    if (pointer.event.delta == Vector2(0))
        return;
    for (const Ref<SceneObject>& each : std::vector(pointer.entered))
        Tell<IPointerMoveHandler>(each, [&](auto& handler) { handler.OnPointerMove(pointer.event); });
    Drag(pointer);
}

static std::vector<Ref<SceneObject>> WithAllAbove(SceneObject* object)
{
    std::vector<Ref<SceneObject>> objects;
    for (; object; object = object->parent())
        objects.push_back(object);
    return objects;
}

/// Those of the objects that aren't among `but`.
template <class Handler, class Call>
static void TellOthers(const std::vector<Ref<SceneObject>>& objects, const std::vector<Ref<SceneObject>>& but,
                       Call call)
{
    for (const Ref<SceneObject>& each : objects)
        if (each && std::none_of(but.begin(), but.end(),
                                 [&](const auto& other) { return other.get() == each.get(); }))
            Tell<Handler>(each, call);
}

static SceneObject* InWorld(Vector2 position)
{
    Camera* camera = Camera::main();
    std::optional<Hit> hit =
        camera ? Physics::RayCast(camera->ScreenRay(position), camera->farClip) : std::nullopt;
    return hit ? &hit->collider->object() : nullptr;
}

void EventSystem::Hover(Pointer& pointer)
{
    std::vector<RaycastHit> hits = HitTest(pointer.event.position);
    pointer.over = hits.empty() || pointer.hasLeft ? nullptr : hits.front().object;
    if (pointer.event.pointerId < -1)
        return; // the mouse is over things only once

    Objects now = WithAllAbove(pointer.over);
    Objects before = std::exchange(pointer.entered, now);
    TellOthers<IPointerExitHandler>(before, now,
                                    [&](auto& handler) { handler.OnPointerExit(pointer.event); });
    TellOthers<IPointerEnterHandler>(now, before,
                                     [&](auto& handler) { handler.OnPointerEnter(pointer.event); });
    Show(pointer, pointer.over || pointer.hasLeft ? now : WithAllAbove(InWorld(pointer.event.position)));
}

/// Lets witnesses see what the pointer is over.
void EventSystem::Show(Pointer& pointer, Objects now)
{
    Objects before = std::exchange(pointer.seen, now);
    TellOthers<IPointerWitness>(before, now, [](auto& witness) { witness.OnPointerSeen(PointerAct::Exit); });
    TellOthers<IPointerWitness>(now, before, [](auto& witness) { witness.OnPointerSeen(PointerAct::Enter); });
}

void EventSystem::Leave(Pointer& pointer)
{
    TellOthers<IPointerExitHandler>(std::exchange(pointer.entered, {}), {},
                                    [&](auto& handler) { handler.OnPointerExit(pointer.event); });
    Show(pointer, {});
    pointer.over = nullptr;
    pointer.hasLeft = true;
}

void EventSystem::PressPointer(int pointerId, Vector2 position)
{
    MovePointer(pointerId, position);
    Pointer& pointer = _pointers[pointerId];
    if (pointer.isDown)
        return;
    pointer.isDown = true;
    pointer.event.pressPosition = position;
    pointer.event.isDragging = false;

    if (SceneObject* selectable = HandlerAt<ISelectHandler>(pointer.over); selectable != selected())
        Select(nullptr);
    pointer.clicked = HandlerAt<IPointerClickHandler>(pointer.over);
    pointer.dragged = HandlerAt<IDragHandler>(pointer.over);
    pointer.pressed = HandlerAt<IPointerDownHandler>(pointer.over);
    Tell<IPointerDownHandler>(pointer.pressed, [&](auto& handler) { handler.OnPointerDown(pointer.event); });
    pointer.pressedSeen = pointer.seen;
    TellOthers<IPointerWitness>(Objects(pointer.seen), {},
                                [](auto& witness) { witness.OnPointerSeen(PointerAct::Press); });
}

void EventSystem::Drag(Pointer& pointer)
{
    if (!pointer.isDown || !pointer.dragged)
        return;
    if (!pointer.event.isDragging) {
        if (glm::distance(pointer.event.position, pointer.event.pressPosition) < dragThreshold)
            return;
        pointer.event.isDragging = true;
        // Whoever only wanted a click gives way to the one that is dragged.
        if (pointer.pressed != pointer.dragged) {
            Ref<SceneObject> pressed = std::exchange(pointer.pressed, nullptr);
            pointer.clicked = nullptr;
            Tell<IPointerUpHandler>(pressed, [&](auto& handler) { handler.OnPointerUp(pointer.event); });
        }
        Tell<IDragHandler>(pointer.dragged, [&](auto& handler) { handler.OnBeginDrag(pointer.event); });
    }
    Tell<IDragHandler>(pointer.dragged, [&](auto& handler) { handler.OnDrag(pointer.event); });
}

void EventSystem::ReleasePointer(int pointerId, Vector2 position)
{
    if (!_pointers.contains(pointerId))
        return;
    MovePointer(pointerId, position);
    EndPress(_pointers[pointerId], true);
}

void EventSystem::CancelPointer(int pointerId)
{
    if (_pointers.contains(pointerId))
        EndPress(_pointers[pointerId], false);
}

void EventSystem::EndPress(Pointer& pointer, bool clicks)
{
    if (std::exchange(pointer.isDown, false)) {
        SceneObject* pressed = pointer.pressed ? pointer.pressed : pointer.clicked;
        Tell<IPointerUpHandler>(pressed, [&](auto& handler) { handler.OnPointerUp(pointer.event); });
        if (clicks && pointer.clicked && HandlerAt<IPointerClickHandler>(pointer.over) == pointer.clicked)
            Tell<IPointerClickHandler>(pointer.clicked,
                                       [&](auto& handler) { handler.OnPointerClick(pointer.event); });
        if (std::exchange(pointer.event.isDragging, false))
            Tell<IDragHandler>(pointer.dragged, [&](auto& handler) { handler.OnEndDrag(pointer.event); });
        TellOthers<IPointerWitness>(std::exchange(pointer.pressedSeen, {}), {},
                                    [](auto& witness) { witness.OnPointerSeen(PointerAct::Release); });
    }
    if (pointer.event.pointerId == -1 && clicks)
        return; // the mouse stays where it is
    Leave(pointer);
}

void EventSystem::Scroll(Vector2 position, Vector2 delta)
{
    MovePointer(-1, position);
    Pointer& pointer = _pointers[-1];
    PointerEvent event = pointer.event;
    event.scrollDelta = delta;
    Tell<IScrollHandler>(HandlerAt<IScrollHandler>(pointer.over),
                         [&](auto& handler) { handler.OnScroll(event); });
}

// ---- Selection and directions ----

SceneObject* EventSystem::selected() const
{
    return _selected;
}

void EventSystem::Select(SceneObject* object)
{
    _selected = object;
    if (_isTelling)
        return;
    _isTelling = true;
    while (_toldSelected != _selected) {
        Ref<SceneObject> old = std::exchange(_toldSelected, nullptr);
        Tell<IDeselectHandler>(old, [](auto& handler) { handler.OnDeselect(); });
        _toldSelected = _selected;
        Tell<ISelectHandler>(_selected, [](auto& handler) { handler.OnSelect(); });
    }
    _isTelling = false;
}

void EventSystem::SetMove(Vector2 direction)
{
    if (glm::length(direction) < moveThreshold)
        direction = Vector2(0);
    else if (std::abs(direction.x) > std::abs(direction.y))
        direction = {direction.x > 0 ? 1 : -1, 0};
    else
        direction = {0, direction.y > 0 ? 1 : -1};
    if (direction == _move)
        return;
    _move = direction;
    if (direction == Vector2(0))
        return;
    _nextMove = Time::realNow() + firstRepeat;
    SendMove();
}

void EventSystem::SendMove()
{
    MoveDirection direction = _move.x < 0   ? MoveDirection::Left
                              : _move.x > 0 ? MoveDirection::Right
                              : _move.y > 0 ? MoveDirection::Up
                                            : MoveDirection::Down;
    Tell<IMoveHandler>(_selected, [&](auto& handler) { handler.OnMove(direction); });
}

void EventSystem::Submit()
{
    Tell<ISubmitHandler>(_selected, [](auto& handler) { handler.OnSubmit(); });
}

void EventSystem::Cancel()
{
    Tell<ICancelHandler>(_selected, [](auto& handler) { handler.OnCancel(); });
}
