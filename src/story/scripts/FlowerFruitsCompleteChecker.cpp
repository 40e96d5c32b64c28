#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/FlowerMessages.h"
#include "engine/object/Describe.h"
#include "interactables/scenery/DrumShakingObject.h"
#include "tunes/ImpactTuneEffect.h"

/// Makes a group of the flowers on one tree: tells each whether all are fruits, and lets the ripe ones drop whenever
/// the tree is shaken.
struct FlowerFruitsCompleteChecker : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        Messenger::AddListener<NFlowerFruitCompleted, &FlowerFruitsCompleteChecker::OnFruitCompleted>(this);
        Messenger::AddListener<NFlowerFruitDestroyed, &FlowerFruitsCompleteChecker::OnFruitDestroyed>(this);
        if (!_treeShake)
            co_return;
        // A tree that was shaken in a saved game is deaf, but its flowers may only ripen now.
        ImpactTuneEffect& drum = *_treeShake->drumEffect();
        drum.SetReacting(true);
        drum.OnComplete().Add(this, &FlowerFruitsCompleteChecker::OnTreeShaken);
    }

    bool isComplete() const
    {
        return std::all_of(_beePollinatingZone.begin(), _beePollinatingZone.end(),
                           [](const auto& flower) { return !flower || flower->isComplete(); });
    }

    auto Find(const IPollinatedFlower& wanted) const
    {
        return std::find_if(_beePollinatingZone.begin(), _beePollinatingZone.end(), [&](const auto& flower) {
            return flower && flower->identifier() == wanted.identifier();
        });
    }

    /// Flowers of other groups have their own checker to answer them.
    void OnFruitCompleted(NFlowerFruitCompleted& question)
    {
        std::erase_if(_beePollinatingZone, [](const auto& flower) {
            auto* component = dynamic_cast<const Component*>(flower.get());
            return !component || !component->isActiveAndEnabled();
        });
        if (!question.beePollinatingZone || Find(*question.beePollinatingZone) == _beePollinatingZone.end())
            return;
        _isComplete = _isComplete || isComplete();
        question.isCollectionComplete = _isComplete;
    }

    void OnFruitDestroyed(NFlowerFruitDestroyed& message)
    {
        if (!message.beePollinatingZone)
            return;
        auto gone = Find(*message.beePollinatingZone);
        if (gone != _beePollinatingZone.end())
            _beePollinatingZone.erase(gone);
    }

    void OnTreeShaken()
    {
        for (const Ref<IPollinatedFlower>& flower : _beePollinatingZone)
            if (flower)
                flower->OnTreeShakeComplete();
        _treeShake->drumEffect()->ResetProgress(); // it can be shaken again
    }

    std::vector<Ref<IPollinatedFlower>> _beePollinatingZone;
    Ref<DrumShakingObject> _treeShake;
    bool _isComplete = false; // for good
};

COMPONENT(FlowerFruitsCompleteChecker)
    .field("beePollinatingZone", &FlowerFruitsCompleteChecker::_beePollinatingZone)
    .field("treeShake", &FlowerFruitsCompleteChecker::_treeShake);
