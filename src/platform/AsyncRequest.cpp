/*
 * Runs work that may span frames: a request goes from idle to running to success or failure, and
 * whoever drives it keeps stepping it. Exceptions from its start and update hooks become its
 * error. A chain steps its children in order inside its own update, and the scheduler does much
 * the same for a queue of separate requests. Both ends, success and failure, pass through
 * Complete, which lets just the first one count.
 */
#include "platform/AsyncRequest.h"

#include "engine/run/Time.h"

std::string AsyncRequest<>::problem() const
{
    // An exception_ptr can't be read directly, so it is thrown again to get at its text; without
    // an error the text is empty.
    try {
        if (_error)
            std::rethrow_exception(_error);
    } catch (const std::exception& error) {
        return error.what();
    }
    return {};
}

template <class F>
void AsyncRequest<>::Guard(F work)
{
    try {
        work();
    } catch (...) {
        Fail(std::current_exception());
    }
}

void AsyncRequest<>::Start()
{
    if (_state != AsyncRequestState::Idle)
        return;
    // Set before the hook runs, so that OnStarted can already end the request.
    _state = AsyncRequestState::Running;
    _timeStarted = Time::realNow();
    Guard([&] { OnStarted(); });
}

bool AsyncRequest<>::Step()
{
    if (_state == AsyncRequestState::Running) {
        if (_timeout > 0 && Time::realNow() - _timeStarted > _timeout)
            Fail(std::make_exception_ptr(AsyncRequestTimedOutException()));
        else
            Guard([&] { OnUpdate(); });
    }
    // An idle request counts as unfinished too, so stepping alone never brings it to an end.
    return !isCompleted();
}

void AsyncRequest<>::Abort()
{
    if (_state == AsyncRequestState::Running)
        Fail(std::make_exception_ptr(AsyncRequestAbortException()));
}

void AsyncRequest<>::Success()
{
    Complete(AsyncRequestState::Success, nullptr);
}

void AsyncRequest<>::Fail(std::exception_ptr error)
{
    Complete(AsyncRequestState::Fail, std::move(error));
}

void AsyncRequest<>::Fail(const std::string& message)
{
    Fail(std::make_exception_ptr(std::runtime_error(message)));
}

void AsyncRequest<>::Complete(AsyncRequestState state, std::exception_ptr error)
{
    if (isCompleted())
        return;
    // State and error are in place before anybody is told, so handlers can read them.
    _state = state;
    _error = std::move(error);
    OnCompleted();
    onComplete();
}

// ---- Chains ----

/// Ends like the one before it.
class CallbackAsyncRequest : public AsyncRequest<> {
public:
    CallbackAsyncRequest(Callback callback, RequestRef<> parent)
        : _callback(std::move(callback)), _parent(std::move(parent))
    {
    }

    bool executeIfPreviousFailed() const override { return true; }

private:
    void OnStarted() override
    {
        if (_callback)
            _callback(*_parent);
        // It takes over its parent's end, so a failure isn't turned into a success by listening to
        // it.
        if (_parent->state() == AsyncRequestState::Success)
            Success();
        else
            Fail(_parent->error());
    }

    Callback _callback;
    RequestRef<> _parent;
};

std::shared_ptr<AsyncRequestChain> AsyncRequest<>::Continue(RequestRef<> next)
{
    auto chain = std::make_shared<AsyncRequestChain>(shared_from_this());
    return chain->Continue(std::move(next));
}

std::shared_ptr<AsyncRequestChain> AsyncRequest<>::ContinueWith(Callback callback)
{
    return AsyncRequest::Continue(
        std::make_shared<CallbackAsyncRequest>(std::move(callback), shared_from_this()));
}

std::shared_ptr<AsyncRequestChain> AsyncRequestChain::Continue(RequestRef<> next)
{
    // A finished chain no longer runs its children, so a new one has to wrap it.
    if (isCompleted())
        return AsyncRequest::Continue(std::move(next));
    _childRequests.push_back(std::move(next));
    return std::static_pointer_cast<AsyncRequestChain>(shared_from_this());
}

std::shared_ptr<AsyncRequestChain> AsyncRequestChain::ContinueWith(Callback callback)
{
    if (isCompleted())
        return AsyncRequest::ContinueWith(std::move(callback));
    return Continue(std::make_shared<CallbackAsyncRequest>(std::move(callback), _childRequests.back()));
}

void AsyncRequestChain::OnUpdate()
{
    // If A fails in a chain of A, B and a callback, B is dropped without a start, the callback
    // runs, and the chain fails with A's error.
    while (_firstError && !_childRequests.empty() && !_childRequests.front()->executeIfPreviousFailed())
        _childRequests.pop_front();
    if (_childRequests.empty())
        return Fail(_firstError);

    // Held here, since popping it may release the last other reference.
    RequestRef<> child = _childRequests.front();
    child->Start();
    if (child->Step())
        return;
    _childRequests.pop_front();
    if (child->state() == AsyncRequestState::Fail && !_firstError)
        _firstError = child->error();
    if (!_childRequests.empty())
        return;
    if (_firstError)
        Fail(_firstError);
    else
        Success();
}

// ---- The scheduler ----

void AsyncRequestScheduler::Schedule(RequestRef<> request)
{
    _requestQueue.push_back(request);
    onRequestScheduled(*request);
}

void AsyncRequestScheduler::Update()
{
    // Otherwise onQueueCompleted would be raised in every idle frame.
    if (_requestQueue.empty())
        return;
    // Requests that end at once don't cost a frame each; the first that has to wait ends the
    // round.
    while (!_requestQueue.empty()) {
        RequestRef<> request = _requestQueue.front();
        if (request->state() == AsyncRequestState::Idle) {
            request->Start();
            onRequestStarted(*request);
        }
        if (request->Step())
            return;
        if (_requestQueue.empty() || _requestQueue.front() != request)
            return; // its handlers have aborted all
        _requestQueue.pop_front();
        onRequestCompleted(*request);
    }
    onQueueCompleted();
}

void AsyncRequestScheduler::AbortAll()
{
    while (!_requestQueue.empty()) {
        RequestRef<> request = std::move(_requestQueue.front());
        _requestQueue.pop_front();
        // Abort would pass over requests that haven't started; Fail ends those too.
        request->Fail(std::make_exception_ptr(AsyncRequestAbortException()));
        onRequestCompleted(*request);
    }
    onQueueCompleted();
}
