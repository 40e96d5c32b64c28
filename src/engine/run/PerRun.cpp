#include "engine/run/PerRun.h"

#include <vector>

static std::vector<PerRunBase*>& Live()
{
    static auto* live = new std::vector<PerRunBase*>; // outlives every static object
    return *live;
}

void PerRunBase::Join()
{
    Live().push_back(this);
}

void PerRunBase::ResetAll()
{
    while (!Live().empty()) {
        PerRunBase* newest = Live().back();
        Live().pop_back();
        newest->Reset();
    }
}
