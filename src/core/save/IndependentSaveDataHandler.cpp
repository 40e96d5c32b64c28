/*
 * Stores the state of the listed objects together in one record, which stands under the handler's
 * identifier among the "other" records of PersistentDataManager. OnStart subscribes to the
 * messages for saving and loading, but only when there is an identifier. LoadSaveData prefers the
 * common record and turns to the objects' own ones only while that doesn't exist.
 */
#include "core/save/IndependentSaveDataHandler.h"

#include "core/messages/LevelMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"

COMPONENT(IndependentSaveDataHandler)
    .field("identifier", &IndependentSaveDataHandler::_identifier)
    .field("saveables", &IndependentSaveDataHandler::_saveables);

void IndependentSaveDataHandler::OnStart()
{
    if (_identifier.empty())
        return;
    Messenger::AddPersistentListener<CLevelSave, &IndependentSaveDataHandler::OnSave>(this);
    Messenger::AddPersistentListener<NStartChunkLoaded, &IndependentSaveDataHandler::LoadSaveData>(this);
}

void IndependentSaveDataHandler::OnSave()
{
    Json records = Json::Object();
    SaveDataUtils::SaveSaveables(records, SaveablesList());
    // Goes entry by entry into the record that is already there, so what an object stored earlier
    // stays when it writes nothing this time.
    PersistentDataManager::SetOtherData(_identifier, "", [&](SaveData& data) {
        for (const auto& [guid, record] : records.members())
            data.SetJsonNode(guid, record);
    });
}

void IndependentSaveDataHandler::LoadSaveData()
{
    if (PersistentDataManager::HasOtherData(_identifier)) {
        SaveDataUtils::LoadSaveables(PersistentDataManager::GetOtherData(_identifier).data(),
                                     SaveablesList());
        return;
    }
    // Saves from before the handler have the objects by themselves.
    for (ISaveable* saveable : SaveablesList()) {
        // A null entry in the list asks with an empty identifier, for which no record is found, so
        // hasAny() is false and Load isn't called through null.
        ImmutableJSONSaveData record =
            PersistentDataManager::GetOtherData(saveable ? saveable->identifier() : "");
        if (record.hasAny()) // else it stays as authored
            saveable->Load(record);
    }
}
