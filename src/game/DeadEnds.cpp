#include "game/DeadEnds.h"

#include "ai/minds/AIController.h"
#include "ai/minds/MindContracts.h"
#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/levels/GameSettings.h"
#include "core/levels/SpawnPointSearch.h"
#include "core/save/ISaveable.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/DialogueSettings.h"
#include "engine/assets/Assets.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/run/Log.h"
#include "figures/BaseCharacterAnimation.h"
#include "levels/doors/LevelLoader.h"
#include "levels/doors/LevelSpawnPoint.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/interaction/InteractionContracts.h"
#include "progress/quests/QuestSettings.h"
#include "screens/tabs/map/MapPlaces.h"
#include "screens/tabs/map/MapQuestMarker.h"
#include "screens/tabs/map/MapUI.h"
#include "story/parks/Park.h"
#include "tunes/TuneContracts.h"

static std::string PlaceOf(const std::string& file, const SceneObject& object)
{
    return file + ", " + object.path();
}

/// What its fields say. References are written as the paths of their objects.
static Json Written(Component& component)
{
    Json fields = Json::Object();
    for (const Type* type = &component.type(); type; type = type->base)
        for (const Field& field : type->fields)
            fields.Set(field.name, field.write(static_cast<Object*>(&component)));
    return fields;
}

// ---- Volumes and music ----

/// Those whose meetings the components of the object are told.
static std::vector<Collider*> CollidersOf(const SceneObject& object)
{
    std::vector<Collider*> all = object.GetAll<Collider>();
    if (const auto* body = object.Get<RigidBody>())
        for (Collider* each : object.GetAllInChildren<Collider>(true))
            if (&each->object() != &object && each->GetInParents<RigidBody>(true) == body)
                all.push_back(each);
    return all;
}

static void LookAtVolume(const std::string& file, const Component& component)
{
    if (!dynamic_cast<const IDetectionRadius*>(&component))
        return;
    std::vector<Collider*> colliders = CollidersOf(component.object());
    if (std::none_of(colliders.begin(), colliders.end(), [](Collider* each) { return each->isTrigger(); }))
        Log::Content(PlaceOf(file, component.object()),
                     component.type().name + " never notices anybody: " +
                         (colliders.empty() ? "it needs a collider with isTrigger"
                                            : "its collider is no trigger; it needs isTrigger"));
}

static void LookAtMusic(const std::string& file, const Component& component)
{
    bool isReached =
        dynamic_cast<const ITuneReactor*>(&component) || dynamic_cast<const ITuneImpactReactor*>(&component);
    if (isReached && !component.Get<Collider>())
        Log::Content(PlaceOf(file, component.object()),
                     component.type().name + " never hears music: it needs a collider");
}

static void LookAtUse(const std::string& file, const Component& component)
{
    bool makesItsOwn = dynamic_cast<const IAIEvent*>(&component);
    if (dynamic_cast<const IInteractionObject*>(&component) && !makesItsOwn &&
        CollidersOf(component.object()).empty())
        Log::Content(PlaceOf(file, component.object()),
                     component.type().name + " can't be used: it needs a collider");
}

// ---- What others have to bring about ----

using Components = std::vector<Component*>;

static void CollectTexts(const Json& written, std::set<std::string>& texts);

static void LookAtUntriggeredDoors(const std::string& file, const Components& all)
{
    std::set<std::string> named;
    for (Component* each : all)
        if (!dynamic_cast<LevelLoader*>(each))
            CollectTexts(Written(*each), named);
    for (Component* each : all)
        if (dynamic_cast<LevelLoader*>(each) && !named.count(each->object().path()))
            Log::Content(PlaceOf(file, each->object()),
                         "LevelLoader is never triggered: no zone names it in its effects");
}

static void LookAtPark(const std::string& file, const Park& park, const Components& all)
{
    Json fields = Written(const_cast<Park&>(park));
    std::string place = PlaceOf(file, park.object());
    if (fields["checkpoint"].isNull())
        Log::Content(place + ", Park.checkpoint", "isn't set: who is caught has nowhere to begin anew");
    bool hasSigns = std::any_of(all.begin(), all.end(), [&](Component* each) {
        Json signs = each->type().name == "ParkSignManager" ? Written(*each) : Json();
        return signs["park"].AsText() == park.object().path() &&
               !signs["completeRequirements"].items().empty();
    });
    if (fields["showSigncounterHud"].AsBool() && !hasSigns)
        Log::Content(place, "has no signs to count: no ParkSignManager with completeRequirements names the "
                            "park; one without signs needs \"showSigncounterHud\": false");
}

/// Once a SavedEffectController has done its work, what triggered it rests after each load, and isn't complete.
static void LookAtMemories(const std::string& file, const Components& all)
{
    std::map<std::string, std::string> memories; // by the paths of what triggers them
    std::set<std::string> restored;              // by others, as a TuneMover completes its tune again
    for (Component* each : all) {
        Json fields = Written(*each);
        fields.Set("requirements", Json()); // which it only asks
        if (each->type().name == "SavedEffectController")
            memories[fields["trigger"].AsText()] = each->object().path();
        else if (dynamic_cast<ISaveable*>(each))
            CollectTexts(fields, restored);
    }
    for (Component* each : all) // of several conditions on one object, another one may be meant
        if (each->object().GetAll<IInteractionRequirement>().size() > 1)
            memories.erase(each->object().path());
    for (Component* each : all) {
        std::set<std::string> asked;
        Json fields = Written(*each);
        CollectTexts(fields["requirements"], asked);
        if (each->type().name == "ToggleObjectOnComplete")
            CollectTexts(fields["trigger"], asked);
        for (const std::string& path : asked)
            if (auto memory = memories.find(path); memory != memories.end() && !restored.count(path))
                Log::Content(PlaceOf(file, each->object()),
                             each->type().name + " asks \"" + path +
                                 "\", which is never complete again after a load; \"" + memory->second +
                                 ":SavedEffectController\" remembers it");
    }
}

/// Who doesn't say where he comes to appears at the first of a scene.
static void LookAtStarts(const std::string& file, const Components& all)
{
    bool isFirst = true;
    for (Component* each : all)
        if (auto* start = dynamic_cast<LevelSpawnPoint*>(each); start && !std::exchange(isFirst, false))
            if (start->spawnPointName().empty())
                Log::Content(
                    PlaceOf(file, each->object()),
                    "nobody ever appears at this LevelSpawnPoint: it isn't the first here, and needs a "
                    "spawnPointName");
}

// ---- Ways ----

static std::vector<SceneReferenceField> ScenesOf(const LevelSettings& level)
{
    if (auto* single = dynamic_cast<const SingleLevelSettings*>(&level))
        return single->allScenes();
    std::vector<SceneReferenceField> scenes;
    if (auto* chunked = dynamic_cast<const ChunkedLevelSettings*>(&level)) {
        scenes.push_back(chunked->sceneParent());
        for (const LevelChunkData& chunk : chunked->chunks())
            scenes.push_back(chunk.scene);
    }
    return scenes;
}

static void LookAtDoor(const std::string& file, Component& component)
{
    auto* door = dynamic_cast<LevelLoader*>(&component);
    if (!door || !door->targetLevel())
        return;
    std::string name = Written(component)["targetSpawnPointName"].AsText();
    std::vector<SceneReferenceField> scenes = ScenesOf(*door->targetLevel());
    if (!name.empty() && std::none_of(scenes.begin(), scenes.end(), [&](const SceneReferenceField& scene) {
            return HasSpawnPoint(scene.scenePath, name);
        }))
        Log::Content(PlaceOf(file, component.object()) + ", LevelLoader.targetSpawnPointName",
                     "the level \"" + door->targetLevel()->levelName() + "\" has no spawn point \"" + name +
                         "\"");
}

/// Each scene bakes its own: of two that share a file, one has the other's ground.
void DeadEnds::LookAtGround(const std::string& file, Component& component, Cast& cast)
{
    if (!dynamic_cast<NavigationSurface*>(&component))
        return;
    std::string baked = Written(component)["baked"].AsText(), place = PlaceOf(file, component.object());
    if (Assets::Exists(baked))
        cast.grounds.push_back({baked, component.transform().position(), component.transform().rotation()});
    if (auto [first, isNew] = _baked.emplace(baked, place); !isNew && !baked.empty())
        Log::Content(place + ", NavigationSurface.baked", "is also that of " + first->second);
}

/// Whoever appears too far from all ground can never move.
void DeadEnds::LookAtFooting(const Cast& cast)
{
    std::vector<SceneObject*> grounds;
    for (const Cast::Ground& each : cast.grounds) {
        grounds.push_back(&SceneObject::Create("Ground", nullptr));
        grounds.back()->transform().SetPosition(each.position);
        grounds.back()->transform().SetRotation(each.rotation);
        grounds.back()->Add<NavigationSurface>().SetMesh(Assets::Load<NavigationMesh>(each.baked));
    }
    for (const auto& [place, position] : cast.starts)
        if (!grounds.empty() && !Navigation::Nearest(position, CharacterMoverNavmesh::farthestStart))
            Log::Content(place, "nobody can walk from this LevelSpawnPoint: it stands off the ground");
    for (SceneObject* each : grounds)
        DestroyNow(each);
}

// ---- Minds ----

/// All that stand anywhere in it.
static void CollectTexts(const Json& written, std::set<std::string>& texts)
{
    if (written.isText())
        texts.insert(written.AsText());
    for (const Json& item : written.items())
        CollectTexts(item, texts);
    for (const auto& [name, value] : written.members())
        CollectTexts(value, texts);
}

void DeadEnds::LookAtMind(const std::string& file, const SceneObject& mind)
{
    auto* controller = mind.Get<AIController>();
    const IAIStateChooser* start = controller ? controller->start() : nullptr;
    std::vector<AIState*> states = mind.GetAllInChildren<AIState>(true);
    for (const AIState* state : states) {
        IAIEvent* event = nullptr;
        bool begins =
            start == state || (start && start->HasTransitionToStateChooser(*state, event, false, true));
        if (!begins && std::none_of(states.begin(), states.end(), [&](const AIState* each) {
                return each != state && each->HasTransitionToStateChooser(*state, event, true, true);
            }))
            Log::Content(file, "nothing leads to \"" + state->object().name() + "\"");
    }
}

/// One who begins by following a path needs it, unless zones give him ways.
static void LookAtWay(const std::string& file, Component& component)
{
    const auto* mind = component.GetInParents<AIController>(true);
    const auto* state = component.Get<AIState>();
    if (component.type().name != "FollowPathBehaviour" || !mind || !state || mind->start() != state ||
        !Written(component)["pathFollower"].isNull())
        return;
    std::vector<Component*> parts = mind->object().GetAllInChildren<Component>(true);
    if (std::none_of(parts.begin(), parts.end(),
                     [](Component* each) { return each->type().name == "PatrolZoneEvent"; }))
        Log::Content(PlaceOf(file, component.object()) + ", FollowPathBehaviour.pathFollower",
                     "isn't set: he has no path to follow");
}

// ---- Who and what is where ----

void DeadEnds::Cast::Add(const Cast& other)
{
    hasCamera |= other.hasCamera;
    starts.insert(other.starts.begin(), other.starts.end());
    grounds.insert(grounds.end(), other.grounds.begin(), other.grounds.end());
    present.insert(other.present.begin(), other.present.end());
    dialogues.insert(other.dialogues.begin(), other.dialogues.end());
    places.insert(other.places.begin(), other.places.end());
}

static CharacterIds CharacterNamed(const Json& name)
{
    CharacterIds character = CharacterIds::None;
    Value::Kind<CharacterIds>::Read(name, character, Value::LoggingReader());
    return character;
}

void DeadEnds::Collect(const Json& written, const std::string& place, Cast& cast)
{
    for (const Json& item : written.items())
        Collect(item, place, cast);
    for (const auto& [name, value] : written.members()) {
        if (name == "dialogueId" && !value.AsText().empty())
            cast.dialogues.emplace(value.AsText(), place);
        else if (name == "dialogueCharacterOverrider" || (name == "character" && written.Has("target")))
            cast.present.insert(CharacterNamed(value)); // something stands in for him
        Collect(value, place, cast);
    }
}

static void CollectPlaces(const MapUI& map, const SceneObject& below, std::set<std::string>& places)
{
    for (const SceneObject* child : below.children()) {
        if (map.TryGetLocation(child->name()))
            places.insert(child->name());
        CollectPlaces(map, *child, places);
    }
}

void DeadEnds::Look(const std::string& file, const std::vector<SceneObject*>& roots)
{
    bool isScene = file.ends_with(".scene.json");
    Cast& cast = _scenes[isScene ? Assets::AddressOf(file) : ""];
    Components all; // of a scene
    for (const SceneObject* root : roots) {
        if (file.ends_with(".mind"))
            LookAtMind(file, *root);
        for (const MapUI* map : root->GetAllInChildren<MapUI>(true))
            CollectPlaces(*map, map->object(), _maps[map->object().name()]);
        if (!isScene)
            continue; // whoever places it may give it what it lacks
        for (Component* component : root->GetAllInChildren<Component>(true)) {
            all.push_back(component);
            cast.hasCamera |= bool(dynamic_cast<Camera*>(component));
            LookAtVolume(file, *component);
            LookAtMusic(file, *component);
            LookAtUse(file, *component);
            LookAtWay(file, *component);
            LookAtDoor(file, *component);
            LookAtGround(file, *component, cast);
            std::string place = PlaceOf(file, component->object());
            if (dynamic_cast<LevelSpawnPoint*>(component))
                cast.starts.emplace(place, component->transform().position());
            Collect(Written(*component), place, cast);
            if (auto* character = dynamic_cast<BaseCharacterAnimation*>(component))
                cast.present.insert(character->characterId());
            if (dynamic_cast<MapReferenceLocation*>(component))
                cast.places.emplace(component->object().name(), place);
            if (dynamic_cast<MapQuestMarker*>(component))
                _markers.emplace(component->object().name(), place);
            if (dynamic_cast<QuestReferenceLocation*>(component))
                _questPlaces.emplace(component->object().name(), place);
        }
    }
    LookAtUntriggeredDoors(file, all);
    LookAtStarts(file, all);
    LookAtMemories(file, all);
    for (Component* component : all)
        if (auto* park = dynamic_cast<Park*>(component))
            LookAtPark(file, *park, all);
}

static bool IsTask(const std::string& name)
{
    for (const std::string& file : Assets::WithEnding(".quest.json"))
        if (const auto* quest = dynamic_cast<QuestSettings*>(Assets::Find(file)))
            for (const QuestTaskData& task : quest->tasks)
                if (task.taskName == name)
                    return true;
    return false;
}

void DeadEnds::LookAtLevels() const
{
    DialogueMasterSettings* dialogues = DialogueMasterSettings::instance();
    for (const std::string& file : Assets::WithEnding(".asset.json")) {
        auto* level = dynamic_cast<LevelSettings*>(Assets::Find(file));
        if (!level)
            continue;
        Cast cast;
        for (const SceneReferenceField& scene : ScenesOf(*level))
            if (auto found = _scenes.find(scene.scenePath); found != _scenes.end())
                cast.Add(found->second);
        if (!cast.hasCamera)
            Log::Content(file, "its scenes have no camera, so nothing is seen: templates/GameCamera is one");
        if (cast.starts.empty())
            Log::Content(file, "its scenes have no LevelSpawnPoint at which the hero could appear");
        LookAtFooting(cast);
        cast.present.insert({CharacterIds::None, CharacterIds::Orvanel}); // the hero is everywhere

        for (const auto& [name, place] : cast.dialogues) {
            DialogueSettings* dialogue = dialogues ? dialogues->TryGetDialogue(name) : nullptr;
            if (!dialogue || dialogue->importance == DialogueImportance::Critical)
                continue;
            for (CharacterIds who : dialogue->involvedCharacters())
                if (!cast.present.count(who))
                    Log::Content(place, "\"" + name + "\" is never said: " +
                                            Value::Kind<CharacterIds>::Write(who).AsText() +
                                            " isn't in the level");
        }

        if (level->mapType().empty())
            continue;
        auto map = _maps.find(level->mapType());
        if (map == _maps.end()) {
            Log::Content(file + ", mapType", "there is no map \"" + level->mapType() + "\"");
            continue;
        }
        if (!level->overrideMapPosition().empty() && !map->second.count(level->overrideMapPosition()))
            Log::Content(file + ", overrideMapPosition",
                         "the map has no place \"" + level->overrideMapPosition() + "\"");
        for (const auto& [name, place] : cast.places)
            if (!map->second.count(name))
                Log::Content(place, "the map \"" + level->mapType() + "\" has no place that is called so");
    }
    for (const auto& [name, place] : _markers)
        if (!_questPlaces.count(name))
            Log::Content(place, "leads nowhere: no QuestReferenceLocation is called so");
    for (const auto& [name, place] : _questPlaces)
        if (!_markers.count(name) && !IsTask(name))
            Log::Content(place, "the arrow never leads here: no task or marker is called \"" + name + "\"");
}
