#include "engine/object/Needs.h"

#include "engine/object/Describe.h"

static bool IsComplete(Component& component, const std::function<bool(Component&, const Field&)>& mayStay)
{
    bool isComplete = true;
    for (const Type* type = &component.type(); type; type = type->base)
        for (const Field& field : type->fields) {
            Presence presence =
                field.presence ? field.presence(static_cast<Object*>(&component)) : Presence::Set;
            if (presence == Presence::Lost || (presence == Presence::Empty && !mayStay(component, field)))
                isComplete = false;
        }
    return isComplete;
}

void RemoveIncomplete(SceneObject& root, const std::function<bool(Component&, const Field&)>& mayStay)
{
    for (bool isSettled = false; !isSettled;) {
        isSettled = true;
        for (Component* component : root.GetAllInChildren<Component>(true))
            if (!IsComplete(*component, mayStay)) {
                DestroyNow(component);
                isSettled = false;
            }
    }
}
