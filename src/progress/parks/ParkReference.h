#pragma once

#include "core/contracts/Contracts.h"
#include "core/messages/ParkMessages.h"
#include "core/save/Guid.h"

/// Names a park for all who don't stand in it, and knows whether the hero has completed it.
class ParkReference : public GuidAsset, public IChangeNotifier {
public:
    const std::string& parkId() const { return guid(); }
    ParkStatus status() const;
    void SetStatus(ParkStatus status);
    Event<>& onChanged() override { return _onChanged; }

private:
    Event<> _onChanged;
};

/// How far the hero is in each park, as the save keeps it.
namespace ParkManager {
ParkStatus GetParkStatus(const std::string& parkId);
ParkStatus GetParkStatus(const ParkReference* park);
void SetParkStatus(const ParkReference& park, ParkStatus status);
} // namespace ParkManager
