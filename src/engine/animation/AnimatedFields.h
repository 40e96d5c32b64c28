#pragma once

#include "engine/animation/AnimationClip.h"

class FieldReader;
class SceneObject;
struct Field;

/// The fields of an object, and of those below it, that some clips animate. Each is found once by its name.
/// Where no playing clip moves a field any more it goes back to where it rested.
class AnimatedFields {
public:
    explicit AnimatedFields(SceneObject& root) : _root(root) {}

    /// Reports what clips would move or call there and isn't there; each thing once.
    static void Check(SceneObject& root, const std::vector<const AnimationClip*>& clips, FieldReader& reader);

    /// Finds what a clip moves; says what it can't find.
    void Add(const AnimationClip& clip);
    /// From the present values, those that a clip moves go over to their new ones in this time.
    void Blend(const AnimationClip& clip, float seconds);

    // A frame: what every playing clip says, the later the stronger, then all of it at once.
    void Begin();
    void Apply(const AnimationClip& clip, float time, float weight);
    void Show(float delta);

private:
    struct Place {
        std::string path;
        std::string name;

        Ref<Object> object; // the scene object or the component
        const Field* field = nullptr;
        void (*set)(SceneObject& object, const float* numbers) = nullptr; // of the object itself
        int numbers = 0;                                                  // 0 for what changes at once
        bool isAngle = false;

        float rest[4] = {}, wanted[4] = {}, shown[4] = {}, from[4] = {};
        Json restValue, wantedValue, shownValue;
        float blended = 0, blendTime = 0;
        bool isMoved = false, wasMoved = false;

        bool isBlending() const { return blended < blendTime; }
    };

    bool Resolve(Place& place);
    void Set(Place& place);
    const std::vector<int>& PlacesOf(const AnimationClip& clip) const;

    SceneObject& _root;
    std::vector<Place> _places;
    std::vector<std::pair<const AnimationClip*, std::vector<int>>>
        _clips; // the place of each track, -1 for none
};
