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
        if (!std::exchange(_origPositionSet, true))
            _origPosition = transform().position();
        co_return;
    }

    void Save(SaveData& data) override
    {
        data.SetBool("origPositionSet", _origPositionSet);
        data.SetVector3("origPosition", _origPosition);
    }
    void Load(const SaveData& data) override
    {
        _origPositionSet = data.GetBool("origPositionSet");
        _origPosition = data.GetVector3("origPosition");
    }

private:
    bool _origPositionSet = false;
    Vector3 _origPosition{0};
};
COMPONENT(OriginalPositionProvider).base<Saver>();
