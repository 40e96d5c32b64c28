#include "presentation/PainterlyLightSource.h"

#include "engine/object/Describe.h"

COMPONENT(PainterlyLightSource).base<Light>();
