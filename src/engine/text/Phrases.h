#pragma once

#include "engine/json/Json.h"

#include <memory>
#include <string_view>
#include <vector>

/// Data that designers write in words: "receives 2 Pear" for {"type": "ReceiveItem", "count": 2, "item": "items/Pear"}.
/// In a phrase, {a name} is a field of the data; {count#} is a number, and {item:items/} a file in that folder.
class Phrases {
public:
    struct Phrase {
        const char* words;
        const char* type;
        std::vector<Json::Member> more = {}; // what else it says without saying it
    };

    Phrases();
    Phrases(std::initializer_list<Phrase> phrases);
    ~Phrases();

    void Add(const Phrase& phrase);
    /// By the first phrase that fits; absent when none does.
    Json Read(std::string_view words) const;
    /// The phrase that may be meant by words that fit none, as "receives ... ..."; empty when none is like them.
    std::string Suggest(std::string_view words) const;

private:
    struct Pattern;
    std::vector<std::unique_ptr<Pattern>> _patterns;
};
