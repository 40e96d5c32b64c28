#pragma once

#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "scripting/Scripted.h"
#include "tunes/TuneWorld.h"

/// An empty level for one thing that has an animator.
class SceneryWorld : public TuneWorld {
protected:
    SceneryWorld()
    {
        using Kind = AnimatorController::Parameter::Kind;
        for (const char* trigger : {"shakeTree", "transformTree", "reset", "impact", "break", "breakInstant",
                                    "disappear", "disappearInstant", "dissolve"})
            _life.parameters.push_back({trigger, Kind::Trigger});
        _life.parameters.push_back({"isBroken"});
        _life.parameters.push_back({"hillProgress", Kind::Float});
        _life.layers.emplace_back().states.emplace_back().name = "Rest";
        _life.OnLoaded();
    }

    /// The thing as designers write it, when its level begins.
    SceneObject& Begin(const std::string& authored, const Json& saved = {})
    {
        thing = &Make(authored.c_str());
        if (auto* animator = thing->GetInChildren<Animator>(true))
            animator->SetController(&_life);
        BeginLevel(*thing, saved);
        Frames();
        return *thing;
    }
    /// The game is left, and goes on later.
    SceneObject& GoOn(const std::string& authored)
    {
        Json saved = SavedState(*thing);
        DestroyNow(thing);
        return Begin(authored, saved);
    }

    Animator& life() const { return *thing->GetInChildren<Animator>(true); }
    /// Whether a trigger was set since the last question.
    bool Took(const char* trigger) const
    {
        bool isSet = life().GetBool(trigger);
        life().SetBool(trigger, false);
        return isSet;
    }
    /// Particles that have come since the last question.
    int Particles(const char* object) const
    {
        auto& particles = *thing->Find(object)->Get<ParticleSystem>();
        int count = particles.count();
        particles.Clear();
        return count;
    }

    SceneObject* thing = nullptr;

private:
    AnimatorController _life;
};
