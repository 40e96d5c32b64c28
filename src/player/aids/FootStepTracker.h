#pragma once

#include "engine/math/Math.h"
#include "engine/navigation/NavigationAreas.h"
#include "engine/object/Component.h"

#include <deque>
#include <optional>

/// Remembers where the hero has been lately, so that others can come from behind, out of sight.
class FootStepTracker : public Component {
public:
    /// Where he walked last; none at first.
    std::optional<Vector3> latest() const
    {
        return _orvanelFootsteps.empty() ? std::nullopt : std::optional(_orvanelFootsteps.back());
    }
    /// The latest place that the camera doesn't show; false when it shows all of them.
    bool TryGetPositionCloseOutsideScreen(Vector3& position) const;

    void OnLateUpdate() override;

private:
    friend struct Description<FootStepTracker>;

    void Record(Vector3 place);

    float _orvanelFootstepsFrequency = 0.5f; // seconds from one look to the next
    float _orvanelFootstepsTreshold = 1;     // least distance from one place to the next
    AreaMask _navmeshMask;

    float _orvanelFootstepsTimer = 0;
    std::deque<Vector3> _orvanelFootsteps; // the oldest first
};
