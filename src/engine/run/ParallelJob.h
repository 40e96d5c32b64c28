#pragma once

#include <functional>
#include <memory>

/// Work on many like things that other threads do while the game's own goes on. What it reads and writes is not to be
/// touched until it is complete.
class ParallelJob {
public:
    /// Gets the first of some indices and the one behind the last.
    using Work = std::function<void(size_t begin, size_t end)>;

    ParallelJob() = default;
    ~ParallelJob() { Complete(); }
    ParallelJob(const ParallelJob&) = delete;

    /// Does it for all indices below `count`, so many at a time. One that still runs is completed first.
    void Schedule(size_t count, size_t batch, Work work);

    /// Does what nobody has begun, and waits for the rest. At once when there is nothing to do.
    void Complete();

private:
    struct Run;
    std::shared_ptr<Run> _run;
};
