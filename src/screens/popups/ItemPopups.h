#pragma once

#include "screens/popups/BasePopup.h"

class ItemId;

/// The hero has something new in his bag.
class ReceiveItemPopup : public BasePopup {
public:
    bool OnOpen(const std::vector<std::string>& fields) override;
    bool UpdateContent() override;

private:
    Ref<ItemId> _currentItem;
};

/// His instruments have become better.
class InstrumentLevelupPopup : public BasePopup {
public:
    bool OnOpen(const std::vector<std::string>& fields) override;
    bool UpdateContent() override;

private:
    friend struct Description<InstrumentLevelupPopup>;

    Ref<Label> _levelNumber;
    int _level = 0;
};
