#pragma once

#include "engine/object/Component.h"

/// What ghosts scare.
class IGhostScareTarget {
public:
    virtual ~IGhostScareTarget() = default;
    virtual void SetScared(bool scared) = 0;
};

class GhostScareTarget : public Component, public IGhostScareTarget {
public:
    bool scared() const { return _scared; }
    void SetScared(bool scared) override { _scared = scared; }

private:
    bool _scared = false;
};

/// Scares boars.
class BoarScarer : public Component {
public:
    /// All colliders of its body count, not only those of its object.
    bool includeSubColliders() const { return _includeSubColliders; }

private:
    friend struct Description<BoarScarer>;
    bool _includeSubColliders = true;
};
