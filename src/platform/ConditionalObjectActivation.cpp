#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "platform/BasePlatformSDK.h"
#include "platform/Platform.h"

// What a scene shows on some platforms only. Code never asks for these, so they have no header.

/// Something that is true of the machine or not. Before there is a platform nothing is.
struct ICondition {
    virtual ~ICondition() = default;
    virtual bool IsSatisfied() const = 0;
};

enum class MatchMode { Any, Exact };
ENUM_NAMES(MatchMode, {MatchMode::Any, "Any"}, {MatchMode::Exact, "Exact"})

/// Whether a machine that has some flags has the wanted ones.
template <class Flags>
static bool Matches(Flags has, Flags wanted, MatchMode match)
{
    auto shared = uint32_t(has) & uint32_t(wanted);
    return match == MatchMode::Any ? shared != 0 : shared == uint32_t(wanted);
}

struct AlwaysCondition : ICondition {
    bool IsSatisfied() const override { return true; }
};
RECORD(AlwaysCondition).base<ICondition>();

struct NeverCondition : ICondition {
    bool IsSatisfied() const override { return false; }
};
RECORD(NeverCondition).base<ICondition>();

/// The family of machines.
struct SystemMatch : ICondition {
    bool IsSatisfied() const override
    {
        return Platform::SDK() && Matches(Platform::SDK()->systemId(), systemId, match);
    }

    SystemIdentifier systemId = SystemIdentifier::Unknown;
    MatchMode match = MatchMode::Any;
};
RECORD(SystemMatch)
    .base<ICondition>()
    .field("systemId", &SystemMatch::systemId)
    .field("match", &SystemMatch::match);

/// Where the game was bought.
struct PlatformMatch : ICondition {
    bool IsSatisfied() const override
    {
        return Platform::SDK() && Platform::SDK()->platformId() == platformId;
    }

    PlatformIdentifier platformId = PlatformIdentifier::None;
};
RECORD(PlatformMatch).base<ICondition>().field("platformId", &PlatformMatch::platformId);

/// What the platform can do.
struct FeatureMatch : ICondition {
    bool IsSatisfied() const override
    {
        return Platform::SDK() && Matches(Platform::SDK()->supportedFeatures(), features, match);
    }

    PlatformFeature features = PlatformFeature::None;
    MatchMode match = MatchMode::Exact;
};
RECORD(FeatureMatch)
    .base<ICondition>()
    .field("features", &FeatureMatch::features)
    .field("match", &FeatureMatch::match);

struct NotCondition : ICondition {
    bool IsSatisfied() const override { return condition && !condition->IsSatisfied(); }

    std::unique_ptr<ICondition> condition;
};
RECORD(NotCondition).base<ICondition>().field("condition", &NotCondition::condition);

struct GroupConditions : ICondition {
    static bool Holds(const std::unique_ptr<ICondition>& condition)
    {
        if (!condition)
            Log::Warning("Child condition is null!");
        return condition && condition->IsSatisfied();
    }

    std::vector<std::unique_ptr<ICondition>> conditions;
};

struct OrConditions : GroupConditions {
    bool IsSatisfied() const override
    {
        return std::any_of(conditions.begin(), conditions.end(), Holds);
    }
};
RECORD(OrConditions).base<ICondition>().field("conditions", &OrConditions::conditions);

struct AndConditions : GroupConditions {
    bool IsSatisfied() const override
    {
        return std::all_of(conditions.begin(), conditions.end(), Holds);
    }
};
RECORD(AndConditions).base<ICondition>().field("conditions", &AndConditions::conditions);

/// Shows and hides objects by the platform on which the game runs.
struct ConditionalObjectActivation : Component {
    void OnCreate() override
    {
        if (triggerOnAwake)
            Trigger();
    }
    void OnStart() override
    {
        if (triggerOnStart)
            Trigger();
    }
    void OnUpdate() override
    {
        if (triggerEveryUpdate)
            Trigger();
    }

    void Trigger()
    {
        if (!condition)
            return Log::Warning("Condition is null!");
        bool isSatisfied = condition->IsSatisfied();
        SetActive(isSatisfied ? objectsToActiveIfSatisfied : objectsToActiveIfNotSatisfied, true);
        SetActive(isSatisfied ? objectsToDeactiveIfSatisfied : objectsToDeactiveIfNotSatisfied, false);
        satisfiedEvent(isSatisfied);
    }

    static void SetActive(const std::vector<Ref<SceneObject>>& objects, bool isActive)
    {
        for (const Ref<SceneObject>& each : std::vector(objects))
            if (each)
                each->SetActive(isActive);
    }

    bool triggerOnAwake = true;
    bool triggerOnStart = false;
    bool triggerEveryUpdate = false;
    std::unique_ptr<ICondition> condition;
    std::vector<Ref<SceneObject>> objectsToActiveIfSatisfied;
    std::vector<Ref<SceneObject>> objectsToDeactiveIfSatisfied;
    std::vector<Ref<SceneObject>> objectsToActiveIfNotSatisfied;
    std::vector<Ref<SceneObject>> objectsToDeactiveIfNotSatisfied;
    WiredEvent satisfiedEvent; // with whether it is
};

COMPONENT(ConditionalObjectActivation)
    .field("triggerOnAwake", &ConditionalObjectActivation::triggerOnAwake)
    .field("triggerOnStart", &ConditionalObjectActivation::triggerOnStart)
    .field("triggerEveryUpdate", &ConditionalObjectActivation::triggerEveryUpdate)
    .field("condition", &ConditionalObjectActivation::condition)
    .field("objectsToActiveIfSatisfied", &ConditionalObjectActivation::objectsToActiveIfSatisfied)
    .field("objectsToDeactiveIfSatisfied", &ConditionalObjectActivation::objectsToDeactiveIfSatisfied)
    .field("objectsToActiveIfNotSatisfied", &ConditionalObjectActivation::objectsToActiveIfNotSatisfied)
    .field("objectsToDeactiveIfNotSatisfied", &ConditionalObjectActivation::objectsToDeactiveIfNotSatisfied)
    .field("satisfiedEvent", &ConditionalObjectActivation::satisfiedEvent)
    .call("Trigger", &ConditionalObjectActivation::Trigger);
