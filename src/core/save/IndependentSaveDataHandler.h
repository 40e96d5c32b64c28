#pragma once

#include "core/save/ISaveable.h"
#include "engine/object/SceneObject.h"

/// Saves a chosen list of objects under a name of its own, whatever scene they are in.
class IndependentSaveDataHandler : public Component {
public:
    void OnStart() override;

private:
    friend struct Description<IndependentSaveDataHandler>;

    void OnSave();
    void LoadSaveData();
    std::vector<ISaveable*> SaveablesList() const { return {_saveables.begin(), _saveables.end()}; }

    std::string _identifier; // without one nothing is saved
    std::vector<Ref<ISaveable>> _saveables;
};
