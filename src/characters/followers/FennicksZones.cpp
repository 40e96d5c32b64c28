/*
 * Draws groups off while they are in a trigger, and lays objects out on a circle. The shared base
 * hands itself to each group as its distraction and remembers which groups it has drawn off; the
 * two zones add what decides whether they are active. A group is caught either on entering an
 * active zone or, when already inside, by OnStateChanged(), which the zones hook up in
 * ManualAwake(). The circle stands apart from all this.
 */
#include "characters/followers/FennicksGroupController.h"
#include "core/contracts/ComponentSetTrigger.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Physics.h"
#include "movement/mover/JumpSettings.h"
#include "tunes/TuneRelay.h"

// What draws groups of followers off. Code never asks for these components, so they have no header.

/// Distracts the groups inside while something is so; always, when there is nothing to follow.
struct FennicksDistraction : ComponentSetTrigger<FennicksGroupController>,
                             IFennickDistraction,
                             IInteractionRequirement,
                             IOrvanelBehaviour {
    virtual bool isActive() const = 0;

    // Asks for a group inside, whether or not the zone is active.
    bool isSatisfied() const override { return count() > 0; }
    bool moveToTarget() const override { return _fennicksFollow; }

    /// On the ground below.
    Vector3 target() const override
    {
        // Looks straight down from the place, up to 100. From height 5 over ground at 2 the answer
        // lies at 2; with nothing below, it is the place itself.
        Vector3 place = (_followTarget ? *_followTarget : object()).transform().position();
        std::optional<Hit> ground = Physics::RayCast({place, -Math::up}, 100);
        return ground ? ground->point : place;
    }

    // One that enters while the zone is inactive is caught later, by OnStateChanged().
    void OnAddInternal(FennicksGroupController& group, Collider&) override
    {
        if (isActive())
            Distract(group);
    }

    void OnStateChanged()
    {
        if (isActive()) {
            for (FennicksGroupController* each : elements())
                Distract(*each);
            return;
        }
        // The list is emptied before the loop, so the next change does not release the same groups
        // again. It is walked instead of elements() because a group that has left still has to be
        // released, and some may have been destroyed.
        for (const Ref<FennicksGroupController>& each : std::exchange(_distractedGroups, {}))
            if (each)
                each->RemoveDistraction(this, 0);
    }

    virtual void Distract(FennicksGroupController& group)
    {
        group.AddDistraction(this);
        if (std::find(_distractedGroups.begin(), _distractedGroups.end(), &group) == _distractedGroups.end())
            _distractedGroups.emplace_back(&group);
    }

    // When false, they look at the target but stay where they are.
    bool _fennicksFollow = false;
    Ref<SceneObject> _followTarget;
    std::vector<Ref<FennicksGroupController>> _distractedGroups; // also those that have left

    // The base is abstract and has no description of its own, so each zone adds these fields to
    // its own through with().
    static constexpr auto describe = [](auto& type) {
        type.field("fennicksFollow", &FennicksDistraction::_fennicksFollow)
            .field("followTarget", &FennicksDistraction::_followTarget);
    };
};

/// While something is active. It can keep them for good, and raises dust when the drum sounds.
struct FennicksDistractionZone : FennicksDistraction {
    bool isActive() const override { return !_stateProvider || _stateProvider->isActive(); }

    // Without a state provider nothing here calls OnStateChanged(): such a zone catches groups as
    // they enter and does not release them.
    Routine ManualAwake() override
    {
        if (_stateProvider)
            _stateProvider->OnActiveChanged().Add(this, &FennicksDistractionZone::OnStateChanged);
        if (_impactListener)
            _impactListener->OnTriggerTuneImpact().Add(
                this, [this](Tune, int, TuneImpactEmitter&) { Start(RaiseDust()); });
        // This dust comes at once and for one tune, while that of the listener above comes for
        // each tune and after a delay.
        if (_tuneRelay)
            _tuneRelay->OnTriggerTuneImpact.Add(this, [this](Tune tune, int, TuneImpactEmitter&) {
                if (tune == Tune::Scare && _dustImpactAlwaysParticles)
                    _dustImpactAlwaysParticles->Emit(6);
            });
        co_return;
    }

    /// When they land.
    Routine RaiseDust()
    {
        co_await Seconds{0.35f};
        // Looked up after the wait, as the particles may be gone by then.
        if (_dustImpactFennicksParticles)
            _dustImpactFennicksParticles->Emit(10);
    }

    // Completing works once for a group, so a later call does not move it. The zone still releases
    // it when it turns inactive, but a complete group no longer acts on that.
    void Distract(FennicksGroupController& group) override
    {
        FennicksDistraction::Distract(group);
        if (_triggerFollowComplete)
            group.Complete((_followTarget ? *_followTarget : object()).transform().position());
    }

    Ref<IActiveStateProvider> _stateProvider;
    Ref<ParticleSystem> _dustImpactFennicksParticles;
    Ref<ParticleSystem> _dustImpactAlwaysParticles;
    bool _triggerFollowComplete = false;
    Ref<ITuneImpactListener> _impactListener;
    Ref<TuneRelay> _tuneRelay;
};

COMPONENT(FennicksDistractionZone)
    .field("stateProvider", &FennicksDistractionZone::_stateProvider)
    .field("dustImpactFennicksParticles", &FennicksDistractionZone::_dustImpactFennicksParticles)
    .field("dustImpactAlwaysParticles", &FennicksDistractionZone::_dustImpactAlwaysParticles)
    .field("triggerFollowComplete", &FennicksDistractionZone::_triggerFollowComplete)
    .field("impactListener", &FennicksDistractionZone::_impactListener)
    .field("tuneRelay", &FennicksDistractionZone::_tuneRelay)
    .with(FennicksDistraction::describe);

/// While something is complete.
struct FennicksCompleteStateDistractionZone : FennicksDistraction {
    bool isActive() const override { return !_stateProvider || _stateProvider->isComplete(); }

    Routine ManualAwake() override
    {
        if (_stateProvider)
            _stateProvider->OnCompleteChanged().Add(this,
                                                    &FennicksCompleteStateDistractionZone::OnStateChanged);
        co_return;
    }

    Ref<ICompleteStateProvider> _stateProvider;
};

COMPONENT(FennicksCompleteStateDistractionZone)
    .field("stateProvider", &FennicksCompleteStateDistractionZone::_stateProvider)
    .with(FennicksDistraction::describe);

/// Lays what is below it out on a circle, when that is called.
struct CirclePositioner : Component {
    // Spreads the children evenly, in their order, starting at local +z and turning towards +x.
    // Four of them at radius 2 come to (0, 0, 2), (2, 0, 0), (0, 0, -2) and (-2, 0, 0). Their
    // local height becomes 0. With no children the loop does not run, so nothing is divided by
    // zero.
    void SetupPositions()
    {
        float radius = _radius;
        // This replaces `_radius`; the padding counts in this case only.
        if (_useJumpSettingsDistance)
            radius = JumpSettings::maxHorisontalJumpDistance() +
                     (_useJumpDistancePadding ? JumpSettings::linkPointDistancePadding() : 0);
        const std::vector<SceneObject*> children = object().children();
        for (size_t i = 0; i < children.size(); ++i) {
            float angle = glm::radians(360 / float(children.size()) * float(i));
            children[i]->transform().SetLocalPosition(
                {radius * std::sin(angle), 0, radius * std::cos(angle)});
        }
    }

    bool _useJumpSettingsDistance = false;
    bool _useJumpDistancePadding = true;
    float _radius = 0;
};

COMPONENT(CirclePositioner)
    .field("useJumpSettingsDistance", &CirclePositioner::_useJumpSettingsDistance)
    .field("useJumpDistancePadding", &CirclePositioner::_useJumpDistancePadding)
    .field("radius", &CirclePositioner::_radius)
    .call("SetupPositions", &CirclePositioner::SetupPositions);
