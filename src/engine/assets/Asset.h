#pragma once

#include "engine/object/Ref.h"
#include "engine/object/Type.h"

#include <string>
#include <vector>

/// What a file holds, shared by everyone who asks for it.
class Asset : public Object {
public:
    virtual const std::string& address() const { return _address; }
    /// The last part of the address, without its ending.
    const std::string& name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }

    /// Every authored field has been read.
    virtual void OnLoaded() {}

private:
    friend class Assets;

    std::string _address;
    std::string _name;
};
