#include "engine/navigation/NavigationSurface.h"
#include "engine/navigation/OffMeshLink.h"
#include "engine/object/Describe.h"

// Ground and ways that a scene makes when it starts. Code never asks for these components, so they have no header.

/// Bakes ground that isn't ready-made.
struct NavMeshBuildOnStart : Component {
    void OnStart() override
    {
        if (!_surface)
            return;
        _surface->Bake();
        _surface->SetEnabled(true);
    }

    Ref<NavigationSurface> _surface;
};
COMPONENT(NavMeshBuildOnStart).field("surface", &NavMeshBuildOnStart::_surface);

/// Ways from one point to several heights straight ahead, such as from a post down to the ground around it. Its links
/// stand where it stands.
struct NavMeshLinksFan : Component {
    void OnStart() override { UpdateFan(); }

    void SetDistance(float distance) { SetValues(distance, _width, _bottomY, _topY); }
    void SetWidth(float width) { SetValues(_distance, width, _bottomY, _topY); }
    void SetBottom(float bottomY) { SetValues(_distance, _width, bottomY, _topY); }
    void SetTop(float topY) { SetValues(_distance, _width, _bottomY, topY); }
    void SetValues(float distance, float width, float bottomY, float topY)
    {
        _distance = distance;
        _width = width;
        _bottomY = bottomY;
        _topY = topY;
        UpdateFan();
    }

    void UpdateFan()
    {
        float step = (_topY - _bottomY) / float(std::max<size_t>(_links.size(), 2) - 1);
        for (size_t i = 0; i < _links.size(); ++i)
            if (_links[i])
                _links[i]->SetEnds(Math::zero, {0, _bottomY + float(i) * step, _distance}, _width);
    }

    std::vector<Ref<OffMeshLink>> _links; // from the lowest to the highest
    float _distance = 1;
    float _width = 1;
    float _bottomY = -1;
    float _topY = 1;
};
COMPONENT(NavMeshLinksFan)
    .needs("links", &NavMeshLinksFan::_links)
    .field("distance", &NavMeshLinksFan::_distance)
    .field("width", &NavMeshLinksFan::_width)
    .field("bottomY", &NavMeshLinksFan::_bottomY)
    .field("topY", &NavMeshLinksFan::_topY)
    .call("SetDistance", &NavMeshLinksFan::SetDistance)
    .call("SetWidth", &NavMeshLinksFan::SetWidth)
    .call("SetBottom", &NavMeshLinksFan::SetBottom)
    .call("SetTop", &NavMeshLinksFan::SetTop);

/// Puts fans below it in a circle, each pointing outwards, and gives them all the same measures.
struct NavMeshLinksSetup : Component {
    void OnStart() override
    {
        SetupFanPositions();
        OnValuesChanged();
    }

    void SetupFanPositions()
    {
        int step = 360 / std::max(int(_fans.size()), 1); // whole degrees
        for (size_t i = 0; i < _fans.size(); ++i) {
            if (!_fans[i])
                continue;
            Quaternion heading = Math::AngleAxis(float(int(i) * step), Math::up);
            _fans[i]->transform().SetLocalPosition(heading * Math::forward * _innerRadius);
            _fans[i]->transform().SetLocalRotation(heading);
        }
    }

    void OnValuesChanged()
    {
        for (const Ref<NavMeshLinksFan>& fan : _fans)
            if (fan)
                fan->SetValues(_outerRadius - _innerRadius, _width, _bottomY, _topY);
    }

    std::vector<Ref<NavMeshLinksFan>> _fans;
    float _innerRadius = 0; // where the ways begin
    float _outerRadius = 1; // and end
    float _width = 1;
    float _bottomY = -1;
    float _topY = 1;
};
COMPONENT(NavMeshLinksSetup)
    .needs("fans", &NavMeshLinksSetup::_fans)
    .field("innerRadius", &NavMeshLinksSetup::_innerRadius)
    .field("outerRadius", &NavMeshLinksSetup::_outerRadius)
    .field("width", &NavMeshLinksSetup::_width)
    .field("bottomY", &NavMeshLinksSetup::_bottomY)
    .field("topY", &NavMeshLinksSetup::_topY);
