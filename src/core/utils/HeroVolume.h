#pragma once

#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"

/// A trigger volume that waits for the hero: the one way to ask whether he is here. Each coming has its leaving, also
/// when he or the volume is switched off. `Base` is what the component is besides.
template <class Base = Component>
class HeroVolume : public Base {
public:
    bool isHeroHere() const { return _isHeroHere; }

    void OnTriggerEnter(Collider& other) override
    {
        if (!IsHero(other))
            return;
        _isHeroHere = true;
        OnHeroEnter();
    }

    void OnTriggerExit(Collider& other) override
    {
        if (IsHero(other))
            Leave();
    }

    /// Whoever overrides it calls this one, too.
    void OnDisable() override
    {
        Base::OnDisable();
        if (this->destroyRequested())
            _isHeroHere = false; // and what it would answer with may have gone
        else if (!this->object().activeInHierarchy())
            Leave();
    }

protected:
    virtual void OnHeroEnter() {}
    virtual void OnHeroExit() {}

    static bool IsHero(const Collider& collider)
    {
        return collider.object().layer() == Layers::Named("Player");
    }

private:
    void Leave()
    {
        if (std::exchange(_isHeroHere, false))
            OnHeroExit();
    }

    bool _isHeroHere = false;
};
