#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/run/RoutineSlot.h"

class FieldReader;

/// Holds things that only matter near the hero: they go when he has been away for a while, and are back before he is.
class GameplayRootObject : public Component {
public:
    /// All of them go, whatever the hero's distance, and none comes until they are enabled again.
    static void DisableAll();
    static void EnableAll();

    /// For the culling system, with each camera update.
    void CheckDistance(Vector3 playerPosition);
    /// Parts come one after the other unless `instant`; they go together.
    void SetActive(bool active, bool instant);

    void OnStart() override;
    void OnDestroy() override;

private:
    friend struct Description<GameplayRootObject>;

    void Check(FieldReader& reader) const;
    Routine Begin();
    Routine EnableSubObjects();
    float DistanceTo(Vector3 position) const;

    bool _distanceCull = false;
    Vector3 _center{0}; // of its box, from the object's own place
    Vector3 _size{0};
    float _cullingDistance = 35; // from the box
    bool _subdivided = false;
    std::vector<Ref<SceneObject>> _subObjects;

    bool _isActive = true;       // what the distance says
    float _lastActiveTime = -60; // when the hero was last near
    RoutineSlot _enabling;
};
