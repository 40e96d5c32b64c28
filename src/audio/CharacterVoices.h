#pragma once

enum class CharacterMoodsUi : int;

/// The moods that recordings of dialogues have. Their parameter takes these numbers.
enum class CharacterMood {
    None,
    Annoyed,
    Determined,
    Explanatory,
    Happy,
    Naughty,
    Neutral,
    Sad,
    Timid,
    Specialone,
    Specialtwo,
    Wondering,
    Worried,
    Thinking
};

/// None for those without a sound of their own.
CharacterMood GetAudioMoodValue(CharacterMoodsUi mood);
