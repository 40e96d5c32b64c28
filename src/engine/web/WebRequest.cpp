/*
 * Sends HTTP requests through libcurl without blocking a frame. `Get`, `Post` and `Put` each set
 * up an `Exchange` and hand it to the routine `Run`, which moves it on by one `Step` per frame and
 * calls back after the last. The exchange gathers the answer or the error text in its `_response`,
 * which the callback gets by reference. The routine shares ownership of the exchange, so the
 * caller needn't keep anything.
 */
#include "engine/web/WebRequest.h"

#include "engine/run/PerRun.h"
#include "engine/run/Routine.h"

#include <curl/curl.h>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>

namespace WebRequest {

static constexpr size_t largestAnswer = 64 << 20; // bytes

/// One exchange with a server. It ends when it is destroyed.
class Exchange {
public:
    Exchange(const std::string& url, float timeout)
    {
        Set(CURLOPT_URL, url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 5L);
        Set(CURLOPT_FAILONERROR, 1L);
        Set(CURLOPT_NOSIGNAL, 1L);
        // 30 s become 30000 ms. 0 sets no limit on the whole, and then only the low speed limit
        // below ends a silent exchange.
        Set(CURLOPT_TIMEOUT_MS, long(timeout * 1000));
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        Set(CURLOPT_LOW_SPEED_TIME, long(usualTimeout)); // nobody waits for a server that says nothing more
        // curl keeps this pointer into the object, which therefore must not be copied.
        Set(CURLOPT_WRITEDATA, &_response.text);
        Set(
            CURLOPT_WRITEFUNCTION, +[](char* data, size_t one, size_t count, std::string* text) -> size_t {
                // Taking fewer bytes than were offered makes curl end the transfer with an error,
                // so too long an answer fails instead of being cut.
                if (text->size() + count > largestAnswer)
                    return 0;
                text->append(data, one * count);
                return one * count;
            });
    }
    Exchange(const Exchange&) = delete;
    ~Exchange()
    {
        // The transfer has to leave the multi handle before either is freed.
        curl_multi_remove_handle(_transfers, _transfer);
        curl_easy_cleanup(_transfer);
        curl_multi_cleanup(_transfers);
    }

    template <class V>
    void Set(CURLoption option, V value)
    {
        curl_easy_setopt(_transfer, option, value);
    }

    void Begin() { curl_multi_add_handle(_transfers, _transfer); }

    /// Does what can be done without waiting; true once it has ended.
    bool Step()
    {
        int running = 0, left = 0;
        curl_multi_perform(_transfers, &running);
        CURLMsg* ended = curl_multi_info_read(_transfers, &left);
        if (ended && ended->data.result != CURLE_OK)
            _response.error = curl_easy_strerror(ended->data.result);
        // Also true when no transfer is running and there is no message, so `Run` can't loop
        // forever.
        return ended || running == 0;
    }

    float progress() const
    {
        curl_off_t received = 0, whole = 0;
        curl_easy_getinfo(_transfer, CURLINFO_SIZE_DOWNLOAD_T, &received);
        curl_easy_getinfo(_transfer, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &whole);
        // The length is -1 when the server doesn't state it; progress then stays 0.
        return whole > 0 ? float(received) / float(whole) : 0;
    }

    const WebResponse& response() const { return _response; }

private:
    CURL* _transfer = curl_easy_init();
    CURLM* _transfers = curl_multi_init();
    WebResponse _response;
};

static Routine Run(std::shared_ptr<Exchange> exchange, Kept<Callback> callback,
                   Kept<Delegate<float>> progress)
{
    // Progress is told before each wait, so it is heard at least once, and the callback comes a
    // frame later at the earliest.
    exchange->Begin();
    do {
        (*progress)(exchange->progress());
        co_await NextFrame{};
    } while (!exchange->Step());
    (*callback)(exchange->response());
}

static PerRun<Object> sender;

static void Start(std::shared_ptr<Exchange> exchange, const Callback& callback,
                  const Delegate<float>& progress = {})
{
    Routines::Start(&*sender, Run(std::move(exchange), callback, progress));
}

std::string Escaped(const std::string& text)
{
    char* escaped = curl_easy_escape(nullptr, text.c_str(), int(text.size()));
    std::string result = escaped ? escaped : "";
    curl_free(escaped);
    return result;
}

void Get(const std::string& url, Callback callback, float timeout, Delegate<float> progress)
{
    Start(std::make_shared<Exchange>(url, timeout), callback, progress);
}

void Post(const std::string& url, const Form& form, Callback callback, float timeout)
{
    auto exchange = std::make_shared<Exchange>(url, timeout);
    std::string fields;
    // The fields "a" with "1 2" and "b" with "3" become "a=1%202&b=3". Escaping keeps a "&" or "="
    // within a value from splitting it.
    for (const auto& [name, value] : form)
        fields += (fields.empty() ? "" : "&") + Escaped(name) + "=" + Escaped(value);
    // The size has to be set before the copy, which then takes that many bytes, even past a zero
    // byte. curl needs its own copy because `fields` is gone before the transfer runs.
    exchange->Set(CURLOPT_POSTFIELDSIZE, long(fields.size()));
    exchange->Set(CURLOPT_COPYPOSTFIELDS, fields.c_str());
    Start(std::move(exchange), std::move(callback));
}

void Put(const std::string& url, const std::string& body, Callback callback, float timeout)
{
    auto exchange = std::make_shared<Exchange>(url, timeout);
    exchange->Set(CURLOPT_POSTFIELDSIZE, long(body.size()));
    exchange->Set(CURLOPT_COPYPOSTFIELDS, body.c_str());
    // Setting a body makes the request a POST; this changes the method's name and leaves the body
    // as it is.
    exchange->Set(CURLOPT_CUSTOMREQUEST, "PUT");
    Start(std::move(exchange), std::move(callback));
}

bool isNetworkReachable()
{
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0)
        return false;
    bool isReachable = false;
    // One running interface with an IPv4 or IPv6 address is enough, apart from loopback. No server
    // is asked.
    for (const ifaddrs* each = all; each; each = each->ifa_next)
        isReachable |= each->ifa_addr && (each->ifa_flags & IFF_RUNNING) &&
                       !(each->ifa_flags & IFF_LOOPBACK) &&
                       (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
    freeifaddrs(all);
    return isReachable;
}

} // namespace WebRequest
