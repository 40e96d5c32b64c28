#pragma once

#include "engine/object/Component.h"
#include "engine/render/gpu/Frustum.h"
#include "engine/run/ParallelJob.h"

#include <unordered_map>
#include <unordered_set>

class CameraBrain;
class GameplayRootObject;
class ICullable;
struct NPlayerPositionChange;

/// Hides whatever the main camera doesn't see, one box at a time: other threads test all boxes while the frame goes on,
/// and what they found holds from the next camera update on. It makes itself when it is first needed.
class CullingSystem : public Component {
public:
    /// Each stays until it is removed, which it must be before it goes.
    static void AddCullable(ICullable& cullable);
    static void RemoveCullable(ICullable& cullable);

    /// They are told where the hero is.
    static void AddGameplayCullable(GameplayRootObject& root);
    static void RemoveGameplayCullable(const GameplayRootObject& root);

    /// Boxes are cut off there, a little lower than the water.
    static void SetWaterLine(float y);

    /// Hides everything until it is enabled again, then all is as it was.
    static void CullEverythingAndDisableCulling();
    static void ReenableCulling();
    static bool isPaused();

    /// Whether some boxes are being tested.
    static bool isReady();
    static bool IsActiveCullable(const ICullable* cullable);
    /// The smallest of those whose box holds the place, or both places; may be none.
    static ICullable* GetBoundingCullable(Vector3 point) { return GetBoundingCullable(point, point); }
    static ICullable* GetBoundingCullable(Vector3 min, Vector3 max);
    /// Whether the main camera sees some of the box; true before it has shown anything.
    static bool IsVisible(const Bounds& box);

    void OnEnable() override;
    void OnDisable() override;

private:
    static CullingSystem* Instance();

    void OnCameraUpdated(CameraBrain& brain);
    void OnPlayerPositionChange(NPlayerPositionChange& message);
    void ReadCullingResults();
    void UpdateDirtyCullables();
    void CalculateVisibility();
    bool HasCut();
    const Frustum& CurrentFrustum(bool force);
    Bounds CullingBox(const ICullable& cullable) const;

    bool _isDirty = true;                       // the boxes below are out of date
    std::vector<ICullable*> _cullables;         // those removed stay as none until the next rebuild
    std::vector<ICullable*> _previousCullables; // those that are being tested
    std::unordered_set<const ICullable*> _previousCullablesSet;
    std::vector<Ref<GameplayRootObject>> _gameplayObjects;
    Vector3 _playerPosition{0};
    Ref<Camera> _targetCam;
    float _waterLineY = -10;

    /// Side by side the processor tests them in one go.
    struct EightBoxes {
        static constexpr size_t count = 8;

        void Set(size_t index, const Bounds& box);
        void Test(const Frustum& frustum, uint8_t* results) const;

        float center[3][count]{};
        float extents[3][count]{};
    };

    // The job's own while it runs, index for index with those tested.
    std::vector<EightBoxes> _bounds;
    std::vector<uint8_t> _results;
    ParallelJob _job;
    std::vector<uint8_t> _applied; // what each was told last

    bool _isCullingPaused = false;
    std::unordered_map<const ICullable*, bool> _pausedCullingCachedState;

    Frustum _frustum;
    int64_t _frustumFrame = -1;
    Vector3 _eye{0}; // from where the camera last looked, and where to
    Vector3 _forward{0};
};
