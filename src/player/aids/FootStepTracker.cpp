#include "player/aids/FootStepTracker.h"

#include "core/utils/CameraUtils.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"

COMPONENT(FootStepTracker)
    .field("orvanelFootstepsFrequency", &FootStepTracker::_orvanelFootstepsFrequency)
    .field("orvanelFootstepsTreshold", &FootStepTracker::_orvanelFootstepsTreshold)
    .field("navmeshMask", &FootStepTracker::_navmeshMask);

void FootStepTracker::OnLateUpdate()
{
    _orvanelFootstepsTimer -= Time::delta();
    if (_orvanelFootstepsTimer > 0)
        return;
    _orvanelFootstepsTimer = _orvanelFootstepsFrequency;
    Record(transform().position());
}

void FootStepTracker::Record(Vector3 place)
{
    constexpr size_t most = 20;
    constexpr float onGround = 0.2f;
    if (!_orvanelFootsteps.empty()) {
        Vector3 way = place - _orvanelFootsteps.back();
        if (glm::length(Vector2(way.x, way.z)) < _orvanelFootstepsTreshold ||
            !Navigation::Nearest(place, onGround, _navmeshMask))
            return;
    }
    _orvanelFootsteps.push_back(place);
    if (_orvanelFootsteps.size() > most)
        _orvanelFootsteps.pop_front();
}

bool FootStepTracker::TryGetPositionCloseOutsideScreen(Vector3& position) const
{
    position = transform().position();
    for (auto step = _orvanelFootsteps.rbegin(); step != _orvanelFootsteps.rend(); ++step) {
        position = *step;
        if (!CameraUtils::IsOnScreen(position, 0))
            return true;
    }
    return false;
}
