/*
 * Keeps one link registered with Navigation while the component is enabled, its ends turned from
 * the object's space into the world's each time it is added.
 */
#include "engine/navigation/OffMeshLink.h"

#include "engine/object/Describe.h"

COMPONENT(OffMeshLink)
    .field("start", &OffMeshLink::_start)
    .field("end", &OffMeshLink::_end)
    .field("width", &OffMeshLink::_width)
    .field("cost", &OffMeshLink::_cost)
    .field("isBidirectional", &OffMeshLink::_isBidirectional)
    .field("area", &OffMeshLink::_area);

void OffMeshLink::SetEnds(Vector3 start, Vector3 end, float width)
{
    _start = start;
    _end = end;
    _width = width;
    UpdateLink();
}

void OffMeshLink::UpdateLink()
{
    if (!isActiveAndEnabled())
        return;
    // The former link goes first, since its handle is about to be overwritten; nothing else here
    // remembers it.
    Navigation::RemoveLink(_handle);
    _handle = Navigation::AddLink({transform().ToWorld(_start), transform().ToWorld(_end), _width, _cost,
                                   _isBidirectional, NavigationAreas::Named(_area)});
}

void OffMeshLink::OnEnable()
{
    UpdateLink();
}

void OffMeshLink::OnDisable()
{
    Navigation::RemoveLink(std::exchange(_handle, 0));
}
