#pragma once

#include <string>
#include <string_view>

class Type;

/// Finds what somebody meant who misspelt a name: shown all names that there are, it keeps the likest.
class Suggestion {
public:
    explicit Suggestion(std::string_view written);

    /// Of an address, its last part is enough: "Pear" means "items/Pear".
    void Consider(std::string_view name);
    /// `; do you mean "Pear"?`, or nothing when no name is like it.
    std::string text() const;

private:
    std::string _written;
    size_t _least; // letters to change at most
    std::string _likest;
};

std::string SuggestField(const Type& type, std::string_view written);
/// A class that can be written as the name of a component, or else as an asset's "type".
std::string SuggestClass(std::string_view written, bool isComponent);
