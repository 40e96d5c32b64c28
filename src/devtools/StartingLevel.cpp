#include "core/levels/LevelSettings.h"
#include "core/levels/LevelStart.h"
#include "core/lifetime/LoadManager.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/SaveManager.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "levels/doors/LevelEditorSpawnPoint.h"
#include "progress/inventory/ItemId.h"
#include "screens/menu/SplashUIController.h"

/// Begins to play in a level as soon as its scene is there, apart from the player's own saves: for levels in which
/// makers try things out. The hero stands at the `LevelEditorSpawnPoint` when there is one.
struct StartingLevel : Component {
    void OnStart() override
    {
        Scenes::Keep(object());
        Messenger::AddPersistentListener<LoadMessages::NLoadPersistentComplete, &StartingLevel::PrepareTexts>(
            this);
        LoadManager::LoadPersistentScenes();
    }

    void PrepareTexts()
    {
        auto* settings =
            Assets::Load<ImportantInitialiseAssetSettings>("settings/Important Initialise Settings");
        settings->Initialise({this, &StartingLevel::Begin});
    }

    void Begin()
    {
        Json bag = Json::Object();
        for (const Ref<ItemId>& each : items)
            if (each)
                bag.Set(each->name(), 1);
        Json start = Json::Object();
        start.Set("LevelIdentifier", level->levelName());
        start.Set("Entry", true);
        Json save = Json::Object();
        save.Set("level", start);
        save.Set("inventory", bag);
        Messenger::AddPersistentListener<NStartChunkLoaded, &StartingLevel::OnLoaded>(this);
        Messenger::AddMutator<CPlayerLoadPosition, &StartingLevel::PlaceHero>(this);
        SaveManager::LoadFromText(save.ToText());
    }

    void OnLoaded() { Messenger::Dispatch(NStartedWithEditorSpawnPoint{}); }

    void PlaceHero(CPlayerLoadPosition& message)
    {
        if (const LevelEditorSpawnPoint* start = Messenger::Ask<QGetEditorSpawnPoint>().result) {
            message.position = start->transform().position();
            message.rotation = start->transform().rotation();
        }
        Destroy(&object());
    }

    Ref<LevelSettings> level;
    std::vector<Ref<ItemId>> items; // in the bag from the beginning
};

COMPONENT(StartingLevel).needs("level", &StartingLevel::level).field("items", &StartingLevel::items);
