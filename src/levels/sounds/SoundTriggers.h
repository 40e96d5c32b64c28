#pragma once

#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"

class SoundEventEmitter;

// Small things that designers give a level's sound with.

/// Starts a piece of music and sets its parameter, once in a game.
class TriggerMusicOnce : public HeroVolume<Saver> {
public:
    void Trigger();

    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;
    void OnHeroEnter() override;

private:
    friend struct Description<TriggerMusicOnce>;

    Ref<SoundEventEmitter> _music;
    std::string _globalParamName;
    int _globalParamValue = 0;
    bool _useColliderTrigger = false; // the hero coming into the object's volume triggers it

    bool _triggered = false;
};

/// While it is enabled, the town celebrates that the island episode is over.
class SetTalloweedaleAfterZibberlingsIsland : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

/// Silences all that sounds on its object and below it when that is destroyed.
class StopAllChildSoundEmittersOnDestroy : public Component {
public:
    void OnDestroy() override;
};

/// Every inspiration note that is picked up sounds.
class InspirationPickupTrigger : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<InspirationPickupTrigger>;
    void OnPickedUp();

    Ref<SoundEventEmitter> _noteSound;
};
