#pragma once

#include "core/contracts/Contracts.h"

/// What every completion provider has: the state and its two events, raised in the order that all of them keep.
/// Mixed in beside the contract: `class Lid : public Component, public ICompletable, public CompleteState`.
class CompleteState : public virtual ICompleteStateProvider {
public:
    Event<>& OnComplete() override { return _onComplete; }
    Event<>& OnCompleteChanged() override { return _onCompleteChanged; }
    bool isComplete() const override { return _isComplete; }

protected:
    /// Tells of a completion; the state has been set before.
    void AnnounceComplete()
    {
        _onComplete();
        _onCompleteChanged();
    }

    bool _isComplete = false;

private:
    Event<> _onComplete;
    Event<> _onCompleteChanged;
};
