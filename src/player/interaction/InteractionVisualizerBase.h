#pragma once

#include "player/interaction/InteractionContracts.h"

/// Takes the highlights from the old target to the new one. Either may be none.
template <class T>
class InteractionVisualizerBase {
public:
    void SetTarget(T* oldInteractable, T* newInteractable) const
    {
        if (oldInteractable == newInteractable)
            return;
        Highlight(oldInteractable, false);
        Highlight(newInteractable, true);
    }

private:
    static void Highlight(T* target, bool active)
    {
        if (!target)
            return;
        for (const Ref<IHighlight>& each : target->highlights())
            if (each)
                each->SetHighlight(active);
    }
};

using InteractHighlightActivator = InteractionVisualizerBase<IInteractionObject>;
using JumpHighlightActivator = InteractionVisualizerBase<IJumpInteractSpot>;
