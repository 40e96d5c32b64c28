#pragma once

#include "engine/object/Name.h"

template <class T>
struct Description;

bool HasLocalisedText(const std::string& key);

/// The key of a text in content.
using TextKey = Name<"text", HasLocalisedText>;

/// How data refers to a text: by its key. Authored as { "localisationId": "PANEL_PAUSE_RESUME" }.
class LocalisedText {
public:
    LocalisedText() = default;
    explicit LocalisedText(std::string key) : _localisationId(std::move(key)) {}

    const std::string& id() const { return _localisationId; }
    /// In the current language.
    std::string text() const;
    bool hasValue() const; // the table has the key

    bool operator==(const LocalisedText&) const = default;

private:
    friend struct Description<LocalisedText>;

    TextKey _localisationId;
};
