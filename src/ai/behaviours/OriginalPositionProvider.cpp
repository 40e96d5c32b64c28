/*
 * Remembers the place where a character first stood and offers it as a position to walk to.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "movement/mover/MoverContracts.h"

/// On a character: where it stood when the game began, for behaviours that lead it home.
class OriginalPositionProvider : public Saver, public IOrvanelBehaviour, public IPositionProvider {
public:
    Vector3 position() const override { return _origPosition; }

    Routine ManualAwake() override
    {
        // exchange() sets the flag and gives its old value, so the place is taken only once. If
        // the flag was loaded as true, the saved place stands.
        if (!std::exchange(_origPositionSet, true))
            _origPosition = transform().position();
        co_return;
    }

private:
    friend struct Description<OriginalPositionProvider>;
    bool _origPositionSet = false;
    Vector3 _origPosition{0};
};
COMPONENT(OriginalPositionProvider)
    .base<Saver>()
    .saved("origPositionSet", &OriginalPositionProvider::_origPositionSet)
    .saved("origPosition", &OriginalPositionProvider::_origPosition);
