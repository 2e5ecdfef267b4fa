#pragma once

#include "backend/WebRequest.h"
#include "engine/Task.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>

namespace warren {

// Sends HTTP requests in parallel without blocking: each Look() processes what has arrived, and returns. Every client
// of the backend calls LookOnceAFrame(), and only the first call in a frame has an effect.
class WebTransport {
public:
    // Called at each Look() with the progress, from 0 to 1.
    using Progress = std::function<void(float)>;

    static constexpr size_t MostResponseBytes = 256 << 20;

    bool isSilent = false; // whether a request has timed out, and no response has arrived since

    // How long to wait for a response before a local replacement is used. Shorter while the server doesn't respond.
    std::chrono::milliseconds usualPatience{2500};
    std::chrono::milliseconds Patience() const { return isSilent ? std::chrono::milliseconds(300) : usualPatience; }

    WebTransport();
    WebTransport(const WebTransport&) = delete;
    WebTransport& operator=(const WebTransport&) = delete;
    ~WebTransport();

    static WebTransport& Instance();

    // The task always completes, with a response that says what happened. Doesn't decompress the text.
    Task<WebResponse> Send(WebRequest request, Progress onProgress = {});

    void LookOnceAFrame(int64_t frame);
    void Look();

    // Blocks until data may have arrived, for `longest` at most. Returns immediately if no caller waits for a response.
    void WaitForNews(std::chrono::milliseconds longest);

    // Call this while the player can do nothing but wait. Requests without progress for longer than Patience() fail for
    // their callers, but continue in the background. If a caller sends the same request again, it gets the response of
    // the first.
    void FailStalledRequests();

    // Cancels all requests; their callers get a failure.
    void GiveUp();

private:
    using Clock = std::chrono::steady_clock;
    struct Transfer;

    void ForgetFetched();
    Transfer* FindAbandoned(const WebRequest& request) const;
    void End(Transfer& transfer, int code);
    void Deliver();

    void* _transfers; // the libcurl multi handle
    std::vector<std::unique_ptr<Transfer>> _running;
    int64_t _lastFrame = -1;
};

} // namespace warren
