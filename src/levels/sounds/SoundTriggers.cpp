#include "levels/sounds/SoundTriggers.h"

#include "audio/AudioUtils.h"
#include "audio/MusicManager.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/StoryMessages.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"

COMPONENT(TriggerMusicOnce)
    .base<Saver>()
    .field("music", &TriggerMusicOnce::_music)
    .field("globalParamName", &TriggerMusicOnce::_globalParamName)
    .field("globalParamValue", &TriggerMusicOnce::_globalParamValue)
    .field("useColliderTrigger", &TriggerMusicOnce::_useColliderTrigger)
    .call("Trigger", &TriggerMusicOnce::Trigger);

COMPONENT(SetTalloweedaleAfterZibberlingsIsland);
COMPONENT(StopAllChildSoundEmittersOnDestroy);
COMPONENT(InspirationPickupTrigger).field("noteSound", &InspirationPickupTrigger::_noteSound);

void TriggerMusicOnce::Trigger()
{
    if (std::exchange(_triggered, true))
        return;
    if (_music)
        _music->Play();
    MusicManager::SetParameter(_globalParamName, _globalParamValue);
}

void TriggerMusicOnce::OnHeroEnter()
{
    if (_useColliderTrigger)
        Trigger();
}

void TriggerMusicOnce::Save(SaveData& data)
{
    data.SetBool("Triggered", _triggered);
}

void TriggerMusicOnce::Load(const SaveData& data)
{
    _triggered = data.GetBool("Triggered");
}

void SetTalloweedaleAfterZibberlingsIsland::OnEnable()
{
    MusicManager::SetAfterZibberlingsIsland(true);
}

void SetTalloweedaleAfterZibberlingsIsland::OnDisable()
{
    MusicManager::SetAfterZibberlingsIsland(false);
}

void StopAllChildSoundEmittersOnDestroy::OnDestroy()
{
    for (SoundEventEmitter* emitter : object().GetAllInChildren<SoundEventEmitter>(true))
        emitter->Stop();
}

void InspirationPickupTrigger::OnCreate()
{
    Messenger::AddPersistentListener<NInspirationNotePickedUp, &InspirationPickupTrigger::OnPickedUp>(this);
}

void InspirationPickupTrigger::OnPickedUp()
{
    AudioUtils::PlaySoundInstance(_noteSound);
}
