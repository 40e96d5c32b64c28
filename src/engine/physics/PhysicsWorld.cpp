#include "engine/physics/PhysicsWorld.h"

#include "engine/object/ComponentLists.h"
#include "engine/physics/Collision.h"
#include "engine/physics/RigidBody.h"
#include "engine/run/PerRun.h"

#include <algorithm>

static PerRun<PhysicsWorld> world;

static constexpr float leafMargin = 0.1f; // small moves need no new place in the tree

PhysicsWorld& PhysicsWorld::Current()
{
    return *world;
}

PhysicsWorld::~PhysicsWorld()
{
    // Objects may live on until their scenes go.
    while (!_bodies.empty())
        Remove(*_bodies.back());
    while (!_entries.empty())
        Remove(_entries.begin()->second.back()->collider);
}

// ---- What is told ----

/// Calls the components of the collider's object and of its body's, as long as it holds.
template <class Holds, class Call>
static void Tell(const Collider& to, const char* hook, Holds holds, Call call)
{
    SceneObject* own = &to.object();
    RigidBody* body = to.body();
    for (SceneObject* object : {own, body && &body->object() != own ? &body->object() : nullptr}) {
        if (!object)
            continue;
        for (const Ref<Component>& each :
             std::vector<Ref<Component>>(object->components().begin(), object->components().end()))
            if (each && to.isActiveAndEnabled() && holds())
                ComponentLists::Guard(*each, hook, [&] { call(*each); });
    }
}

/// Whoever leaves may be switched off or destroyed by now.
static void TellLeft(const Collider& to, Collider& of)
{
    Tell(
        to, "OnTriggerExit", [] { return true; }, [&](Component& component) { component.OnTriggerExit(of); });
}

// ---- Comings and goings ----

void PhysicsWorld::Add(Collider& collider)
{
    auto* entry = new PhysicsEntry(collider);
    collider._entry = entry;
    collider.transform().Watch();
    _entries[&collider.transform()].push_back(entry);
    NoteChange(*entry);
}

void PhysicsWorld::Remove(Collider& collider)
{
    std::unique_ptr<PhysicsEntry> entry(std::exchange(collider._entry, nullptr));
    if (!entry)
        return;
    _falling.Remove(*entry);
    for (PhysicsEntry* other : entry->inside)
        std::erase(other->inside, entry.get());
    if (entry->tree)
        entry->tree->remove(entry->leaf);
    if (entry->isChanged)
        std::erase(_changed, entry.get());
    if (entry->isStirred)
        std::erase(_stirred, entry.get());
    auto place = _entries.find(&collider.transform());
    std::erase(place->second, entry.get());
    if (place->second.empty())
        _entries.erase(place);
}

/// Not even about to be switched off with something above it, nor to go with its scene.
static bool Stays(const Collider& collider)
{
    for (const SceneObject* each = &collider.object(); each; each = each->parent())
        if (!each->activeInHierarchy())
            return false;
    return !collider.destroyRequested();
}

void PhysicsWorld::Leave(Collider& collider)
{
    std::vector<Ref<Collider>> met;
    for (PhysicsEntry* other : collider._entry->inside)
        met.emplace_back(&other->collider);
    Remove(collider);
    for (const Ref<Collider>& each : met)
        if (each && Stays(*each))
            TellLeft(*each, collider);
}

void PhysicsWorld::NoteChange(PhysicsEntry& entry)
{
    if (!std::exchange(entry.isChanged, true))
        _changed.push_back(&entry);
}

void PhysicsWorld::Add(RigidBody& body)
{
    _bodies.push_back(&body);
    _bodyOf[&body.object()] = &body;
    body.transform().Watch();
    NoteChange(body);
}

void PhysicsWorld::Remove(RigidBody& body)
{
    if (!std::erase(_bodies, &body))
        return;
    _bodyOf.erase(&body.object());
    NoteChange(body);
}

void PhysicsWorld::NoteChange(RigidBody& body)
{
    bool isHere = _bodyOf.count(&body.object());
    _falling.Remove(body);
    if (isHere && !body.isKinematic())
        _falling.Add(body);
    for (Collider* collider : body.object().GetAllInChildren<Collider>(true))
        if (collider->_entry)
            NoteChange(*collider->_entry);
}

// ---- Following the objects ----

RigidBody* PhysicsWorld::BodyOf(const SceneObject& object) const
{
    if (_bodyOf.empty())
        return nullptr;
    for (const SceneObject* each = &object; each; each = each->parent())
        if (auto found = _bodyOf.find(each); found != _bodyOf.end())
            return found->second;
    return nullptr;
}

void PhysicsWorld::Place(PhysicsEntry& entry)
{
    PhysicsShape before = entry.shape;
    entry.collider.Form(entry.shape);
    entry.body = BodyOf(entry.collider.object());

    Vector3 reach = entry.shape.box.reach();
    btDbvtVolume volume = btDbvtVolume::FromCE(ToBullet(entry.shape.box.center), ToBullet(reach));
    btDbvt& tree = entry.collider.isTrigger() ? _volumes : _solids;
    if (entry.tree == &tree) {
        tree.update(entry.leaf, volume, leafMargin);
    } else {
        if (entry.tree)
            entry.tree->remove(entry.leaf);
        entry.tree = &tree;
        entry.leaf = tree.insert(volume, &entry);
    }

    _falling.Place(entry, std::exchange(entry.isChanged, false) || !entry.shape.HasSizeOf(before));
    if (!std::exchange(entry.isStirred, true))
        _stirred.push_back(&entry);
}

void PhysicsWorld::CatchUp()
{
    Transform::TakeMoved(_moved);
    for (Transform* transform : _moved) {
        if (auto body = _bodyOf.find(&transform->object()); body != _bodyOf.end())
            _falling.Moved(*body->second);
        if (auto entries = _entries.find(transform); entries != _entries.end())
            for (PhysicsEntry* entry : entries->second)
                if (!entry->isChanged)
                    Place(*entry);
    }
    for (PhysicsEntry* entry : _changed)
        Place(*entry);
    _changed.clear();
}

// ---- The step ----

void PhysicsWorld::Step()
{
    for (RigidBody* body : _bodies) {
        if (body->_nextPosition)
            body->transform().SetPosition(*std::exchange(body->_nextPosition, {}));
        if (body->_nextRotation)
            body->transform().SetRotation(*std::exchange(body->_nextRotation, {}));
    }
    CatchUp();
    _falling.Step(_meetings);
    CatchUp();
    CompareTriggers();
    TellAll();
}

static bool Has(const std::vector<PhysicsEntry*>& entries, const PhysicsEntry* entry)
{
    return std::find(entries.begin(), entries.end(), entry) != entries.end();
}

void PhysicsWorld::CompareTriggers()
{
    auto note = [&](Meeting::Kind kind, PhysicsEntry* a, PhysicsEntry* b) {
        if (!a->collider.isTrigger()) // the volume is told first
            std::swap(a, b);
        _meetings.push_back({kind, &a->collider, &b->collider});
    };
    for (PhysicsEntry* entry : _stirred) {
        entry->isStirred = false; // those that still are will be compared with it in their turn
        bool isTrigger = entry->collider.isTrigger();
        Vector3 reach = entry->shape.box.reach();
        _found.clear();
        ForAround(entry->shape.box.center - reach, entry->shape.box.center + reach, [&](PhysicsEntry& other) {
            if (!other.isStirred && (isTrigger || other.collider.isTrigger()) &&
                &entry->collider.object() != &other.collider.object() &&
                (!entry->body || entry->body != other.body) && Overlap(entry->shape, other.shape)) {
                other.isMet = true;
                _found.push_back(&other);
            }
        });

        std::erase_if(entry->inside, [&](PhysicsEntry* other) {
            if (other->isStirred || std::exchange(other->isMet, false)) // whoever keeps the mark is new
                return false;
            std::erase(other->inside, entry);
            note(Meeting::Kind::Left, entry, other);
            return true;
        });
        for (PhysicsEntry* other : _found) {
            if (!std::exchange(other->isMet, false))
                continue;
            entry->inside.push_back(other);
            other->inside.push_back(entry);
            note(Meeting::Kind::Entered, entry, other);
        }
    }
    _stirred.clear();
}

void PhysicsWorld::TellAll()
{
    // What is told may disable, move or destroy anything, so each pair is looked at again before each call.
    for (const Meeting& meeting : std::exchange(_meetings, {})) {
        auto tell = [&](Collider& to, Collider& of, Vector3 velocity) {
            auto areThere = [&] { return of.isActiveAndEnabled(); };
            bool isInside = to._entry && Has(to._entry->inside, of._entry);
            switch (meeting.kind) {
            case Meeting::Kind::Entered:
                if (isInside)
                    Tell(to, "OnTriggerEnter", areThere,
                         [&](Component& component) { component.OnTriggerEnter(of); });
                break;
            case Meeting::Kind::Left:
                if (!isInside)
                    TellLeft(to, of);
                break;
            case Meeting::Kind::Touched:
                Tell(to, "OnCollisionEnter", areThere, [&](Component& component) {
                    component.OnCollisionEnter({of, velocity});
                });
                break;
            case Meeting::Kind::Parted:
                Tell(to, "OnCollisionExit", areThere, [&](Component& component) {
                    component.OnCollisionExit({of, velocity});
                });
                break;
            }
        };
        tell(*meeting.a, *meeting.b, meeting.velocity);
        tell(*meeting.b, *meeting.a, -meeting.velocity);
    }
}
