#include "engine/object/Describe.h"
#include "text/settings/SettingsManager.h"

/// Makes its whole object larger for players who want larger texts: where there is no room for the texts alone.
struct GrowsWithText : Component {
    void OnEnable() override
    {
        transform().SetLocalScale(Vector3(SettingsManager::useXLText ? _growth : 1.0f));
    }

    float _growth = 1.2f;
};

COMPONENT(GrowsWithText).field("growth", &GrowsWithText::_growth);
