#include "engine/text/Label.h"

#include "engine/canvas/CanvasPainter.h"
#include "engine/text/DescribeText.h"

COMPONENT(Label).base<Graphic>().with(DescribeText);

void Label::Paint(CanvasPainter& painter)
{
    DrawList list;
    RichText::Paint(list, color());
    painter.Add(list);
}
