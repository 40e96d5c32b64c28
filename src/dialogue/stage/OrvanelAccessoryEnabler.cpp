/*
 * Switches the hat and mouth objects of a portrait between their normal and their chosen form, on
 * creation and again at each CUpdateDeluxeSkins message.
 */
#include "dialogue/stage/OrvanelAccessoryEnabler.h"

#include "core/messages/StoryMessages.h"
#include "engine/object/Describe.h"
#include "text/settings/SettingsManager.h"

COMPONENT(OrvanelAccessoryEnabler)
    .field("normalMouthAccessories", &OrvanelAccessoryEnabler::_normalMouthAccessories)
    .field("normalHatAccessories", &OrvanelAccessoryEnabler::_normalHatAccessories)
    .field("pipeMouthAccessories", &OrvanelAccessoryEnabler::_pipeMouthAccessories)
    .field("fruitHatAccessories", &OrvanelAccessoryEnabler::_fruitHatAccessories);

void OrvanelAccessoryEnabler::OnCreate()
{
    UpdateSkins();
    Messenger::AddPersistentListener<CUpdateDeluxeSkins, &OrvanelAccessoryEnabler::UpdateSkins>(this);
}

static void Wear(const std::vector<Ref<SceneObject>>& accessories, bool isWorn)
{
    for (SceneObject* each : accessories)
        if (each)
            each->SetActive(isWorn);
}

void OrvanelAccessoryEnabler::UpdateSkins()
{
    // Before the settings are ready the objects stay as they are, until the message comes.
    if (!SettingsManager::isInitialised())
        return;
    bool fruit = SettingsManager::useHatFruit, pipe = SettingsManager::useMouthPipe;
    // Both lists of a pair get opposite values, so one replaces the other. Hat and mouth are
    // independent: fruit can go with a normal mouth.
    Wear(_normalHatAccessories, !fruit);
    Wear(_fruitHatAccessories, fruit);
    Wear(_normalMouthAccessories, !pipe);
    Wear(_pipeMouthAccessories, pipe);
}
