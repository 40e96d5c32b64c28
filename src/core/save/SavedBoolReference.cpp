#include "core/save/SavedBoolReference.h"

#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"

ASSET(SavedBoolReference).base<GuidAsset>();

bool SavedBoolReference::value() const
{
    return PersistentDataManager::GetOtherData(guid()).GetBool("value");
}

void SavedBoolReference::SetValue(bool value)
{
    PersistentDataManager::SetOtherData(guid(), "", [&](SaveData& data) { data.SetBool("value", value); });
    _onChanged();
}
