#pragma once

#include "engine/object/Ref.h"
#include "tunes/TuneEmitter.h"

#include <algorithm>
#include <vector>

/// The emitters that play into something, each once, in the order in which they came. A destroyed one has left.
class TuneSources {
public:
    TuneEmitter* first() const
    {
        auto found =
            std::find_if(_emitters.begin(), _emitters.end(), [](const auto& each) { return bool(each); });
        return found == _emitters.end() ? nullptr : found->get();
    }
    bool empty() const { return !first(); }

    /// False when it is there already.
    bool Add(TuneEmitter& emitter)
    {
        std::erase_if(_emitters, [](const auto& each) { return !each; });
        if (Has(emitter))
            return false;
        _emitters.emplace_back(&emitter);
        return true;
    }

    /// False when it isn't there.
    bool Remove(TuneEmitter& emitter)
    {
        return std::erase_if(_emitters, [&](const auto& each) { return each == &emitter; }) > 0;
    }

    /// Empties the list and tells of each that was there.
    void Drop(const Event<TuneEmitter&>& onRemoved)
    {
        for (const Ref<TuneEmitter>& each : std::exchange(_emitters, {}))
            if (each)
                onRemoved(*each);
    }

private:
    bool Has(const TuneEmitter& emitter) const
    {
        return std::any_of(_emitters.begin(), _emitters.end(),
                           [&](const auto& each) { return each == &emitter; });
    }

    std::vector<Ref<TuneEmitter>> _emitters;
};
