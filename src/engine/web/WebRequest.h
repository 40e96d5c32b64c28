#pragma once

#include "engine/event/Delegate.h"

#include <string>
#include <utility>
#include <vector>

/// What became of a request. An error text tells why it failed, also when the server answered with an error.
struct WebResponse {
    std::string error;
    std::string text;

    bool success() const { return error.empty(); }
};

/// Asks web servers. A request runs beside the frames and calls back in one of them. Servers must prove who
/// they are where the address begins with "https".
namespace WebRequest {
using Callback = Delegate<const WebResponse&>;
using Form = std::vector<std::pair<std::string, std::string>>;

static constexpr float usualTimeout = 30; // real seconds; 0 waits for as long as something comes

/// `progress` hears in each frame how much of the answer is there, from 0 to 1.
void Get(const std::string& url, Callback callback, float timeout = usualTimeout,
         Delegate<float> progress = {});
void Post(const std::string& url, const Form& form, Callback callback, float timeout = usualTimeout);
void Put(const std::string& url, const std::string& body, Callback callback, float timeout = usualTimeout);

/// A text as a part of an address, whatever letters it has.
std::string Escaped(const std::string& text);

/// Whether this machine has a connection to anything.
bool isNetworkReachable();
} // namespace WebRequest
