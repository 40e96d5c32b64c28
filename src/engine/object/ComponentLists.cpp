/*
 * Holds the running components in one list for each repeated hook and walks these lists to call
 * them. Add and Remove follow components as they begin and cease to run, and each of the three
 * walks first calls Start, so that those waiting get OnStart before it. Hooks may add and remove
 * components during a walk, which is why members are only moved between walks. An exception from
 * one component is logged, and the walk carries on with the others.
 */
#include "engine/object/ComponentLists.h"

#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>

/// Components with one hook. A walk goes over a stable list: leavers leave a gap, joiners wait for the next walk.
class HookList {
public:
    void Add(Component& component) { _joining.push_back(&component); }

    void Remove(Component& component)
    {
        // One that leaves before the next walk is still among the joiners and can simply be taken
        // out, without a gap.
        if (std::erase(_joining, &component))
            return;
        auto found = std::find(_members.begin(), _members.end(), &component);
        if (found == _members.end())
            return;
        *found = nullptr;
        _hasGaps = true;
    }

    template <class Call>
    void Walk(const char* hook, Call call)
    {
        Settle();
        // The index lives outside the try, so after a throw it still points at the culprit and the
        // outer step moves past it. If the second of four throws, i is 1 and the walk resumes at
        // 2.
        for (size_t i = 0; i < _members.size(); ++i) {
            // One guard serves the whole walk; after a throw it goes on behind the culprit.
            try {
                for (; i < _members.size(); ++i)
                    if (Component* component = _members[i])
                        call(*component);
            } catch (const std::exception& error) {
                // The hook may have removed its own component before it threw; the place is then
                // empty and nothing is logged.
                if (_members[i])
                    Report(*_members[i], hook, error);
            }
        }
    }

    static void Report(const Component& component, const char* hook, const std::exception& error)
    {
        Log::Error(component.object().path() + ": " + component.type().name + "." + hook + ": " +
                   error.what());
    }

private:
    void Settle()
    {
        // Gaps must be gone before the merge, because the comparison follows every pointer.
        if (_hasGaps)
            std::erase(_members, nullptr);
        _hasGaps = false;
        if (_joining.empty())
            return;
        auto isEarlier = [](const Component* a, const Component* b) {
            return a->type().order < b->type().order;
        };
        // Stable, so that components of equal order keep the sequence in which they joined.
        std::stable_sort(_joining.begin(), _joining.end(), isEarlier);
        size_t before = _members.size();
        _members.insert(_members.end(), _joining.begin(), _joining.end());
        // Both parts are sorted by now, and on a tie the older member stays ahead: members of
        // order 1 and 3 with joiners 2 and 3 become 1, 2, 3, 3.
        std::inplace_merge(_members.begin(), _members.begin() + before, _members.end(), isEarlier);
        _joining.clear();
    }

    std::vector<Component*> _members;
    std::vector<Component*> _joining;
    bool _hasGaps = false;
};

struct Lists {
    HookList update, lateUpdate, physicsStep;
    std::vector<Ref<Component>> toStart;
};

static PerRun<Lists> lists;

void ComponentLists::Add(Component& component)
{
    uint32_t hooks = component.type().hooks;
    if (hooks & Hook::Update)
        lists->update.Add(component);
    if (hooks & Hook::LateUpdate)
        lists->lateUpdate.Add(component);
    if (hooks & Hook::PhysicsStepped)
        lists->physicsStep.Add(component);
    // One that is switched off and on again before its start is listed twice; the second entry is
    // skipped once _started is set.
    if (!component._started)
        lists->toStart.push_back(&component);
}

void ComponentLists::Remove(Component& component)
{
    // The list toStart is left alone, as Start passes over those that no longer run.
    uint32_t hooks = component.type().hooks;
    if (hooks & Hook::Update)
        lists->update.Remove(component);
    if (hooks & Hook::LateUpdate)
        lists->lateUpdate.Remove(component);
    if (hooks & Hook::PhysicsStepped)
        lists->physicsStep.Remove(component);
}

void ComponentLists::Start(const Scene* scene)
{
    // Starting one may enable others: they start in the same pass.
    std::vector<Ref<Component>> elsewhere;
    while (!lists->toStart.empty()) {
        // The list is emptied before the loop, because an OnStart that enables others appends to
        // toStart, which would upset a loop over it.
        for (const Ref<Component>& each : std::exchange(lists->toStart, {})) {
            // One that was disabled meanwhile is dropped unstarted, and Add lists it again when it
            // next runs.
            if (!each || each->_started || !each->_isRunning)
                continue;
            if (scene && each->object().scene() != scene) {
                elsewhere.push_back(each);
                continue;
            }
            // Set before the hook, so a component that disables and enables itself in OnStart is
            // not listed for another start.
            each->_started = true;
            Guard(*each, "OnStart", [&] { each->OnStart(); });
        }
    }
    // Those of other scenes go back to wait for a later call.
    lists->toStart = std::move(elsewhere);
}

void ComponentLists::Update()
{
    Start();
    lists->update.Walk("OnUpdate", [](Component& component) { component.OnUpdate(); });
}

void ComponentLists::PhysicsStep()
{
    Start();
    lists->physicsStep.Walk("OnPhysicsStep", [](Component& component) { component.OnPhysicsStep(); });
}

void ComponentLists::LateUpdate()
{
    Start();
    lists->lateUpdate.Walk("OnLateUpdate", [](Component& component) { component.OnLateUpdate(); });
}

template <class Call>
void ComponentLists::TellAll(const char* hook, bool inactiveToo, Call call)
{
    std::vector<Component*> all = Scenes::GetAll<Component>(inactiveToo);
    // The pointers become Refs before the first call, since a hook may destroy components further
    // down the list.
    for (const Ref<Component>& each : std::vector<Ref<Component>>(all.begin(), all.end()))
        if (each && each->_created)
            Guard(*each, hook, [&] { call(*each); });
}

void ComponentLists::ApplicationFocus(bool hasFocus)
{
    TellAll("OnApplicationFocus", false, [&](Component& each) { each.OnApplicationFocus(hasFocus); });
}

void ComponentLists::ApplicationPause(bool paused)
{
    TellAll("OnApplicationPause", false, [&](Component& each) { each.OnApplicationPause(paused); });
}

void ComponentLists::ApplicationQuit()
{
    TellAll("OnApplicationQuit", true, [](Component& each) { each.OnApplicationQuit(); });
}

void ComponentLists::Report(const Component& component, const char* hook, const std::exception& error)
{
    HookList::Report(component, hook, error);
}
