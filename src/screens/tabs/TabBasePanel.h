#pragma once

#include "levels/screens/UIController.h"
#include "ui/panels/RootPanel.h"

class MainTabs;

/// A screen with tabs. Bag, quests and map are three of them that look like one: each has its own copy of the
/// same bar.
class TabBasePanel : public RootPanel, public ITabScreen {
public:
    StandardButton* btnClose() const { return _btnClose; }
    MainTabs* mainTabs() const; // may be none

    void ResetTabs() override;
    bool ClosesByItsAction() override;

protected:
    friend struct Description<TabBasePanel>;

    Ref<StandardButton> _btnClose;

private:
    mutable Ref<MainTabs> _mainTabs;
};
