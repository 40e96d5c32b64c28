/*
 * Goes through the objects of one scene or template after another and logs those whose saved state
 * would be lost or mixed with another's. Look first hands the GuidComponents of a root to LookAt,
 * which notes where each identity was met first, then checks the saveables of that root. The notes
 * stay from call to call, which is how a clash between two scenes shows up.
 */
#include "core/save/IdentityCheck.h"

#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"

static std::string PlaceOf(const Component& component, const std::string& file)
{
    return file + ", " + component.object().path();
}

/// What is spawned is looked at in its template, everything else where it is placed.
static bool IsLookedAt(const Component& component, bool isScene)
{
    bool isSpawned = component.GetInParents<IMadeBySave>(true);
    // In a scene, what carries IMadeBySave itself still counts; what merely lies below it doesn't.
    return isScene ? !isSpawned || component.Get<IMadeBySave>() : isSpawned;
}

void IdentityCheck::Look(const std::string& file, const std::vector<SceneObject*>& roots)
{
    bool isScene = file.ends_with(".scene.json");
    std::string scope = isScene ? "" : file; // each spawned object keeps its own records
    for (const SceneObject* root : roots) {
        for (GuidComponent* identity : root->GetAllInChildren<GuidComponent>(true))
            if (IsLookedAt(*identity, isScene))
                LookAt(*identity, file, scope);

        // Has to follow the loop over identities, because it stays silent about those that LookAt
        // has put into _doubled.
        for (ISaveable* saveable : root->GetAllInChildren<ISaveable>(true)) {
            auto& component = dynamic_cast<Component&>(*saveable);
            if (!IsLookedAt(component, isScene))
                continue;
            std::string identifier = saveable->identifier();
            // The type is part of the key, so components of different types may share an
            // identifier; only a second one of the same type fails to go in.
            bool isNew = _records.insert(scope + identifier + " " + component.type().name).second;
            if (identifier.empty())
                Log::Content(PlaceOf(component, file),
                             component.type().name + " is never saved: it needs a GuidComponent");
            else if (!isNew && !_doubled.count(scope + identifier))
                Log::Content(PlaceOf(component, file),
                             component.type().name + " shares its saved state with another one");
        }
    }
}

void IdentityCheck::LookAt(GuidComponent& identity, const std::string& file, const std::string& scope)
{
    std::string place = PlaceOf(identity, file);
    if (!identity.isLasting()) {
        if (!identity.Get<IMadeBySave>()) // those are given one
            Log::Content(place, "has no identity to be saved by. Give it, or what it is part of, one like "
                                "\"GuidComponent\": {\"guid\": \"" +
                                    NewGuid() + "\"}");
        return;
    }
    auto [owner, isNew] = _owners.emplace(scope + identity.guid(), place);
    if (isNew)
        return;
    // Entered before the look upwards, so that parts further down find it: a copied branch with
    // three identities brings one message, about its top, provided that the top is met first.
    _doubled.insert(scope + identity.guid());
    GuidComponent* above = identity.Above();
    if (!above || !_doubled.count(scope + above->guid())) // else it is told already
        Log::Content(place, "has the identity of " + owner->second + ": both would share their saved state");
}
