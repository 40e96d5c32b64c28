#pragma once

#include "engine/assets/Asset.h"
#include "engine/json/Json.h"

#include <string>

// What somebody says, and when, stands on a page, in a file that ends in ".talk". The first line that may be said is
// said:
//
//     when The Ferry Bell/Bring it to Osk is to be done: Osk gets the bell, once
//     when The Ferry Bell/Bring it to Osk is done and the hero has 3 Pear: Osk is hungry
//     Osk greets, once, then the next
//     Osk on the weather
//
// Scenes name the page in place of a chooser's entries: {"entries": "talks/Osk"}.

/// The page as the data of a `Talk`; else `problem` says what can't be understood, and where.
Json ReadTalk(const std::string& text, std::string& problem);

/// A page, as each chooser reads it for itself: what it names may stand in the chooser's scene.
class Talk : public Asset {
public:
    const Json& entries() const { return _entries; }

private:
    friend struct Description<Talk>;

    Json _entries;
};
