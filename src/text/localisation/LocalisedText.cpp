/*
 * Answers for a key by asking the table at the time of the call, so no text is stored that a
 * language change would outdate.
 */
#include "text/localisation/LocalisedText.h"

#include "engine/object/Describe.h"
#include "text/localisation/LocalisationSettings.h"

RECORD(LocalisedText).field("localisationId", &LocalisedText::_localisationId);

bool HasLocalisedText(const std::string& key)
{
    // Without a table no key can be checked, so it passes.
    return !LocalisationSettings::hasLoaded() || LocalisationSettings::HasKey(key);
}

std::string LocalisedText::text() const
{
    return LocalisationSettings::GetTextValue(_localisationId, true);
}

bool LocalisedText::hasValue() const
{
    return LocalisationSettings::HasKey(_localisationId);
}
