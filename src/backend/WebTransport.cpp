#include "backend/WebTransport.h"

#include "engine/PerGame.h"

#include <algorithm>
#include <curl/curl.h>
#include <new>
#include <utility>

namespace warren {

namespace {

constexpr long SecondsToConnect = 8; // limited, because an unreachable network often sends no error
constexpr long LongestSilence = 20;  // seconds without data before a transfer without a time limit fails
// Seconds after which an idle connection isn't reused, because the backend soon closes it.
constexpr long LongestRest = 10;

// Ignores longer headers. Cookies and ETags are sent back with later requests, and servers refuse requests with long
// headers.
constexpr size_t LongestHeader = 4096;

} // namespace

struct WebTransport::Transfer {
    WebRequest request;
    Progress onProgress;
    WebResponse response;
    TaskSource<WebResponse> source;
    CURL* handle = curl_easy_init();
    curl_slist* headers = nullptr;
    bool wasSent = false;

    bool isDone = false;
    bool isAwaited = true;   // whether a caller still waits for the response
    bool isOutdated = false; // whether later requests may have changed the data on the backend
    curl_off_t progressSum = -1;
    Clock::time_point lastProgressAt = Clock::now();
    std::chrono::milliseconds patience;

    Transfer(WebRequest sent, Progress progress, std::chrono::milliseconds longestSilence)
        : request(std::move(sent)), onProgress(std::move(progress)), patience(longestSilence) {
        if (!handle)
            throw std::bad_alloc();
        SetUp();
    }
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;
    ~Transfer() {
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }

    void Conclude(CURLcode code);
    void TellProgress() const;
    void CheckForProgress();
    bool IsPlainFetch() const { return request.method == "GET" && request.headers.Get("Request-Id").empty(); }
    bool Answers(const WebRequest& asked) const;

private:
    void SetUp();
    void SetUpHeaders();
    void SetUpBody();

    template<class T> void Set(CURLoption option, T value) { curl_easy_setopt(handle, option, value); }

    static size_t TakeText(char* text, size_t, size_t length, void* transfer);
    static size_t TakeHeader(char* line, size_t, size_t length, void* transfer);
    static int PermitSending(void* transfer, char*, char*, int, int);
};

void WebTransport::Transfer::SetUp() {
    Set(CURLOPT_URL, request.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_PATH_AS_IS, 1L); // keeps ".." in the path, because ids may contain it
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_TIMEOUT, static_cast<long>(request.timeoutSeconds));
    Set(CURLOPT_CONNECTTIMEOUT, SecondsToConnect);
    if (request.timeoutSeconds == 0) {
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        Set(CURLOPT_LOW_SPEED_TIME, LongestSilence);
    }
    Set(CURLOPT_MAXAGE_CONN, LongestRest);
    Set(CURLOPT_PREREQFUNCTION, &PermitSending);
    Set(CURLOPT_PREREQDATA, this);
    Set(CURLOPT_FOLLOWLOCATION, request.followsRedirects ? 1L : 0L);
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_MAXREDIRS, 10L);
    Set(CURLOPT_WRITEFUNCTION, &TakeText);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_HEADERFUNCTION, &TakeHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_PRIVATE, this);
    if (request.url.starts_with("http://127.0.0.1"))
        Set(CURLOPT_PROXY, ""); // disables the proxy, because it can't reach the local backend
    SetUpBody();
    SetUpHeaders();
}

void WebTransport::Transfer::SetUpBody() {
    if (!request.body.empty() || request.method == "POST" || request.method == "PUT") {
        Set(CURLOPT_POSTFIELDS, request.body.data());
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    }
    Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
}

void WebTransport::Transfer::SetUpHeaders() {
    for (const auto& [name, value] : request.headers)
        headers = curl_slist_append(headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
    // Sends an empty "Expect" header. Otherwise libcurl waits up to a second for the server's permission before it
    // sends a large body.
    headers = curl_slist_append(headers, "Expect:");
    Set(CURLOPT_HTTPHEADER, headers);
}

size_t WebTransport::Transfer::TakeText(char* text, size_t, size_t length, void* transfer) {
    std::string& all = static_cast<Transfer*>(transfer)->response.text;
    if (length > MostResponseBytes - all.size())
        return 0; // cancels the transfer
    all.append(text, length);
    return length;
}

size_t WebTransport::Transfer::TakeHeader(char* line, size_t, size_t length, void* transfer) {
    HttpHeaders& received = static_cast<Transfer*>(transfer)->response.headers;
    const std::string_view text(line, length);
    const size_t colon = text.find(':');
    if (text.starts_with("HTTP/")) {
        received = {}; // drops the headers of a redirect
    } else if (colon != text.npos && length <= LongestHeader) {
        const size_t start = std::min(text.find_first_not_of(" \t", colon + 1), text.size());
        const size_t end = text.find_last_not_of(" \t\r\n") + 1;
        received.Set(text.substr(0, colon), text.substr(start, end > start ? end - start : 0));
    }
    return length;
}

// Lets libcurl repeat only GET requests. If a connection fails, libcurl sends the request again over a new one,
// although the first may have arrived.
int WebTransport::Transfer::PermitSending(void* transfer, char*, char*, int, int) {
    Transfer& self = *static_cast<Transfer*>(transfer);
    const bool isFirst = !std::exchange(self.wasSent, true);
    return isFirst || self.request.method == "GET" ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
}

void WebTransport::Transfer::Conclude(CURLcode code) {
    long status = 0;
    const char* elsewhere = nullptr;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(handle, CURLINFO_REDIRECT_URL, &elsewhere);
    if (code == CURLE_OK) {
        response.statusCode = static_cast<int>(status);
        if (status >= 400) {
            response.errorText = "HTTP status " + std::to_string(status);
        } else if (elsewhere) {
            response.errorText = "the answer points elsewhere";
            response.elsewhere = elsewhere;
        }
        return;
    }

    // Replaces an incomplete response by an error.
    response = {.errorText = curl_easy_strerror(code), .wasSilent = code == CURLE_OPERATION_TIMEDOUT};
}

void WebTransport::Transfer::TellProgress() const {
    if (!onProgress)
        return;
    curl_off_t received = 0;
    curl_off_t expected = 0;
    curl_easy_getinfo(handle, CURLINFO_SIZE_DOWNLOAD_T, &received);
    curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &expected);
    onProgress(expected > 0 ? static_cast<float>(received) / static_cast<float>(expected) : 0);
}

// Notes the time if the transfer has made any progress: connecting, sending or receiving.
void WebTransport::Transfer::CheckForProgress() {
    curl_off_t sum = 0;
    for (const CURLINFO step : {CURLINFO_NAMELOOKUP_TIME_T, CURLINFO_CONNECT_TIME_T, CURLINFO_APPCONNECT_TIME_T,
                                CURLINFO_SIZE_UPLOAD_T, CURLINFO_SIZE_DOWNLOAD_T}) {
        curl_off_t value = 0;
        curl_easy_getinfo(handle, step, &value);
        sum += value;
    }
    if (std::exchange(progressSum, sum) != sum)
        lastProgressAt = Clock::now();
}

bool WebTransport::Transfer::Answers(const WebRequest& asked) const {
    const auto isSame = [&](std::string_view header) {
        return request.headers.Get(header) == asked.headers.Get(header);
    };
    const bool canBeTold = asked.method == "GET" || !asked.headers.Get("Request-Id").empty();
    return canBeTold && !isOutdated && request.method == asked.method && request.url == asked.url &&
           isSame("Request-Id") && isSame("Cookie");
}

// Never destroyed, because nothing waits for responses when the program ends.
WebTransport& WebTransport::Instance() {
    static PerGame<WebTransport> transport;
    return *transport;
}

WebTransport::WebTransport() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _transfers = curl_multi_init();
    if (!_transfers)
        throw std::bad_alloc();
}

WebTransport::~WebTransport() {
    for (const auto& transfer : _running)
        curl_multi_remove_handle(_transfers, transfer->handle);
    curl_multi_cleanup(_transfers);
}

Task<WebResponse> WebTransport::Send(WebRequest request, Progress onProgress) {
    if (request.method != "GET")
        ForgetFetched();
    if (Transfer* abandoned = FindAbandoned(request)) {
        abandoned->isAwaited = true;
        abandoned->onProgress = std::move(onProgress);
        abandoned->lastProgressAt = Clock::now();
        abandoned->patience = Patience();
        abandoned->source = {};
        return abandoned->source.GetTask();
    }
    const auto& transfer =
        _running.emplace_back(std::make_unique<Transfer>(std::move(request), std::move(onProgress), Patience()));
    curl_multi_add_handle(_transfers, transfer->handle);
    Task<WebResponse> answer = transfer->source.GetTask();

    // Begins to send the request immediately. Responses that have arrived are delivered by the next Look(), because
    // callers don't expect any during Send().
    int running = 0;
    curl_multi_perform(_transfers, &running);
    return answer;
}

// Call this before a changing request: marks abandoned GET requests as outdated, so that their responses aren't reused.
void WebTransport::ForgetFetched() {
    for (const auto& transfer : _running)
        transfer->isOutdated |= !transfer->isAwaited && transfer->IsPlainFetch();
}

WebTransport::Transfer* WebTransport::FindAbandoned(const WebRequest& request) const {
    const auto found = std::ranges::find_if(
        _running, [&request](const auto& each) { return !each->isAwaited && each->Answers(request); });
    return found == _running.end() ? nullptr : found->get();
}

void WebTransport::LookOnceAFrame(int64_t frame) {
    if (std::exchange(_lastFrame, frame) != frame)
        Look();
}

void WebTransport::Look() {
    if (_running.empty())
        return;
    int count = 0;
    curl_multi_perform(_transfers, &count);
    for (size_t i = 0; i < _running.size(); ++i) {
        _running[i]->CheckForProgress();
        _running[i]->TellProgress();
    }
    while (const CURLMsg* message = curl_multi_info_read(_transfers, &count)) {
        if (message->msg != CURLMSG_DONE)
            continue;
        const auto ended =
            std::ranges::find(_running, message->easy_handle, [](const auto& each) { return each->handle; });
        End(**ended, message->data.result);
    }
    Deliver();
}

void WebTransport::WaitForNews(std::chrono::milliseconds longest) {
    if (std::ranges::any_of(_running, [](const auto& each) { return each->isAwaited && !each->isDone; }))
        curl_multi_poll(_transfers, nullptr, 0, static_cast<int>(longest.count()), nullptr);
}

void WebTransport::FailStalledRequests() {
    // Waits half a second longer than each request's `patience`, so that WithFallback() can provide its replacement
    // first.
    constexpr std::chrono::milliseconds FallbackTime(500);
    const Clock::time_point latest = Clock::now() - FallbackTime;
    std::vector<TaskSource<WebResponse>> waiting;
    for (const auto& transfer : _running) {
        if (transfer->isAwaited && !transfer->isDone && transfer->lastProgressAt + transfer->patience < latest) {
            transfer->isAwaited = false;
            transfer->onProgress = {};
            waiting.push_back(transfer->source);
        }
    }
    isSilent |= !waiting.empty();
    for (TaskSource<WebResponse>& source : waiting)
        source.Complete({.errorText = "no answer yet", .wasSilent = true});
}

void WebTransport::GiveUp() {
    while (!_running.empty()) {
        if (!_running.front()->isDone)
            End(*_running.front(), CURLE_ABORTED_BY_CALLBACK);
        _running.front()->isOutdated = true;
        Deliver();
    }
}

void WebTransport::End(Transfer& transfer, int code) {
    transfer.Conclude(static_cast<CURLcode>(code));
    transfer.isDone = true;
    transfer.lastProgressAt = Clock::now();
    curl_multi_remove_handle(_transfers, transfer.handle);
    isSilent = isSilent && transfer.response.statusCode == 0;
}

// Removes a transfer from the list before it completes the task, because the code that awaits it may send the next
// request.
void WebTransport::Deliver() {
    constexpr std::chrono::seconds LongestMemory(60);
    const Clock::time_point oldest = Clock::now() - LongestMemory;
    std::erase_if(_running, [oldest](const auto& each) {
        const bool isWorthKeeping =
            each->response.statusCode != 0 && !each->isOutdated && each->lastProgressAt > oldest;
        return each->isDone && !each->isAwaited && !isWorthKeeping;
    });
    const auto isReady = [](const auto& each) { return each->isDone && each->isAwaited; };
    for (auto ready = std::ranges::find_if(_running, isReady); ready != _running.end();
         ready = std::ranges::find_if(_running, isReady)) {
        const std::unique_ptr<Transfer> transfer = std::move(*ready);
        _running.erase(ready);
        transfer->source.Complete(std::move(transfer->response));
    }
}

} // namespace warren
