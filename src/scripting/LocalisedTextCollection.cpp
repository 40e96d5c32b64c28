/*
 * Picks at random among the texts whose requirements hold at the moment of the call.
 */
#include "scripting/LocalisedTextCollection.h"

#include "core/utils/ListUtils.h"
#include "engine/object/Describe.h"

RECORD(LocalisedTextCollection::Entry)
    .field("requirements", &LocalisedTextCollection::Entry::requirements)
    .field("text", &LocalisedTextCollection::Entry::text);

ASSET(LocalisedTextCollection).field("texts", &LocalisedTextCollection::_texts);

const LocalisedText* LocalisedTextCollection::GetRandom() const
{
    // Holds pointers into `_texts`, so the result is good only while that list stays unchanged.
    std::vector<const LocalisedText*> suitable;
    for (const Entry& entry : _texts)
        if (IsAllSatisfied(entry.requirements))
            suitable.push_back(&entry.text);
    return ListUtils::Random(suitable);
}
