#pragma once

/// A condition that ends a state. It is asked in every frame, so it has to know the answer already.
class IAIEvent {
public:
    virtual ~IAIEvent() = default;
    virtual bool isTriggered() const = 0;
};
