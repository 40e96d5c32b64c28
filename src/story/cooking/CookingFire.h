#pragma once

#include "ai/agents/AgentSpawner.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/ISaveable.h"
#include "engine/run/RoutineSlot.h"
#include "player/interaction/SimpleInteractableBase.h"

class Image;
class PlayerZone;
class Recipe;
class SoundEventEmitter;
struct NInventoryItemUpdate;

/// Base of the fires where the hero cooks one recipe after the other. While he is near, a pot above the fire shows what
/// the next one needs. He walks to his place before it, and for each recipe a creature comes out of the fire.
class CookingFire : public SimpleInteractableBase,
                    public ISaveable,
                    public IOrvanelBehaviour,
                    public ITargetOverrider,
                    public Appearance {
public:
    void OnInteract(IInteractor& interactor) override;
    /// Lets the hero go.
    void CompleteInteraction();

    Vector3 position() const override;
    float triggerDistance() const override { return 0.2f; }
    void OnHitTarget(CharacterMover& mover) override { OnPlayerInPlace(mover); }
    /// It counts once for each interaction.
    void OnPlayerInPlace(CharacterMover& mover);

    std::string identifier() const override;
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;
    Routine ManualAwake() override;
    Routine ManualStart() override;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    friend struct Description<CookingFire>;

    // What it cooks.
    virtual int recipeCount() const = 0;
    virtual Recipe* RecipeAt(int index) const = 0; // may be none

    virtual void Arrive(CharacterMover& mover) = 0;
    virtual void OnZoneChanged() = 0;
    virtual void OnInventoryChanged(NInventoryItemUpdate&) {}

    bool HasCurrentRecipe() const { return _recipeIndex < recipeCount(); }
    Recipe* currentRecipe() const { return HasCurrentRecipe() ? RecipeAt(_recipeIndex) : nullptr; }
    bool CanDoCurrentRecipe() const;
    bool isPlayerNear() const;

    /// The pot goes, and the ingredients into it.
    void BeginCooking();
    /// The creature comes, and it is the next recipe's turn.
    void EndCooking();

    void UpdateShowRecipe(bool animate);
    void SetRecipeVisible(bool show, bool animate);

    int _recipeIndex = 0; // so many are cooked
    bool _playerInPlace = false;
    bool _inStory = false; // something is cooking

private:
    Routine LetGoWhenStuck();
    void SpawnAgent(int index);
    void UpdateIngredientSpots();
    void OnInventoryItemUpdate(NInventoryItemUpdate& update);

    Ref<SceneObject> _ingredientPotParent;
    std::vector<Ref<Image>> _ingredientSpotList;
    Color _availableIngredientColor, _missingIngredientColor;
    Ref<PlayerZone> _playerInRangeDettector;
    Ref<SceneObject> _playerPosition;
    Ref<SoundEventEmitter> _cookFoodSound, _cookFoodDoneSound;

    bool _isShowingRecipe = false;
    Ref<CharacterMover> _playerMover;
    RoutineSlot _patience;
};
