#pragma once

#include "core/lifetime/SettingsAssetSingleton.h"

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

enum class TagIDs { None, Speed, Wave, WaveEnd, Wiggle, WiggleEnd, Pause };

/// From its place on, each character takes that many seconds to appear.
struct SpeedData {
    float speed = 0.03f;
    int startIndex = -1;
};

/// The text rests once that character has appeared.
struct PauseData {
    float duration = 0.2f;
    int startIndex = -1;
};

/// A stretch of text whose characters move begins or ends. They are moved anew each time that `time` has
/// passed.
struct MotionTag {
    TagIDs tagID = TagIDs::None;
    float move = 0; // the farthest that a character gets
    float time = 0.05f;
};

/// Somebody in the scene, or a portrait, is to do something.
struct TagCharacterAnimationData {
    std::string animation; // the tag's name; for portraits the mood
    std::string animationParameters;
    std::string target;
};

struct TagEventData {
    std::string eventName;
    std::string value;
};

/// A text without the tags that are ours, and what those asked for, by the character that follows them.
struct TaggedText {
    std::string stripped; // the marks that labels understand are still there
    std::vector<SpeedData> speeds;
    std::vector<PauseData> pauses;
    std::map<int, std::vector<MotionTag>> motions;
    std::map<int, std::vector<TagCharacterAnimationData>> characterAnimations;
    std::map<int, std::vector<TagCharacterAnimationData>> portraitAnimations;
    std::map<int, std::vector<TagEventData>> events;
    std::vector<std::string> unknown; // names that nobody knows
};

/// The tags that spoken texts know beside the marks of every label (Markup.h):
///
///     <speed=0.1>        seconds for each character from here on
///     <pause=0.5>        a rest
///     <wave=10;0.05>     the characters up to </wave> float up and down: how far, and how often they move
///     <wiggle=2;0.05>    likewise, they shake
///     <nod=Miller,2>     an animation tag of the list below, for whom, and its parameters
///     <shake-tree=3>     an event tag of the list below
class RicherTagsSettings : public SettingsAssetSingleton<RicherTagsSettings> {
public:
    static constexpr const char* assetPath = "Assets/6. Settings/Richer Tags Settings.asset";

    /// Tags that nobody knows are left out.
    TaggedText SearchForTags(std::string_view text) const;

    /// For readers who need calm texts: no colours and nothing that moves.
    bool skipHardToReadFX() const { return _skipHardToReadFX; }
    void SkipHardToReadEffects(bool skip) { _skipHardToReadFX = skip; }

    void Init() override;

private:
    friend struct Description<RicherTagsSettings>;
    friend class TagSearch;

    struct RicherTagDefinitionData {
        std::string tagName; // in lower case
        std::string description = "Optional description about how to use this tag, and what it does.";
    };
    friend struct Description<RicherTagDefinitionData>;
    using Tags = std::vector<RicherTagDefinitionData>;

    enum TagType {
        RicherText = 1,
        CharacterAnimation = 2,
        CharacterAnimationUI = 4,
        EventTag = 8,
        LabelMarkup = 16
    };

    static Tags LabelTags();

    // Those of speed, pause, wave and wiggle that count.
    Tags _textAnimTags{{"speed"}, {"pause"}, {"wave"}, {"wiggle"}};
    Tags _rendererMarkupTags = LabelTags(); // what is left for labels to read
    Tags _eventTags;
    Tags _charAnimTags;
    Tags _charAnimUITags; // may share names with the others
    bool _restrictWiggle = false;
    float _maxWiggleMove = 3;     // the farthest that characters shake then
    float _maxWiggleTime = 0.05f; // the longest that they rest between then, in seconds

    bool _skipHardToReadFX = false;
    std::unordered_map<std::string, int> _tagTypesByName;
};
