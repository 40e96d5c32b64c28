#include "core/contracts/Contracts.h"
#include "core/messages/PlayerMessages.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/run/Time.h"

/// Active while the hero walks towards the player, who then wants to see what is behind the camera's usual picture.
/// Code never asks for this, so it has no header.
struct ComesTowardsView : Component, IActiveStateProvider {
    void OnEnable() override
    {
        Messenger::AddListener<NPlayerPositionChange, &ComesTowardsView::OnPlayerPositionChange>(this);
    }

    void OnPlayerPositionChange(NPlayerPositionChange& message)
    {
        constexpr float leap = 1; // he was put elsewhere
        Vector3 step = Math::Flat(message.position - std::exchange(_position, message.position));
        if (!Camera::main() || step == Math::zero || glm::length(step) > leap)
            return;
        Vector3 view = Math::Normalize(Math::Flat(Camera::main()->transform().forward()));
        bool comes = glm::dot(Math::Normalize(step), view) < -0.75f;
        _changesFor = comes == _isActive ? 0 : _changesFor + Time::delta();
        if (_changesFor < _delay)
            return;
        _isActive = comes;
        _changesFor = 0;
        _onActiveChanged();
    }

    Event<>& OnActiveChanged() override { return _onActiveChanged; }
    bool isActive() const override { return _isActive; }

    float _delay = 0.8f; // seconds that he has to keep to another way

    Vector3 _position{0};
    float _changesFor = 0;
    bool _isActive = false;
    Event<> _onActiveChanged;
};

COMPONENT(ComesTowardsView).field("delay", &ComesTowardsView::_delay);
