#include "dialogue/DialogueMasterSettings.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/settings/SettingsManager.h"

RECORD(DialogueMasterSettings::BubbleDelayPerLanguage)
    .field("delay", &DialogueMasterSettings::BubbleDelayPerLanguage::delay)
    .field("languageIndex", &DialogueMasterSettings::BubbleDelayPerLanguage::languageIndex);

RECORD(DialogueMasterSettings::NameFontSizePerLanguage)
    .field("fontSizeToAdd", &DialogueMasterSettings::NameFontSizePerLanguage::fontSizeToAdd)
    .field("languageIndex", &DialogueMasterSettings::NameFontSizePerLanguage::languageIndex);

ASSET(DialogueMasterSettings)
    .field("dialogues", &DialogueMasterSettings::_dialogues)
    .field("baseSpeechBubbleDelay", &DialogueMasterSettings::_baseSpeechBubbleDelay)
    .field("delayPerExtraLine", &DialogueMasterSettings::_delayPerExtraLine)
    .field("xlDelayTime", &DialogueMasterSettings::_xlDelayTime)
    .field("extraDelayPerLanguage", &DialogueMasterSettings::_extraDelayPerLanguage)
    .field("addToNameFontSizePerLanguage", &DialogueMasterSettings::_addToNameFontSizePerLanguage);

DialogueMasterSettings* DialogueMasterSettings::instance()
{
    return Assets::Exists(assetPath) ? Assets::Load<DialogueMasterSettings>(assetPath) : nullptr;
}

void DialogueMasterSettings::OnLoaded()
{
    if (_dialogues.empty())
        for (const std::string& file : Assets::WithEnding(".dialogue"))
            if (auto* dialogue = Assets::Load<DialogueSettings>(file)) {
                _dialogues.push_back(dialogue);
                for (DialogueSettings* reply : dialogue->ownReplies())
                    _dialogues.push_back(reply);
            }
}

DialogueSettings* DialogueMasterSettings::TryGetDialogue(const std::string& guid) const
{
    for (const Ref<DialogueSettings>& dialogue : _dialogues)
        if (dialogue && dialogue->guid() == guid)
            return dialogue;
    return nullptr;
}

float DialogueMasterSettings::baseSpeechBubbleDelay() const
{
    return _baseSpeechBubbleDelay + (SettingsManager::useLongerSpeech ? _xlDelayTime : 0);
}

template <class Entry>
static Entry OfLanguage(const std::vector<Entry>& entries)
{
    for (const Entry& entry : entries)
        if (entry.languageIndex == LocalisationSettings::languageIndex())
            return entry;
    return {};
}

float DialogueMasterSettings::extraDelay() const
{
    return OfLanguage(_extraDelayPerLanguage).delay;
}

int DialogueMasterSettings::fontSizeToAddToName() const
{
    return OfLanguage(_addToNameFontSizePerLanguage).fontSizeToAdd;
}
