#pragma once

#include "engine/assets/Asset.h"

/// A whole save as it stands in a slot's file; authored as a ".save" file.
class SaveStateFile : public Asset {
public:
    std::string text;
};

/// The states from which makers can play on, in the order of their list.
class IntegratedSaveStates : public Asset {
public:
    const std::vector<Ref<SaveStateFile>>& saveFiles() const { return _saveFiles; }

private:
    friend struct Description<IntegratedSaveStates>;

    std::vector<Ref<SaveStateFile>> _saveFiles;
};
