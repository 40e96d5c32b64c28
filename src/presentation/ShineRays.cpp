#include "presentation/ShineRays.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"

COMPONENT(ShineRays)
    .needs("target", &ShineRays::_target)
    .needs("rays", &ShineRays::_rays)
    .field("midRay", &ShineRays::_midRay)
    .field("startRadius", &ShineRays::_startRadius)
    .field("endRadius", &ShineRays::_endRadius)
    .field("midRayXtraEndOffset", &ShineRays::_midRayXtraEndOffset)
    .field("burstSpeed", &ShineRays::_burstSpeed);

void ShineRays::OnCreate()
{
    for (const Ref<SceneObject>& ray : _rays)
        ray->SetActive(false);
}

void ShineRays::Init()
{
    auto* canvas = GetInParents<Canvas>(true);
    _scale = canvas ? canvas->root().scaleFactor() : 1;
    _centre = _target->transform().position();
}

Vector3 ShineRays::GetOffset(float angle, float radius) const
{
    angle = glm::radians(angle);
    return _centre + Vector3(std::sin(angle), std::cos(angle), 0) * radius * _scale;
}

void ShineRays::Shine()
{
    if (!_scale)
        return;
    float angle = -180;
    for (const Ref<SceneObject>& ray : _rays) {
        bool isMid = ray == _midRay;
        Transform& place = ray->transform();
        auto& group = *ray->Get<CanvasGroup>();
        Tween::KillAll(place);
        Tween::KillAll(&group);

        place.SetPosition(GetOffset(angle, _startRadius));
        place.SetLocalEuler({0, 0, -angle});
        group.SetAlpha(1);
        ray->SetActive(true);
        Vector3 end = GetOffset(angle, _endRadius + (isMid ? _midRayXtraEndOffset : 0));
        Tween::Move(place, end, _burstSpeed).SetEase(Ease::OutCirc);
        Tween::Fade(group, 0, _burstSpeed).SetDelay(_burstSpeed + (isMid ? 0.4f : 0));
        angle += 360 / float(_rays.size());
    }
}
