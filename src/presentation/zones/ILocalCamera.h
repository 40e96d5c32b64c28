#pragma once

class VirtualCamera;

/// A part of the level that is seen through a camera of its own.
class ILocalCamera {
public:
    virtual ~ILocalCamera() = default;
    /// None when it is seen as the rest of the level is.
    virtual VirtualCamera* localCamera() const = 0;
};
