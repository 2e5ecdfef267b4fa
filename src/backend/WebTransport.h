#pragma once

#include "backend/WebRequest.h"
#include "engine/Task.h"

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

    WebTransport();
    WebTransport(const WebTransport&) = delete;
    WebTransport& operator=(const WebTransport&) = delete;
    ~WebTransport();

    static WebTransport& Instance();

    // Always ends, with a response that says what happened. A packed text stays so.
    Task<WebResponse> Send(WebRequest request, Progress onProgress = {});

    void LookOnceAFrame(int64_t frame);
    void Look();

    // Whoever waits hears that no answer has come.
    void GiveUp();

private:
    struct Transfer;

    void Finish(void* handle, int code);

    void* _transfers; // libcurl's
    std::vector<std::unique_ptr<Transfer>> _running;
    int64_t _lastFrame = -1;
};

} // namespace warren
