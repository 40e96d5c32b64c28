#pragma once

#include "engine/assets/Asset.h"
#include "engine/json/Json.h"
#include "engine/tween/Ease.h"

class SceneObject;

/// What moves and changes on an animated object over a stretch of time. An authored clip:
///
///     {
///       "type": "AnimationClip", "duration": 1, "loop": true,
///       "tracks": [
///         { "path": "Arm", "field": "rotation", "keys": [[0, [0, 0, 0]], [0.5, [0, 0, 40]], [1, [0, 0, 0]]] },
///         { "path": "Face", "field": "SpriteRenderer.sprite", "keys": [[0, "art/Calm"], [0.4, "art/Wink"]] }
///       ],
///       "events": [{ "time": 0.5, "call": "AudioFootstep" }]
///     }
///
/// A path starts below the animator's object. A field is "position", "rotation" or "scale" of the object
/// itself, "active", or any described field of a component there. Numbers, vectors and colours go smoothly
/// from key to key, everything else at once.
class AnimationClip : public Asset {
public:
    struct Key {
        float time = 0;
        Json value;
        float numbers[4] = {}; // the value, when it is made of numbers
    };

    struct Track {
        std::string path;
        std::string field;
        std::vector<Key> keys;
        Ease ease = Ease::InOutSine; // from key to key

        /// The last one at or before a time; the first when there is none.
        const Key& KeyAt(float time) const;
        void NumbersAt(float time, float* numbers) const;
    };

    /// Calls a described method by its name on the components beside the animator. What it is called with can name
    /// that object, ".", or one below it, "./Film".
    struct TimedCall {
        float time = 0;
        std::string call;
        Json with;

        void CallOn(SceneObject& object) const;
    };

    float duration = 0; // up to the last key or call unless said
    bool loop = false;
    std::vector<Track> tracks;
    std::vector<TimedCall> events;

    void OnLoaded() override;
};
