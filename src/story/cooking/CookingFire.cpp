/*
 * Leads the hero to a place before the fire, shows in a pot what the next recipe needs, and trades
 * the ingredients for a creature. OnInteract makes the fire his walking target; on arrival
 * OnPlayerInPlace hands over to the derived class through Arrive. BeginCooking must come before
 * EndCooking, since both work on the recipe at _recipeIndex and EndCooking moves it on. That index
 * is saved, and from it OnLoaded brings back the creatures of the recipes already cooked.
 */
#include "story/cooking/CookingFire.h"

#include "ai/DettectionZones.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/StoryMessages.h"
#include "core/save/Guid.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "movement/mover/CharacterMover.h"
#include "movement/mover/Standstill.h"
#include "player/PlayerCharacter.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "story/cooking/Recipe.h"

COMPONENT(CookingFire)
    .base<SimpleInteractableBase>()
    .with(Appearance::describe)
    .needs("ingredientPotParent", &CookingFire::_ingredientPotParent)
    .field("ingredientSpotList", &CookingFire::_ingredientSpotList)
    .field("availableIngredientColor", &CookingFire::_availableIngredientColor)
    .field("missingIngredientColor", &CookingFire::_missingIngredientColor)
    .needs("playerInRangeDettector", &CookingFire::_playerInRangeDettector)
    .needs("playerPosition", &CookingFire::_playerPosition)
    .field("cookFoodSound", &CookingFire::_cookFoodSound)
    .field("cookFoodDoneSound", &CookingFire::_cookFoodDoneSound)
    .saved("RecipeIndex", &CookingFire::_recipeIndex)
    .call("CompleteInteraction", &CookingFire::CompleteInteraction);

// ---- The hero goes to his place ----

void CookingFire::OnInteract(IInteractor& interactor)
{
    _playerMover = interactor.mover();
    if (!_playerMover)
        return;
    _playerInPlace = false;
    _playerMover->SetTargetOverrider(this);
    _patience.Start(this, LetGoWhenStuck());
}

Vector3 CookingFire::position() const
{
    return _playerPosition->transform().position();
}

void CookingFire::OnPlayerInPlace(CharacterMover& mover)
{
    if (std::exchange(_playerInPlace, true))
        return;
    // Once he has arrived he stands still, which LetGoWhenStuck would take for being stuck and
    // release him half a second later, in the middle of what Arrive starts.
    _patience.Stop();
    Arrive(mover);
}

/// Where no way leads to the fire he would stand for ever.
Routine CookingFire::LetGoWhenStuck()
{
    constexpr float patience = 0.5f;
    Standstill standing;
    // Looks once a frame how long he has stood in one spot. After more than half a second he
    // counts as stuck and is released without Arrive being called.
    while (standing.SecondsAt(_playerMover->position()) <= patience) {
        co_await NextFrame{};
        if (!_playerMover)
            co_return;
    }
    CompleteInteraction();
}

void CookingFire::CompleteInteraction()
{
    _inStory = false;
    if (_playerMover)
        _playerMover->RemoveTargetOverrider(this);
}

// ---- Cooking ----

bool CookingFire::CanDoCurrentRecipe() const
{
    // Stays false when no recipe is left. A recipe with an empty item list counts as doable.
    bool canDo = false;
    if (const Recipe* recipe = currentRecipe())
        recipe->GetRecipeStatus(canDo);
    return canDo;
}

// Needs a current recipe; CanDoCurrentRecipe is false without one, so ask that first. An item
// listed twice is taken out twice, one piece each time.
void CookingFire::BeginCooking()
{
    AudioUtils::PlaySound(_cookFoodSound);
    SetRecipeVisible(false, true);
    _inStory = true;
    for (const Ref<ItemId>& item : currentRecipe()->itemList())
        InventorySaveDataManager::TryRemoveItem(item, 1);
}

void CookingFire::EndCooking()
{
    AudioUtils::PlaySound(_cookFoodDoneSound);
    // Before the index moves on, because it goes into the creature's id: the third recipe gives an
    // id ending in ":2", and OnLoaded must arrive at the same one.
    SpawnAgent(_recipeIndex);
    ++_recipeIndex;
    UpdateShowRecipe(true);
}

void CookingFire::SpawnAgent(int index)
{
    if (const Recipe* recipe = RecipeAt(index))
        SpawnOnce(recipe->rewardTemplate(), identifier() + ":" + std::to_string(index), transform());
}

// ---- The pot that shows what is needed ----

bool CookingFire::isPlayerNear() const
{
    return _playerInRangeDettector->count() > 0;
}

void CookingFire::UpdateShowRecipe(bool animate)
{
    SetRecipeVisible(isPlayerNear() && HasCurrentRecipe(), animate);
}

void CookingFire::SetRecipeVisible(bool show, bool animate)
{
    // Only an animated call may stop here. ManualAwake calls without animation while
    // _isShowingRecipe is still false, and the pot must be brought to its scale whatever size it
    // has in the scene.
    if (animate && _isShowingRecipe == show)
        return;
    _isShowingRecipe = show;
    if (show)
        UpdateIngredientSpots();
    Transform& pot = _ingredientPotParent->transform();
    Tween::KillAll(pot);
    if (animate)
        Tween::Scale(pot, show ? 1 : 0, 1).SetEase(Ease::OutCubic);
    else
        pot.SetLocalScale(Vector3(show ? 1 : 0));
}

void CookingFire::UpdateIngredientSpots()
{
    const Recipe* recipe = currentRecipe();
    if (!recipe)
        return;
    bool canDo = false;
    std::vector<Recipe::Ingredient> ingredients = recipe->GetRecipeStatus(canDo);
    // Spots are matched to ingredients by index. With five spots and three ingredients, spots 3
    // and 4 are switched off; with more ingredients than spots, the rest isn't shown.
    for (size_t i = 0; i < _ingredientSpotList.size(); ++i) {
        if (!_ingredientSpotList[i])
            continue;
        Image& spot = *_ingredientSpotList[i];
        spot.SetEnabled(i < ingredients.size());
        if (!spot.enabled())
            continue;
        spot.SetSprite(ingredients[i].item->guiData().sprite);
        spot.SetColor(ingredients[i].isAvailable ? _availableIngredientColor : _missingIngredientColor);
    }
}

void CookingFire::OnInventoryItemUpdate(NInventoryItemUpdate& update)
{
    UpdateIngredientSpots();
    OnInventoryChanged(update);
}

// ---- Its life ----

std::string CookingFire::identifier() const
{
    return GuidOf(object());
}

void CookingFire::OnLoaded()
{
    _recipeIndex = std::max(_recipeIndex, 0);
    // The save may count more recipes than there are now: with 5 saved and 3 present, the
    // creatures 0 to 2 come and HasCurrentRecipe is false.
    for (int i = 0; i < std::min(_recipeIndex, recipeCount()); ++i)
        SpawnAgent(i);
}

Routine CookingFire::ManualAwake()
{
    UpdateShowRecipe(false);
    co_return;
}

Routine CookingFire::ManualStart()
{
    _playerInRangeDettector->onChanged().Add(this, &CookingFire::OnZoneChanged);
    co_return;
}

void CookingFire::OnEnable()
{
    Messenger::AddListener<NInventoryItemUpdate, &CookingFire::OnInventoryItemUpdate>(this);
}

void CookingFire::OnDisable()
{
    CompleteInteraction();
}

void CookingFire::OnDestroy()
{
    if (_ingredientPotParent)
        Tween::KillAll(_ingredientPotParent->transform());
}
