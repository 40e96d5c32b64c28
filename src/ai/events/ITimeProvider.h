#pragma once

/// Says how long something takes.
class ITimeProvider {
public:
    virtual ~ITimeProvider() = default;
    virtual float time() const = 0; // seconds
};
