/*
 * While the hero is in a volume, finds the point of a path nearest to him and gives its distance
 * along the path as a share of the whole length. Listeners are told only when that share changes.
 */
#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/navigation/Path.h"
#include "player/PlayerCharacter.h"

/// How far the hero has come along a path, as long as he is in the volume.
struct PlayerPathProgressZone : ComponentSetTrigger<PlayerCharacter>, IProgressProvider {
    float progress() const override { return _progress; }
    Event<float, float>& OnProgressChanged() override { return _onProgressChanged; }

    void OnStart() override { _playerPath->CalculateDistances(); }

    void OnUpdate() override
    {
        PlayerCharacter* player = first();
        // Once he has left, the last share stands until he comes back.
        if (!player || !_playerPath)
            return;
        float length = _playerPath->GetProgressDistance(1, true);
        float at = _playerPath->GetClosestProgress(player->mover()->position(), false);
        if (length <= 0 || at < 0)
            return; // it leads nowhere
        // Both are distances, so the share goes by length: 10 along a path of 40 gives 0.25.
        float share = _playerPath->GetProgressDistance(at, false) / length;
        float old = std::exchange(_progress, share);
        // Listeners get the new share and the step to it, which is negative when he goes back:
        // from 0.5 to 0.25 gives -0.25.
        if (share != old)
            _onProgressChanged(share, share - old);
    }

    Ref<Path> _playerPath; // one that ends
    float _progress = 0;
    Event<float, float> _onProgressChanged;
};

COMPONENT(PlayerPathProgressZone).needs("playerPath", &PlayerPathProgressZone::_playerPath);
