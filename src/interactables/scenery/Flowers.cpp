/*
 * Changes flowers once and for good, by a touch or by a trigger. One breaks when a collider on a
 * chosen layer enters, the other steps through a row of meshes towards its frozen shape and swaps
 * its material on the way. Both save a single flag, from which OnLoaded() derives the look.
 */
#include "core/save/Guid.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/run/Random.h"
#include "scripting/CompleteState.h"

// Flowers to which something happens once. Code never asks for them, so they have no header.

// ---- Breaks ----

/// Breaks when something of certain layers touches it, and is complete then.
struct FlowerBreakable : Saver, CompleteState {
    friend struct Description<FlowerBreakable>;

    void OnTriggerEnter(Collider& other) override
    {
        if (_isComplete || !_triggerMask.Has(other.object().layer()))
            return;
        _anim->SetBool("isBroken", true);
        // Set before the announcement; it also makes further touches do nothing.
        _isComplete = true;
        AnnounceComplete();
    }

    void OnLoaded() override
    {
        // Written for both values, not just when broken, so that loading an unbroken state clears
        // the animator's flag too.
        _anim->SetBool("isBroken", _isComplete);
        _anim->SetTrigger("reset");
    }

    Ref<Animator> _anim;
    LayerMask _triggerMask{0};
};

COMPONENT(FlowerBreakable)
    .base<Saver>()
    .needs("anim", &FlowerBreakable::_anim)
    .field("triggerMask", &FlowerBreakable::_triggerMask)
    .saved("broken", &FlowerBreakable::_isComplete);

// ---- Freezes ----

/// Freezes from mesh to mesh when it is triggered, and changes its colours half-way.
struct FreezingFlower : Saver, ITriggerEffect {
    struct FreezeFlowerMaterialPairs {
        Ref<Material> flowerUnfrozen;
        Ref<Material> flowerFrozen;
    };

    // Is -1 without meshes, which Freeze() and Show() take without touching the list.
    int lastFrame() const { return int(_flowerMeshes.size()) - 1; }

    void Trigger() override
    {
        // Set at the start of freezing, not at its end: a flower saved half-way loads fully
        // frozen.
        if (std::exchange(_hasTriggered, true))
            return;
        Show(0);
        KeepColours();
        Start(Freeze());
    }

    Routine Freeze()
    {
        // With 6 meshes this is 7 / 2 = 3, so the loop shows meshes 1 to 5 and the colours turn at
        // 3. The five waits of 0.15 seconds make 0.75 in all.
        int turningFrame = int(_flowerMeshes.size() + 1) / 2;
        while (_currentFrame < lastFrame()) {
            Show(_currentFrame + 1);
            if (_currentFrame == turningFrame)
                Colour(true);
            co_await Seconds{0.15f};
        }
    }

    void Show(int frame)
    {
        _currentFrame = frame;
        if (frame >= 0 && frame <= lastFrame())
            _flowerRenderer->mesh = _flowerMeshes[frame];
    }

    void PickColours() { _materialPairIndex = Random::Range(0, int(_materialPairs.size())); }

    /// A poppy becomes a frosted poppy.
    void KeepColours()
    {
        // The chance pick counts when no pair matches the material worn now; a match in the loop
        // below replaces it, so that the frozen colours belong to the flower seen before.
        PickColours();
        if (_flowerRenderer->materials.empty())
            return;
        for (size_t i = 0; i < _materialPairs.size(); ++i)
            if (_materialPairs[i].flowerUnfrozen == _flowerRenderer->materials[0])
                _materialPairIndex = int(i);
    }

    void Colour(bool isFrozen)
    {
        if (_materialPairs.empty())
            return;
        const FreezeFlowerMaterialPairs& pair = _materialPairs[_materialPairIndex];
        _flowerRenderer->materials = {isFrozen ? pair.flowerFrozen : pair.flowerUnfrozen};
    }

    void OnLoaded() override
    {
        if (_hasTriggered)
            Show(lastFrame());
        // The index isn't saved, so the pair is drawn anew at a load.
        PickColours();
        Colour(_hasTriggered);
    }

    std::vector<Ref<Mesh>> _flowerMeshes; // the first isn't frozen, the last is
    Ref<MeshRenderer> _flowerRenderer;
    std::vector<FreezeFlowerMaterialPairs> _materialPairs; // one of them by chance

    int _currentFrame = 0;
    int _materialPairIndex = 0;
    bool _hasTriggered = false;
};

using FlowerColours = FreezingFlower::FreezeFlowerMaterialPairs;
RECORD(FlowerColours)
    .field("flowerUnfrozen", &FlowerColours::flowerUnfrozen)
    .field("flowerFrozen", &FlowerColours::flowerFrozen);
COMPONENT(FreezingFlower)
    .base<Saver>()
    .field("flowerMeshes", &FreezingFlower::_flowerMeshes)
    .needs("flowerRenderer", &FreezingFlower::_flowerRenderer)
    .field("materialPairs", &FreezingFlower::_materialPairs)
    .call("Trigger", &FreezingFlower::Trigger)
    .saved("hasTriggered", &FreezingFlower::_hasTriggered);
