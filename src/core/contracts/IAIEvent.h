#pragma once

#include <string>

/// A condition that ends a state of a mind. It is asked in every frame, so it has to know the answer already.
class IAIEvent {
public:
    virtual ~IAIEvent() = default;
    /// For the log: its object's name.
    virtual const std::string& name() const;
    virtual bool isTriggered() const = 0;
};
