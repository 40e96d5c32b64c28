#pragma once

#include "engine/object/Component.h"

/// What a waypoint tells those who arrive there, as a component on it.
class IPathNodeData {
public:
    virtual ~IPathNodeData() = default;
};

/// Hands on the data of the waypoint where somebody has just arrived.
class IPathNodeDataProvider {
public:
    virtual ~IPathNodeDataProvider() = default;
    virtual IPathNodeData* pathNodeData() const = 0;
};

class IWaitTimeProvider {
public:
    virtual ~IWaitTimeProvider() = default;
    virtual float waitTime() const = 0; // seconds
};

/// Whoever arrives at this waypoint waits for a while.
class WaitPathNodeData : public Component, public IPathNodeData, public IWaitTimeProvider {
public:
    float waitTime() const override { return _waitTime; }

private:
    friend struct Description<WaitPathNodeData>;

    float _waitTime = 1;
};
