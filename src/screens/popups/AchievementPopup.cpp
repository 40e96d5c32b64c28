#include "engine/object/Describe.h"
#include "progress/achievements/AchievementManager.h"
#include "screens/popups/BasePopup.h"

/// The hero has achieved something.
struct AchievementPopup : BasePopup {
    bool OnOpen(const std::vector<std::string>& fields) override
    {
        _achievement = fields[0];
        return !_achievement.empty();
    }

    bool UpdateContent() override
    {
        stopPlayerInput = false;
        for (const Achievement& each : AchievementManager::all())
            if (AchievementNames::Id(each.title) == _achievement) {
                SetIcon(each.icon());
                SetTitle(each.titleText().text());
                return true;
            }
        return false;
    }

    std::string _achievement;
};

COMPONENT(AchievementPopup).base<BasePopup>();
