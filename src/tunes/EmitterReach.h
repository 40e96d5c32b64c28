#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "movement/vision/IVisionArea.h"
#include "tunes/Tune.h"

class ParticleSystem;

/// How far an instrument's music reaches; the same for held tunes and for the drum. The emitter's trigger volume
/// notices the reactors around it. Those of them that are in view in its playing area hear it.
template <class Reactor>
class EmitterReach : public ComponentSetTrigger<Reactor>, public ITuneEmitter {
public:
    std::vector<Reactor*> tuneReactors() const { return this->elements(); }
    IVisionArea* playingArea() const { return _area; }
    /// Whether somebody in reach has waited for this song, or this beat. The others needn't say that they haven't.
    bool isWelcome() const { return _isWelcome; }

    SceneObject& sceneObject() override { return this->object(); }
    Transform* flyingAttractionPoint() override
    {
        return _flyingAttractionPoint ? &_flyingAttractionPoint->transform() : &this->transform();
    }

    bool IsVisible(Reactor& reactor) const
    {
        Vector3 place = reactor.sceneObject().transform().position();
        float height = this->transform().position().y;
        if (reactor.ignoreHeightDifference())
            place.y = AreaHeight(height);
        else if (_limitHeightDifference && std::abs(height - place.y) > _maxHeightDifference)
            return false;
        return !_area || _area->IsPositionVisible(place);
    }

    /// Brings the reactors in view up to date, as happens late in every frame, also while it is silent.
    void UpdateVisibleTargets()
    {
        if (!_area)
            return;
        std::erase_if(_visibleSet, [](const Ref<Reactor>& each) { return !each; });
        for (const Ref<Reactor>& reactor : Reactors(this->components()))
            if (reactor)
                IsVisible(*reactor) ? OnVisible(*reactor) : OnNotVisible(*reactor);
    }

    void OnLateUpdate() override { UpdateVisibleTargets(); }

protected:
    /// In the order in which they came. Some may have been destroyed, and what they are told can change the list:
    /// walk over a copy.
    using Reactors = std::vector<Ref<Reactor>>;

    virtual void OnVisible(Reactor& reactor) = 0;
    virtual void OnNotVisible(Reactor& reactor) = 0;

    void OnAddInternal(Reactor& reactor, Collider&) override
    {
        if (IsVisible(reactor))
            OnVisible(reactor);
    }
    void OnRemoveInternal(Reactor& reactor, Collider*) override { OnNotVisible(reactor); }

    /// Before anybody hears it: the music itself may be all that somebody has waited for.
    void AskWhoWaits()
    {
        _isWelcome = std::any_of(_visibleSet.begin(), _visibleSet.end(),
                                 [this](const auto& each) { return each && each->WaitsFor(_tune); });
    }

    bool IsHeardBy(const Reactor& reactor)
    {
        // They are asked for in their order: the next one is likely.
        for (size_t i = 0; i < _visibleSet.size(); ++i) {
            _lastAsked = (_lastAsked + 1) % _visibleSet.size();
            if (_visibleSet[_lastAsked] == &reactor)
                return true;
        }
        return false;
    }

    Reactors _visibleSet;
    Ref<ParticleSystem> _musicParticles;
    Tune _tune = Tune::Lure;
    Ref<IVisionArea> _area;
    Ref<SceneObject> _flyingAttractionPoint; // the emitter itself when not set
    bool _limitHeightDifference = false;
    float _maxHeightDifference = 2;
    bool _isWelcome = false;

private:
    float AreaHeight(float otherwise) const
    {
        auto* area = dynamic_cast<const Component*>(_area.get());
        return area ? area->transform().position().y : otherwise;
    }

    size_t _lastAsked = 0;

protected:
    /// What designers set in both kinds of emitters.
    static constexpr auto describe = [](auto& type) {
        type.field("musicParticles", &EmitterReach::_musicParticles)
            .field("tune", &EmitterReach::_tune)
            .field("area", &EmitterReach::_area)
            .field("flyingAttractionPoint", &EmitterReach::_flyingAttractionPoint)
            .field("limitHeightDifference", &EmitterReach::_limitHeightDifference)
            .field("maxHeightDifference", &EmitterReach::_maxHeightDifference)
            .showIf("limitHeightDifference");
    };
};
