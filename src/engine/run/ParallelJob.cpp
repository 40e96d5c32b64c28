#include "engine/run/ParallelJob.h"

#include "engine/run/PerRun.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

struct ParallelJob::Run {
    Run(size_t count, size_t batch, Work work) : count(count), batch(batch), work(std::move(work)) {}

    /// Takes batches until none is left.
    void Help()
    {
        size_t mine = 0;
        for (size_t begin; (begin = next.fetch_add(batch)) < count;) {
            size_t end = std::min(begin + batch, count);
            work(begin, end);
            mine += end - begin;
        }
        if (mine > 0 && done.fetch_add(mine) + mine == count)
            done.notify_all();
    }

    void Wait()
    {
        for (size_t known; (known = done.load()) < count;)
            done.wait(known);
    }

    const size_t count;
    const size_t batch;
    const Work work;
    std::atomic<size_t> next{0};
    std::atomic<size_t> done{0};
};

namespace {

/// The threads that help. They sleep while there is nothing to do.
class Helpers {
public:
    Helpers()
    {
        unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 4u) - 1;
        for (unsigned i = 0; i < count; ++i)
            _threads.emplace_back([this] { Work(); });
    }

    ~Helpers()
    {
        {
            std::lock_guard lock(_mutex);
            _isEnding = true;
        }
        _wake.notify_all();
        for (std::thread& each : _threads)
            each.join();
    }

    /// Each of them has a look at it.
    void Call(const std::function<void()>& help)
    {
        {
            std::lock_guard lock(_mutex);
            _calls.insert(_calls.end(), _threads.size(), help);
        }
        _wake.notify_all();
    }

private:
    void Work()
    {
        std::unique_lock lock(_mutex);
        while (true) {
            _wake.wait(lock, [this] { return _isEnding || !_calls.empty(); });
            if (_isEnding)
                return;
            std::function<void()> help = std::move(_calls.front());
            _calls.pop_front();
            lock.unlock();
            help();
            help = {};
            lock.lock();
        }
    }

    std::mutex _mutex;
    std::condition_variable _wake;
    std::deque<std::function<void()>> _calls;
    bool _isEnding = false;
    std::vector<std::thread> _threads;
};

} // namespace

static PerRun<Helpers> helpers;

void ParallelJob::Schedule(size_t count, size_t batch, Work work)
{
    Complete();
    if (count == 0)
        return;
    _run = std::make_shared<Run>(count, batch, std::move(work));
    if (count > batch)
        helpers->Call([run = _run] { run->Help(); });
}

void ParallelJob::Complete()
{
    if (!_run)
        return;
    _run->Help();
    _run->Wait();
    _run.reset();
}
