#include "ai/TuneFollower.h"
#include "core/utils/HeroVolume.h"
#include "core/utils/ListUtils.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"

// Small creatures that need no mind: butterflies and mice. Code never asks for them, so they have no header.

static void LookAlong(Transform& creature, Vector3 way)
{
    way.y = 0;
    if (Math::Normalize(way) != Math::zero)
        creature.SetRotation(Math::LookRotation(way));
}

// ---- Butterflies ----

/// Flies round its waypoints, unless it follows a tune.
struct Butterfly : Component {
    void OnStart() override { tuneFollower = Get<TuneFollower>(); }

    void OnUpdate() override
    {
        const SceneObject* waypoint = Waypoint();
        if ((tuneFollower && tuneFollower->isFollowing()) || !waypoint)
            return;
        constexpr float there = 0.01f;
        Vector3 way = waypoint->transform().position() - transform().position();
        if (glm::length(way) <= there) {
            currentWaypointIndex = (currentWaypointIndex + 1) % int(waypoints.size());
            return;
        }
        LookAlong(transform(), way);
        transform().SetPosition(Math::MoveTowards(transform().position(), waypoint->transform().position(),
                                                  speed * Time::delta()));
    }

    /// It has flown off, and waits to be let out again.
    void OnTriggerEnter(Collider& other) override
    {
        if (other.object().layer() != Layers::Named("Respawn Trigger"))
            return;
        currentWaypointIndex = 0;
        if (const SceneObject* first = Waypoint())
            transform().SetPosition(first->transform().position());
        object().SetActive(false);
    }

    const SceneObject* Waypoint() const
    {
        return currentWaypointIndex < int(waypoints.size()) ? waypoints[currentWaypointIndex].get() : nullptr;
    }

    std::vector<Ref<SceneObject>> waypoints;
    float speed = 3;
    int currentWaypointIndex = 0;
    Ref<TuneFollower> tuneFollower;
};

COMPONENT(Butterfly).field("waypoints", &Butterfly::waypoints).field("speed", &Butterfly::speed);

/// Flowers out of which some butterflies rise when the hero comes, once all the last ones are back.
struct ButterflyFlowers : HeroVolume<> {
    void OnStart() override
    {
        for (const Ref<SceneObject>& each : butterflies)
            if (each)
                each->SetActive(false);
    }

    void OnHeroEnter() override
    {
        auto isOut = [](const Ref<SceneObject>& each) { return each && each->activeInHierarchy(); };
        if (butterflies.empty() || std::any_of(butterflies.begin(), butterflies.end(), isOut))
            return;
        ListUtils::Randomise(butterflies);
        int count = butterflies.size() == 1 ? 1 : Random::Range(1, int(butterflies.size()));
        for (int i = 0; i < count; ++i)
            if (butterflies[i])
                butterflies[i]->SetActive(true);
    }

    std::vector<Ref<SceneObject>> butterflies;
};

COMPONENT(ButterflyFlowers).field("butterflies", &ButterflyFlowers::butterflies);

// ---- Mice ----

/// One of a row of mice. It runs to its goal once there is a way, and then the next one may.
struct MouseController : Component {
    void OnStart() override { startPos = transform().position(); }

    void OnUpdate() override
    {
        // Whatever blocks its way must have been placed.
        if (!canMove || reachedTarget || !targetPos || GameManager::ShuldBePaused(false))
            return;
        constexpr float slowFrom = 3, slowSpeed = 1.5f, arrivedFrom = 1.4f;
        Vector3 goal = targetPos->transform().position();
        static NavigationPath path;
        pathAvailable = Navigation::FindPath(transform().position(), goal, _agent->areaMask, path) &&
                        path.status == PathStatus::Complete;
        if (_agent->isOnMesh())
            _agent->SetDestination(pathAvailable ? goal : startPos);
        Run();

        float distance = glm::distance(goal, transform().position());
        if (distance < slowFrom)
            _agent->speed = slowSpeed;
        if (distance < arrivedFrom)
            Arrive();
    }

    /// The agent only says where to.
    void Run()
    {
        LookAlong(transform(), _agent->velocity());
        transform().SetPosition(_agent->nextPosition());
    }

    void Arrive()
    {
        reachedTarget = true;
        _agent->isStopped = true;
        _agent->SetEnabled(false);
        if (auto* next = nextMouse ? nextMouse->Get<MouseController>() : nullptr)
            next->canMove = true;
    }

    Ref<SceneObject> targetPos;
    Ref<SceneObject> nextMouse;
    bool canMove = false; // set for the first one
    Ref<NavigationAgent> _agent;

    bool pathAvailable = false;
    bool reachedTarget = false;
    Vector3 startPos{0};
};

COMPONENT(MouseController)
    .needs("targetPos", &MouseController::targetPos)
    .field("nextMouse", &MouseController::nextMouse)
    .field("canMove", &MouseController::canMove)
    .needs("agent", &MouseController::_agent);
