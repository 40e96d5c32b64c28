/*
 * Registers the label with the shared text properties and paints its text, through a draw list of
 * its own, in the graphic's colour.
 */
#include "engine/text/Label.h"

#include "engine/canvas/CanvasPainter.h"
#include "engine/run/PerRun.h"
#include "engine/text/DescribeText.h"

COMPONENT(Label).base<Graphic>().with(DescribeText);

Event<Label&>& Label::onAppeared()
{
    static PerRun<Event<Label&>> event;
    return *event;
}

void Label::Paint(CanvasPainter& painter)
{
    DrawList list;
    RichText::Paint(list, color());
    painter.Add(list);
}
