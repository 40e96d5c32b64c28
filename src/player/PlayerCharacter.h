#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "movement/blocking/InteractionBlocking.h"

#include <optional>

class CharacterMoverNavmesh;
class IDetectionRadius;
class OrvanelInteractor3D;
class PlayerInput;
struct CPlayerLoadPosition;
struct CTeleportPlayer;
struct QGetPlayer;
struct QPlayerPosition;
enum class Tune : int;

/// The hero: tells where it is, goes where it is put, and keeps its place in the save. Its other parts hear
/// their own messages.
class PlayerCharacter : public RegistryComponent<PlayerCharacter> {
public:
    CharacterMoverNavmesh* mover() const { return _mover; }
    OrvanelInteractor3D* interactor() const { return _interactor; }
    PlayerInteractionBlockingController* interactionBlocker() const { return _interactionBlocker; }

    /// Guards don't see it.
    bool isHidden() const { return _isHidden; }
    void SetHidden(bool hidden) { _isHidden = hidden; }
    bool isOnPlatform() const;
    bool isInLight() const;

    /// At once, and the camera with it; it keeps looking the same way unless told.
    void Teleport(Vector3 position, std::optional<Quaternion> rotation = {});

    /// Takes another instrument in hand.
    void SetTune(Tune tune);

    // Its record in the save.
    void Save();
    void Load();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    friend struct Description<PlayerCharacter>;

    void OnGetPlayer(QGetPlayer& query);
    void OnGetPosition(QPlayerPosition& query);
    void OnLoadPosition(CPlayerLoadPosition& command);
    void OnTeleport(CTeleportPlayer& command);
    void TellPosition();

    Ref<CharacterMoverNavmesh> _mover;
    Ref<OrvanelInteractor3D> _interactor;
    Ref<PlayerInput> _inputController;
    Ref<PlayerInteractionBlockingController> _interactionBlocker;
    Ref<IDetectionRadius> _lightDettector;
    Vector3 _playerPosPrev{0}; // as last told
    bool _isHidden = false;
};
