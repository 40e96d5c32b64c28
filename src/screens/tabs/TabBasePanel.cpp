/*
 * Finds the tab bar among a panel's children when first asked and passes tab requests on to it.
 */
#include "screens/tabs/TabBasePanel.h"

#include "engine/object/Describe.h"
#include "screens/tabs/MainTabs.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(TabBasePanel).base<RootPanel>().field("btnClose", &TabBasePanel::_btnClose);

MainTabs* TabBasePanel::mainTabs() const
{
    // A search without result is not remembered, so it is repeated on each call.
    if (!_mainTabs)
        _mainTabs = GetInChildren<MainTabs>(true);
    return _mainTabs;
}

void TabBasePanel::ResetTabs()
{
    if (mainTabs())
        mainTabs()->ResetInteractable();
}

bool TabBasePanel::ClosesByItsAction()
{
    return !mainTabs() || mainTabs()->isOwnTabSelected();
}
