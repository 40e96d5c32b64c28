/*
 * Switches a root object and its listed parts on and off, by the hero's distance or all at once
 * for the whole run. A root joins the shared list in OnStart and, a frame later, the culling
 * system if it goes by distance; from then on CheckDistance decides. The distance's verdict stays
 * in _isActive, apart from the shared disabledAll, so EnableAll can bring back just what should be
 * there. Each switch goes through SetActive.
 */
#include "levels/culling/GameplayRootObject.h"

#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "levels/culling/CullingSystem.h"

#include <algorithm>

COMPONENT(GameplayRootObject)
    .field("distanceCull", &GameplayRootObject::_distanceCull)
    .field("center", &GameplayRootObject::_center)
    .field("size", &GameplayRootObject::_size)
    .field("cullingDistance", &GameplayRootObject::_cullingDistance)
    .field("subdivided", &GameplayRootObject::_subdivided)
    .field("subObjects", &GameplayRootObject::_subObjects)
    .check(&GameplayRootObject::Check);

static constexpr float KEEP_ACTIVE_TIME = 60;

struct Roots {
    std::vector<Ref<GameplayRootObject>> all;
    bool disabledAll = false;
};
static PerRun<Roots> roots;

/// A save made while it is away would keep it away for ever.
void GameplayRootObject::Check(FieldReader& reader) const
{
    bool isSaved = Get<GuidComponent>();
    for (SceneObject* each : _subObjects)
        isSaved |= each && each->Get<GuidComponent>();
    if (isSaved)
        reader.Problem("can't switch what has a GuidComponent: put that on an object below");
}

void GameplayRootObject::OnStart()
{
    roots->all.push_back(this);
    Start(Begin());
}

// The root is in the shared list before this waits, so DisableAll reaches it in between too. One
// that starts while all are off is switched off here.
Routine GameplayRootObject::Begin()
{
    co_await NextFrame{};
    if (_distanceCull)
        CullingSystem::AddGameplayCullable(*this);
    if (roots->disabledAll)
        SetActive(false, true);
}

void GameplayRootObject::OnDestroy()
{
    CullingSystem::RemoveGameplayCullable(*this);
    std::erase_if(roots->all, [this](const auto& each) { return !each || each == this; });
}

// ---- By distance ----

float GameplayRootObject::DistanceTo(Vector3 position) const
{
    // How far the place lies outside the box on each axis, negative within it. With a size of 10
    // and 13 away from the center along x, that is 13 - 5 = 8; the negative axes count as 0, so
    // inside the box the distance is 0.
    Vector3 away = glm::abs(position - transform().position() - _center) - _size / 2.f;
    return glm::length(glm::max(away, Math::zero));
}

void GameplayRootObject::CheckDistance(Vector3 playerPosition)
{
    if (DistanceTo(playerPosition) < _cullingDistance) {
        _lastActiveTime = Time::now();
        // The verdict is kept up to date even while all are off, but then nothing is shown:
        // EnableAll reads it later.
        if (!std::exchange(_isActive, true) && !roots->disabledAll)
            SetActive(true, false);
    } else if (_isActive && Time::now() - _lastActiveTime >= KEEP_ACTIVE_TIME) {
        _isActive = false;
        SetActive(false, false);
    }
}

// ---- Coming and going ----

void GameplayRootObject::SetActive(bool active, bool instant)
{
    // Parts still waiting their turn would otherwise come on after the object was told to go.
    _enabling.Stop();
    if (_subdivided && (!active || instant))
        for (size_t i = 0; i < _subObjects.size(); ++i)
            if (SceneObject* each = _subObjects[i])
                each->SetActive(active);
    object().SetActive(active);
    if (_subdivided && active && !instant)
        _enabling.Start(this, EnableSubObjects());
}

/// A few frames apart: many things that begin at once are felt as a jolt.
Routine GameplayRootObject::EnableSubObjects()
{
    constexpr int framesApart = 3;
    for (size_t i = 0; i < _subObjects.size(); ++i) {
        for (int frame = 0; i > 0 && frame < framesApart; ++frame)
            co_await NextFrame{};
        if (SceneObject* each = _subObjects[i])
            each->SetActive(true);
    }
}

void GameplayRootObject::DisableAll()
{
    // A copy, as switching objects can run code that starts or destroys roots and so changes the
    // list.
    std::vector<Ref<GameplayRootObject>> all = roots->all;
    for (GameplayRootObject* each : all)
        if (each)
            each->SetActive(false, true);
    roots->disabledAll = true;
}

void GameplayRootObject::EnableAll()
{
    roots->disabledAll = false;
    std::vector<Ref<GameplayRootObject>> all = roots->all;
    for (GameplayRootObject* each : all)
        if (each)
            each->SetActive(!each->_distanceCull || each->_isActive, true);
}
