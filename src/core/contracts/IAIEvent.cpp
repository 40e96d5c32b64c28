#include "core/contracts/IAIEvent.h"

#include "engine/object/Component.h"

const std::string& IAIEvent::name() const
{
    return dynamic_cast<const Component&>(*this).name();
}
