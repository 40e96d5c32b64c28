#pragma once

#include "engine/run/Routine.h"

class SceneObject;

/// How people leave when the tale goes on: nobody vanishes before the player's eyes, nor in the middle of a word. Who has
/// a body stays until he isn't seen and nobody speaks; everything else comes and goes at once, and so does everybody in a
/// cutscene, which tells by itself how he leaves.
class Leaving {
public:
    /// A level that only begins shows nobody who has gone.
    void SetThere(SceneObject& object, bool isThere, bool isBeginning);

private:
    RoutineHandle _wait;
};
