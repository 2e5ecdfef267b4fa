/*
 * Carries a request to the backend and sorts the answer into success or failure. SendRequest adds
 * cache headers to a GET, Send signs and compresses the body and unpacks the answer, and
 * ProcessCompletedRequest decides the outcome. A failure reaches the delegate within SendRequest.
 * A success doesn't: the caller parses the text first and then calls SucceedRequest, which caches
 * the text of a GET and tells the delegate.
 */
#include "backend/RemoteObjectManagerAsyncImplementation.h"

#include "backend/Gzip.h"
#include "backend/HttpCache.h"
#include "backend/ServerContext.h"
#include "backend/Signature.h"
#include "backend/WebTransport.h"
#include "backend/Worker.h"
#include "core/Logger.h"
#include "engine/PerGame.h"
#include "engine/RecordJson.h"

#include <algorithm>

namespace warren {

namespace {

constexpr int NoContent = 204;
constexpr int NotModified = 304;
constexpr int Unavailable = 503;

struct PackedBody {
    std::string signature;
    std::string bytes;
};

// Signs the plain body, not the compressed bytes, so the signature doesn't depend on how the body
// is packed.
PackedBody Pack(const std::string& body, const std::string& deviceToken) {
    return {CreateSignature(body, deviceToken), Gzip::Compress(body)};
}

// Decompresses the response. Uses the worker thread unless the response is tiny, because a few compressed bytes can
// expand to a lot.
Task<WebResponse> Unpack(WebResponse response) {
    if (response.headers.Get("Content-Encoding") != "gzip")
        co_return response;
    // Refers to the response in this coroutine's frame, which stays alive while the worker runs.
    const auto unpack = [&response] { return Gzip::Decompress(response.text, WebTransport::MostResponseBytes); };
    Result<std::string> plain = Failure{};
    if (response.text.size() < Worker::Large / 16)
        plain = unpack();
    else
        plain = co_await Worker::Instance().Run<Result<std::string>>(unpack);
    // A failure replaces the whole response, so the server's status and headers are dropped
    // together with the unreadable text.
    if (plain)
        response.text = std::move(*plain);
    else
        response = {.errorText = plain.Error()};
    co_return response;
}

// Whether the response comes from the backend. Login pages of public networks have status 200, but aren't JSON. An
// empty response is accepted only with status 204, and only if the request allows it, since some proxies send empty
// ones.
bool IsGood(const WebRequest& request, const WebResponse& response) {
    // A missing type passes, and so does "application/json; charset=utf-8", because only the start
    // is compared. Unless the text is empty, the status only has to be above 0, so a 304 whose
    // text came from the cache can pass too.
    const std::string_view type = response.headers.Get("Content-Type");
    return response.statusCode > 0 && response.errorText.empty() &&
           (type.empty() || type.starts_with("application/json")) &&
           (!response.text.empty() || (request.mayHaveNoAnswer && response.statusCode == NoContent));
}

// Empty if the text isn't an error record of the backend.
std::optional<ErrorResponse> ReadError(const WebResponse& response) {
    if (response.text.empty())
        return std::nullopt;
    Result<std::optional<ErrorResponse>> body = FromJson<std::optional<ErrorResponse>>(response.text);
    if (body)
        return std::move(*body);
    // Logs only the length, because the text may contain personal data.
    Logger::Error("RemoteObjectManagerAsyncImplementation",
                  "Failed to parse error response of " + std::to_string(response.text.size()) + " bytes, status " +
                      std::to_string(response.statusCode));
    return std::nullopt;
}

// The new address of the backend, if the response redirects to the same path there. Empty for other redirects, such as
// those to the login page of a public network.
std::string NewAddress(const WebRequest& request, const WebResponse& response) {
    // The smaller size keeps substr within the URL, as it throws when it starts past the end. For
    // a backend address A and the request A/realms?x=1, the place is "/realms?x=1", and a redirect
    // to B/realms?x=1 gives B.
    const size_t length = std::min(request.url.size(), ServerContext::Instance().url.size());
    const std::string_view place = std::string_view(request.url).substr(length);
    // Every string ends with an empty one, so without the first test a request for the bare
    // address would take any redirect as a move.
    return !place.empty() && response.elsewhere.ends_with(place)
               ? response.elsewhere.substr(0, response.elsewhere.size() - place.size())
               : std::string();
}

} // namespace

Event<const std::exception&>& RemoteObjectManagerAsyncImplementation::OnUnknownException() {
    static PerGame<Event<const std::exception&>> event;
    return *event;
}

Event<const std::string&>& RemoteObjectManagerAsyncImplementation::OnInvalidResponseSignature() {
    static PerGame<Event<const std::string&>> event;
    return *event;
}

// The object must outlive the task, because its members are still read after waiting for the
// answer.
Task<RemoteObjectManagerAsyncImplementation::Outcome>
RemoteObjectManagerAsyncImplementation::SendRequest(WebRequest request, std::string body) const {
    if (request.method == "GET")
        HttpCache::Instance().SetCacheHeaders(request);
    // Send works on copies, so the request and the plain body stay intact for a second attempt.
    WebResponse response = co_await Send(request, body);
    if (response.statusCode == NotModified) {
        const std::string key = Url::PathAndQuery(request.url);
        auto cached = HttpCache::Instance().GetCachedResponseString(key);
        if (!cached) {
            // The cached response was removed while the request was running, so requests the full response.
            HttpCache::RemoveCacheHeaders(request);
            response = co_await Send(request, std::move(body));
        } else {
            // The status stays 304, which later tells SucceedRequest that this text is already in
            // the cache.
            response.text = *cached;
        }
    }
    co_return ProcessCompletedRequest(request, std::move(response));
}

Task<WebResponse> RemoteObjectManagerAsyncImplementation::Send(WebRequest request, std::string body) const {
    // Copied because the request may have been moved away by the time the catch block logs its
    // URL.
    const std::string url = request.url;
    try {
        if (!body.empty()) {
            PackedBody packed;
            // The worker gets its own copies of the body and the token, and the token is read
            // before the switch to the other thread.
            if (body.size() < Worker::Large)
                packed = Pack(body, ServerContext::Instance().deviceToken);
            else
                packed = co_await Worker::Instance().Run<PackedBody>(
                    [body, token = ServerContext::Instance().deviceToken] { return Pack(body, token); });
            request.headers.Set("Signature", packed.signature);
            request.body = std::move(packed.bytes);
        }
        co_return co_await Unpack(co_await WebTransport::Instance().Send(std::move(request)));
    } catch (const std::exception& exception) {
        Logger::Exception(tag, exception, "Failed to send request: " + url);
        OnUnknownException().Raise(exception);
        co_return WebResponse{.errorText = exception.what()};
    }
}

RemoteObjectManagerAsyncImplementation::Outcome
RemoteObjectManagerAsyncImplementation::ProcessCompletedRequest(const WebRequest& request, WebResponse response) const {
    Outcome outcome;
    // A success takes the text out of the response, so read it from outcome.success, not from
    // outcome.response. After a failure the response keeps its text.
    if (IsGood(request, response))
        outcome.success = {request.url, response.statusCode, std::move(response.text)};
    else
        outcome.failure = FailRequest(request, response);
    outcome.response = std::move(response);
    return outcome;
}

RequestFailureInfo RemoteObjectManagerAsyncImplementation::FailRequest(const WebRequest& request,
                                                                       const WebResponse& response) const {
    using enum Networking::FailureReason;
    const ServerContext& context = ServerContext::Instance();
    const bool isUnavailable = response.statusCode == Unavailable;
    RequestFailureInfo failure(context.Localized(isUnavailable        ? "Errors/UNDER_MAINTENANCE"
                                                 : response.wasSilent ? "Errors/NO_ANSWER"
                                                                      : "Errors/NO_INTERNET"));
    failure.uri = request.url;
    failure.statusCode = response.statusCode;
    failure.movedTo = NewAddress(request, response);
    // The backend's record takes the place of the localized message. If the body is empty or can't
    // be parsed, the localized message stays.
    if (std::optional<ErrorResponse> body = ReadError(response)) {
        failure.hasRecord = body->error.has_value();
        failure.error = std::move(body->error);
        failure.info = std::move(body->info);
    }
    // Status 503 counts as maintenance even with a record. Otherwise a 404 with an error record
    // gives Unknown, while a 404 page from a proxy gives NoInternet.
    failure.failureReason = isUnavailable ? UnderMaintenance : failure.hasRecord ? Unknown : NoInternet;
    if (delegate)
        delegate->FailRequest(failure);
    return failure;
}

void RemoteObjectManagerAsyncImplementation::SucceedRequest(const WebRequest& request, const Outcome& outcome) const {
    // After a 304 the text came from the cache, so there is nothing new to store.
    if (request.method == "GET" && outcome.success.statusCode != NotModified)
        HttpCache::Instance().CacheResponse(request.url, outcome.response.headers, outcome.success.responseString);
    if (delegate)
        delegate->SucceedRequest(outcome.success, outcome.response);
}

} // namespace warren
