/*
 * Reports canvases in the world as they come and go, and answers where a place on the screen lies
 * in the world.
 */
#include "ui/layout/ScreenPlaces.h"

#include "core/messages/ScreenMessages.h"
#include "core/utils/CameraUtils.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"

COMPONENT(CanvasShowNotifier);
COMPONENT(InspirationPosNotifier);

void CanvasShowNotifier::OnEnable()
{
    // Tested only at this moment, so a canvas that moves into view later isn't announced.
    if (CameraUtils::IsOnScreen(transform().position()))
        Messenger::Dispatch(NCanvasVisibility{.canvas = Get<Canvas>()});
}

void CanvasShowNotifier::OnDisable()
{
    Messenger::Dispatch(NCanvasVisibility{});
}

void InspirationPosNotifier::OnCreate()
{
    Messenger::AddPersistentListener<QInspirationBarPosition, &InspirationPosNotifier::OnQueryPosition>(this);
}

void InspirationPosNotifier::OnQueryPosition(QInspirationBarPosition& query)
{
    // The point is wanted at the depth of the transform in the query, or at 0 without one.
    float depth = query.t ? query.t->position().z : 0;
    query.position = CameraUtils::ScreenToWorldPosition(transform().position(), depth);
}
