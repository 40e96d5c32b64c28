#pragma once

/// Something happens to it when the Skarrow comes near.
class ISkarrowZoneTriggeredObject {
public:
    virtual ~ISkarrowZoneTriggeredObject() = default;
    virtual void Trigger() = 0;
};
