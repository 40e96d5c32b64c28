/*
 * A small HTTP server on the loopback address for tests. The constructor picks a port, fills url
 * and starts a thread that takes one connection at a time, reads the request, keeps it in asked,
 * counts it and sends the fixed answer. The destructor wakes and ends that thread.
 */
#pragma once

#include <arpa/inet.h>
#include <atomic>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

/// Answers one request after another with the same text, and keeps what it was asked.
class LocalServer {
public:
    explicit LocalServer(std::string answer)
    {
        // Port 0 lets the system choose a free one, which getsockname then reads back for url.
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        listen(_socket, 5);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
        _thread = std::thread([this, answer] {
            for (int guest; (guest = accept(_socket, nullptr, nullptr)) >= 0; close(guest)) {
                std::string request;
                char part[1000];
                size_t end;
                // A request may arrive in pieces, so reading goes on until head and body are there
                // or the guest stops sending.
                while ((end = request.find("\r\n\r\n")) == std::string::npos || !IsWhole(request, end + 4)) {
                    ssize_t count = read(guest, part, sizeof part);
                    if (count <= 0)
                        break;
                    request.append(part, size_t(count));
                }
                // Stored before the count rises, so whoever sees the new count finds the request
                // in place.
                asked = request;
                ++requests;
                [[maybe_unused]] ssize_t sent = write(guest, answer.data(), answer.size());
            }
        });
    }
    ~LocalServer()
    {
        // Makes the waiting accept fail, which ends the loop. The socket is closed only after the
        // join, as the thread uses it until then.
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        close(_socket);
    }

    std::string url, asked;
    std::atomic<int> requests = 0;

private:
    static bool IsWhole(const std::string& request, size_t body)
    {
        // Without this header the request counts as having no body. The 16 below is the length of
        // the searched text.
        size_t length = request.find("Content-Length: ");
        return length == std::string::npos ||
               request.size() - body >= std::stoul(request.substr(length + 16));
    }

    int _socket = socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
};
