#pragma once

#include "backend/WebRequest.h"
#include "engine/Task.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>

namespace warren {

// Carries web requests side by side without ever waiting for the network: each look takes what has arrived and returns.
// Every client of the backend looks once a frame, and the first one in a frame does it for all.
class WebTransport {
public:
    // From 0 to 1, told at each look.
    using Progress = std::function<void(float)>;

    static constexpr size_t MostResponseBytes = 256 << 20;

    bool isSilent = false; // an answer was awaited in vain, and none has come since

    // How long a player waits for an answer before what is here takes its place; hardly, where the line is silent.
    std::chrono::milliseconds usualPatience{2500};
    std::chrono::milliseconds Patience() const { return isSilent ? std::chrono::milliseconds(300) : usualPatience; }

    WebTransport();
    WebTransport(const WebTransport&) = delete;
    WebTransport& operator=(const WebTransport&) = delete;
    ~WebTransport();

    static WebTransport& Instance();

    // Always ends, with a response that says what happened. A packed text stays so.
    Task<WebResponse> Send(WebRequest request, Progress onProgress = {});

    void LookOnceAFrame(int64_t frame);
    void Look();

    // While somebody awaits an answer: until something may have arrived, but no longer than that.
    void WaitForNews(std::chrono::milliseconds longest);

    // For each moment in which the player can do nothing but wait: where the line has shown no sign of life for longer
    // than he has patience, whoever asked hears that no answer has come. The request goes on, and who sends it once
    // more gets its answer, also one that has come meanwhile.
    void FailStalledRequests();

    // Whoever waits hears that no answer has come.
    void GiveUp();

private:
    using Clock = std::chrono::steady_clock;
    struct Transfer;

    void ForgetFetched();
    Transfer* FindAbandoned(const WebRequest& request) const;
    void End(Transfer& transfer, int code);
    void Deliver();

    void* _transfers; // libcurl's
    std::vector<std::unique_ptr<Transfer>> _running;
    int64_t _lastFrame = -1;
};

} // namespace warren
