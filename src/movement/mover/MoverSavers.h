#pragma once

#include "core/save/Guid.h"

class CharacterMover;
class MovingPlatform;

/// Keeps where a character stands, and which way it looks.
class CharacterMoverPositionAndRotationSaver : public Saver {
public:
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

private:
    friend struct Description<CharacterMoverPositionAndRotationSaver>;
    Ref<CharacterMover> _mover;
};

/// Keeps where a character was walking to.
class CharacterMoverTargetSaver : public Saver {
public:
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

private:
    friend struct Description<CharacterMoverTargetSaver>;
    Ref<CharacterMover> _mover;
};

/// Keeps where its object is. What moves it, if anything does, is told.
class PositionSaver : public Saver {
public:
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

private:
    friend struct Description<PositionSaver>;
    Ref<MovingPlatform> _movingPlatform;
    Ref<CharacterMover> _mover;
};
