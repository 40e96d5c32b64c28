#include "screens/popups/ItemPopups.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "progress/inventory/ItemId.h"

#include <charconv>

COMPONENT(ReceiveItemPopup).base<BasePopup>();
COMPONENT(InstrumentLevelupPopup)
    .base<BasePopup>()
    .needs("levelNumber", &InstrumentLevelupPopup::_levelNumber);

bool ReceiveItemPopup::OnOpen(const std::vector<std::string>& fields)
{
    _currentItem = ItemIdTransitionHelper::GetItemId(fields[0]);
    return bool(_currentItem);
}

bool ReceiveItemPopup::UpdateContent()
{
    if (!_currentItem || !_currentItem->inventoryData().sprite)
        return false;
    const ItemInventoryData& data = _currentItem->inventoryData();
    SetIcon(data.sprite);
    SetTitle(data.title.text());
    SetDescription(data.description.text());
    return true;
}

bool InstrumentLevelupPopup::OnOpen(const std::vector<std::string>& fields)
{
    _level = 0;
    const std::string& number = fields[0];
    return std::from_chars(number.data(), number.data() + number.size(), _level).ec == std::errc();
}

/// The hero never waits for it, whoever asked.
bool InstrumentLevelupPopup::UpdateContent()
{
    stopPlayerInput = false;
    _levelNumber->SetText(std::to_string(_level));
    return true;
}
