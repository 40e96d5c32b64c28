#pragma once

#include "engine/event/Listening.h"
#include "ui/panels/RootPanel.h"

#include <vector>

class Image;
class Label;
class ScrollView;
class Sprite;
struct Achievement;

/// An achievement in the list, and how far the player is with it.
class AchievementRow : public Component {
public:
    void SetData(const Achievement& achievement);

private:
    friend struct Description<AchievementRow>;

    Ref<Image> _icon;
    Ref<Label> _title;
    Ref<Label> _description;
    Ref<Label> _progress; // "2 / 3"; empty where it is one thing
    Ref<Sprite> _iconOpen;
    Ref<Sprite> _iconCompleted;
};

/// What the player has achieved in this game, and what else there is. The pause menu leads here.
class AchievementsPanel : public RootPanel {
public:
    bool coversHud() const override { return true; }
    bool makesWayForCutscenes() const override { return true; }

    void Initialise() override;

protected:
    void OnShowStart() override;
    void OnHideStart() override;
    void OnClickClose(StandardButton& button) override;

private:
    friend struct Description<AchievementsPanel>;

    Ref<StandardButton> _btnClose;
    Ref<ScrollView> _list;
    Ref<AchievementRow> _rowTemplate;
    std::vector<Ref<AchievementRow>> _rows; // one for each

    Listening _whileShown;
};
