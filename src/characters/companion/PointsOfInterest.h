#pragma once

#include "characters/companion/CompanionMessages.h"
#include "core/lifetime/RegistryComponent.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "dialogue/DialogueReference.h"
#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"
#include "movement/mover/MoverContracts.h"

class INotifyingInteractionRequirement;

/// Something that the companion can notice and go to.
class IQuellipPointOfInterest {
public:
    virtual ~IQuellipPointOfInterest() = default;

    virtual SceneObject& sceneObject() = 0;
    virtual bool isTriggered() const = 0; // it interests him no longer
    virtual Transform& quellipStopPosition() = 0;
    virtual float quellipStopDistance() const = 0;
    /// Something near it that he can come from; may be none.
    virtual SceneObject* quellipEnvironmentElement() = 0;

    double quellipTriggerTime = 0; // when he was there last
};

enum class DialoguePlayOrders { InOrder = 0, Random = 1 };

ENUM_NAMES(DialoguePlayOrders, {DialoguePlayOrders::InOrder, "InOrder"},
           {DialoguePlayOrders::Random, "Random"})

/// Has lines of its own, which are said once or several times.
class QuellipBasePointOfInterest : public RegistryComponent<QuellipBasePointOfInterest>,
                                   public ISaveable,
                                   public IQuellipPointOfInterest {
public:
    SceneObject& sceneObject() override { return object(); }
    bool isTriggered() const override;
    Transform& quellipStopPosition() override;
    float quellipStopDistance() const override { return _quellipStopPosition ? 0 : _quellipStoppingDistance; }
    SceneObject* quellipEnvironmentElement() override { return _quellipEnvironmentElement; }

    /// False when nothing is left to be said, or nobody may speak now.
    virtual bool TryTriggerDialogue();

    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override { data.SetInt("numTriggered", _numTriggered); }
    void Load(const SaveData& data) override;

private:
    friend struct Description<QuellipBasePointOfInterest>;

    bool TryGetDialogueIndex(size_t& index);
    size_t NextIndex() const;

    float _quellipStoppingDistance = 2;
    Ref<SceneObject> _quellipStopPosition;
    Ref<SceneObject> _quellipEnvironmentElement;
    std::vector<DialogueReference> _dialogues;
    DialoguePlayOrders _dialoguePlayOrder = DialoguePlayOrders::Random;
    int _dialogueLoops = 1; // how often all of them are said; 0 for ever

    std::optional<std::vector<DialogueReference>> _dialoguesAvailable;
    int _numTriggered = 0;
    int _numLoops = 0;
};

/// Where the hero can learn something. The companion waits there for as long as he is near, and explains it when asked.
class QuellipTutorialPointOfInterest : public HeroVolume<RegistryComponent<QuellipTutorialPointOfInterest>>,
                                       public ISaveable,
                                       public IQuellipPointOfInterest,
                                       public IMovementBlocker {
public:
    QuellipTutorialPointOfInterest() { quellipTriggerTime = -1; } // never shown

    SceneObject& sceneObject() override { return object(); }
    bool isTriggered() const override { return _isTriggered; }
    Transform& quellipStopPosition() override;
    float quellipStopDistance() const override { return _quellipStoppingDistance; }
    SceneObject* quellipEnvironmentElement() override { return _quellipEnvironmentElement; }

    /// The hero listens to what is said here.
    Vector3 GetForward(Vector3 oldPosition, Vector3, Vector2) override;

    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override { data.SetBool("isTriggered", _isTriggered); }
    void Load(const SaveData& data) override { _isTriggered = data.GetBool("isTriggered"); }

    void OnHeroEnter() override;
    void OnHeroExit() override;
    void OnDisable() override;

private:
    friend struct Description<QuellipTutorialPointOfInterest>;

    void OnInteract();
    Routine Explain();
    void OnStepComplete();
    void Leave(bool isCompleted);
    void SetBlocking(bool isBlocking);

    float _quellipStoppingDistance = 2;
    Ref<SceneObject> _quellipStopPosition;
    Ref<SceneObject> _quellipEnvironmentElement;
    QuellipTutorialStates _state = QuellipTutorialStates::None;       // what is learnt
    std::vector<Ref<INotifyingInteractionRequirement>> _requirements; // one of them is enough
    DialogueReference _dialogueIntro;
    DialogueReference _dialoguePreIntro; // before the requirements are met
    std::vector<DialogueReference> _dialogueChatter;

    bool _isReqMet = false;
    bool _isReqTriggered = false;
    bool _isTriggered = false;
    bool _isBlocking = false;
    Listening _whileInside;
    RoutineSlot _explaining;
};
