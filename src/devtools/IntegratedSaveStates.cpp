#include "devtools/IntegratedSaveStates.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"

ASSET(SaveStateFile);
ASSET(IntegratedSaveStates).field("saveFiles", &IntegratedSaveStates::_saveFiles);

static const Assets::Loader loader(".save", [](const Files::Path& file, std::string& problem) -> Object* {
    std::optional<std::string> text = Files::Read(file);
    if (!text) {
        problem = "can't be read";
        return nullptr;
    }
    auto* state = new SaveStateFile;
    state->text = std::move(*text);
    return state;
});
