#pragma once

#include "engine/World.h"
#include "engine/run/Log.h"
#include "platform/AsyncRequest.h"

class PlatformTest : public World {
protected:
    /// The request when it has ended: files take a moment of real time.
    template <class Request>
    static Request Done(Request request)
    {
        for (int wait = 0; !request->isCompleted() && wait < 5000; ++wait) {
            usleep(1000);
            Frames();
        }
        return request;
    }

    Log::Capture log;
};
