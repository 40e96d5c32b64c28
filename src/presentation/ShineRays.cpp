#include "presentation/ShineRays.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/tween/Tween.h"

#include <algorithm>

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

    auto mid = std::find(_rays.begin(), _rays.end(), _midRay);
    if (_midRay && mid != _rays.end()) {
        _midIndex = int(_rays.size()) / 2;
        std::swap(*mid, _rays[size_t(_midIndex)]);
    }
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
    int angle = -180;
    for (size_t i = 0; i < _rays.size(); ++i, angle += 360 / int(_rays.size())) {
        const Ref<SceneObject>& ray = _rays[i];
        bool isMid = _midIndex > 0 && int(i) == _midIndex;
        Transform& place = ray->transform();
        auto& group = *ray->Get<CanvasGroup>();
        Tween::KillAll(place);
        Tween::KillAll(&group);

        place.SetPosition(GetOffset(float(angle), _startRadius));
        place.SetLocalEuler({0, 0, float(-angle)});
        group.SetAlpha(1);
        if (isMid)
            ray->SetActive(false); // what it shows may be another thing each time
        ray->SetActive(true);
        Vector3 end = GetOffset(float(angle), _endRadius + (isMid ? _midRayXtraEndOffset : 0));
        Tween::Move(place, end, _burstSpeed).SetEase(Ease::OutCirc);
        Tween::Fade(group, 0, _burstSpeed).SetDelay(_burstSpeed + (isMid ? 0.4f : 0));
    }
}

COMPONENT(OnEnableSpriteSwapper)
    .field("sprites", &OnEnableSpriteSwapper::_sprites)
    .needs("image", &OnEnableSpriteSwapper::_image);

void OnEnableSpriteSwapper::OnEnable()
{
    if (!_sprites.empty())
        _image->SetSprite(_sprites.front());
}

void OnEnableSpriteSwapper::ShiftSprites()
{
    if (!_sprites.empty())
        std::rotate(_sprites.begin(), _sprites.begin() + 1, _sprites.end());
}
