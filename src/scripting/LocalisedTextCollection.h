#pragma once

#include "engine/assets/Asset.h"
#include "scripting/DialogueRequirement.h"
#include "text/localisation/LocalisedText.h"

/// Several texts for one occasion, some of them only when the game is in a certain state.
class LocalisedTextCollection : public Asset {
public:
    /// One of those that suit the state of the game; none when no text does.
    const LocalisedText* GetRandom() const;

private:
    friend struct Description<LocalisedTextCollection>;

    struct Entry {
        DialogueRequirements requirements;
        LocalisedText text;
    };
    friend struct Description<Entry>;

    std::vector<Entry> _texts;
};
