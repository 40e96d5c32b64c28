#pragma once

#include "engine/event/Event.h"

#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>

class AsyncRequestChain;

enum class AsyncRequestState { Idle = 0, Running = 1, Success = 2, Fail = 4 };

template <class T = void>
class AsyncRequest;

/// What callers hold: the work that they asked the platform for.
template <class T = void>
using RequestRef = std::shared_ptr<AsyncRequest<T>>;

/// Something that may take a while. It is started once, stepped until it has ended, and keeps how it ended:
/// the first end counts. A plain one does nothing by itself and ends when somebody says so. What a routine
/// waits for must have a scheduler that runs it:
///
///     co_await Until{[&] { return request->isCompleted(); }};
template <>
class AsyncRequest<void> : public std::enable_shared_from_this<AsyncRequest<void>> {
public:
    using Callback = std::function<void(AsyncRequest<>& antecedent)>;

    AsyncRequest() = default;
    virtual ~AsyncRequest() = default;
    AsyncRequest(const AsyncRequest&) = delete;

    AsyncRequestState state() const { return _state; }
    bool isCompleted() const
    {
        return _state == AsyncRequestState::Success || _state == AsyncRequestState::Fail;
    }
    std::exception_ptr error() const { return _error; } // none unless it failed
    std::string problem() const;                        // the same for people

    /// Nobody who comes later is called: ask whether it is completed first.
    Event<> onComplete;

    void Start();
    /// Whether it still has to be waited for. Never starts it.
    bool Step();
    void Abort(); // only while it runs

    void Success();
    void Fail(std::exception_ptr error);
    void Fail(const std::string& message);

    /// One that runs this, then the next if this succeeded.
    virtual std::shared_ptr<AsyncRequestChain> Continue(RequestRef<> next);
    /// One that runs this, then calls back, also after a failure.
    virtual std::shared_ptr<AsyncRequestChain> ContinueWith(Callback callback);

    /// Whether it has its turn in a chain where an earlier one failed.
    virtual bool executeIfPreviousFailed() const { return false; }

protected:
    // What these throw is the request's error.
    virtual void OnStarted() {}
    virtual void OnUpdate() {}
    virtual void OnCompleted() {}

    float _timeout = 0; // real seconds; none unless above 0

private:
    template <class F>
    void Guard(F work);
    void Complete(AsyncRequestState state, std::exception_ptr error);

    AsyncRequestState _state = AsyncRequestState::Idle;
    std::exception_ptr _error;
    double _timeStarted = 0;
};

/// One that brings something.
template <class T>
class AsyncRequest : public AsyncRequest<> {
public:
    const T& result() const { return _result; }

    using AsyncRequest<>::Success;
    void Success(T result)
    {
        if (isCompleted())
            return;
        _result = std::move(result);
        Success();
    }

private:
    T _result{};
};

struct AsyncRequestAbortException : std::runtime_error {
    AsyncRequestAbortException() : runtime_error("Request manualy aborted") {}
};

struct AsyncRequestTimedOutException : std::runtime_error {
    AsyncRequestTimedOutException() : runtime_error("Request timed out") {}
};

/// Succeeds when it is started.
class CompletedAsyncRequest : public AsyncRequest<> {
    void OnStarted() override { Success(); }
};

/// Has failed from the beginning.
template <class T = void>
class NoopAsyncRequest : public AsyncRequest<T> {
public:
    template <class Error>
    explicit NoopAsyncRequest(const Error& error)
    {
        this->Fail(std::make_exception_ptr(error));
    }
};

/// Runs requests one after another. After a failure only those that want to are run; the first error is its
/// own.
class AsyncRequestChain : public AsyncRequest<> {
public:
    explicit AsyncRequestChain(RequestRef<> first) { _childRequests.push_back(std::move(first)); }

    std::shared_ptr<AsyncRequestChain> Continue(RequestRef<> next) override;
    std::shared_ptr<AsyncRequestChain> ContinueWith(Callback callback) override;

private:
    void OnUpdate() override;

    std::deque<RequestRef<>> _childRequests;
    std::exception_ptr _firstError;
};

/// Runs requests one at a time, in the order in which they came. Its owner updates it once a frame.
class AsyncRequestScheduler {
public:
    Event<AsyncRequest<>&> onRequestScheduled;
    Event<AsyncRequest<>&> onRequestStarted;
    Event<AsyncRequest<>&> onRequestCompleted;
    Event<> onQueueCompleted;

    void Schedule(RequestRef<> request);
    void Update();
    /// All of them fail, also those that never began.
    void AbortAll();

private:
    std::deque<RequestRef<>> _requestQueue;
};
