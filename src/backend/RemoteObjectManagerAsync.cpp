/*
 * Carries a backend call from the request to its result. The request builders add the common
 * headers, then Exchange() registers the request, sends it, has the answer parsed and reports the
 * outcome to the log and the listeners. Update() gives the transport and the worker their turn in
 * each frame. The last request and its duration belong to the client, not to a call, so with
 * overlapping calls they describe the one that began last.
 */
#include "backend/RemoteObjectManagerAsync.h"

#include "backend/AppConfig.h"
#include "backend/AppVersion.h"
#include "backend/HttpCache.h"
#include "backend/RequestIds.h"
#include "backend/ServerContext.h"
#include "backend/WebTransport.h"
#include "backend/Worker.h"
#include "core/ColorExtensions.h"
#include "core/FloatExtensions.h"
#include "core/LanguageHelper.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/PerGame.h"
#include "engine/Scene.h"

#include <stdexcept>
#include <utility>

namespace warren {

namespace {

std::string Tinted(std::string_view text, const Color& color) {
    return StringExtensions::Colored(StringExtensions::Bracketed(text), ColorExtensions::ToHexString(color));
}

// Whether the request was refused because it belongs to an earlier session. A login ends the session before it, so such
// a refusal says nothing about the current login.
bool IsRefusedForEarlierSession(const WebRequest& request, const RequestFailureInfo& failure) {
    // The request still carries the cookie from when it was created, so a difference means that
    // the session has changed since.
    return failure.IsForbidden() && request.headers.Get("Cookie") != ServerContext::Instance().cookie;
}

} // namespace

Event<WebRequest&>& RemoteObjectManagerAsync::OnRequestCreated() {
    static PerGame<Event<WebRequest&>> event;
    return *event;
}

Event<const RequestFailureInfo&>& RemoteObjectManagerAsync::OnRequestFailure() {
    static PerGame<Event<const RequestFailureInfo&>> event;
    return *event;
}

LogColor& RemoteObjectManagerAsync::GetLogColor() {
    // Shared by all clients. Callers get a reference, so a changed colour applies to all later log
    // lines.
    static LogColor color;
    return color;
}

void RemoteObjectManagerAsync::OnCreate() {
    // Shared, because Exchange() holds a second reference while it waits, and may outlive this
    // component.
    implementation = std::make_shared<RemoteObjectManagerAsyncImplementation>();
    implementation->tag = TypeName(*this);
}

void RemoteObjectManagerAsync::Update() {
    const FrameClock& clock = GetScene().clock;
    // Advances once per frame, so a request that ends before the next update is logged with 0ms.
    lastRequestDuration += FloatExtensions::SecondsToMillis(clock.unscaledDelta);
    // Several clients may call this in one frame. The frame number lets the transport recognise
    // that.
    WebTransport::Instance().LookOnceAFrame(clock.frame);
    Worker::Instance().Deliver();
}

WebRequest RemoteObjectManagerAsync::DefaultRequest(std::string_view path, int timeout) {
    const ServerContext& context = ServerContext::Instance();
    const AppConfig::AppId& app = AppConfig::Instance().appId;
    WebRequest request{.url = context.url + std::string(path), .timeoutSeconds = timeout};
    request.headers.Set("Accept", "application/json");
    request.headers.Set("Content-Type", "application/json");
    request.headers.Set("Accept-Encoding", "gzip");
    request.headers.Set("App-Version", AppVersion());
    request.headers.Set("Device-Language", LanguageHelper::GetPreferredLanguageCode());
    request.headers.Set("Bundle-Id", app.android);
    request.headers.Set("App-Id", app.pellmont);
    // Leaves out the cookie and the device token if there is none, instead of sending an empty
    // header.
    if (context.HasCookie())
        request.headers.Set("Cookie", context.cookie);
    if (!context.deviceToken.empty())
        request.headers.Set("Device-Token", context.deviceToken);
    // Raised after the default headers are set, so listeners can replace them. The builders for
    // POST, PUT and DELETE set the method only afterwards, so listeners don't see it yet.
    OnRequestCreated().Raise(request);
    return request;
}

WebRequest RemoteObjectManagerAsync::GETRequest(std::string_view path, int timeout) {
    return DefaultRequest(path, timeout);
}

WebRequest RemoteObjectManagerAsync::POSTRequest(std::string_view path, int timeout) {
    WebRequest request = DefaultRequest(path, timeout);
    request.method = "POST";
    request.headers.Set("Content-Encoding", "gzip"); // the backend requires this header even without a body
    return request;
}

WebRequest RemoteObjectManagerAsync::PUTRequest(std::string_view path, int timeout) {
    // Starts from a POST request to get its Content-Encoding header too.
    WebRequest request = POSTRequest(path, timeout);
    request.method = "PUT";
    return request;
}

WebRequest RemoteObjectManagerAsync::DELETERequest(std::string_view path, int timeout) {
    WebRequest request = DefaultRequest(path, timeout);
    request.method = "DELETE";
    return request;
}

// Takes and returns the request by value, so that calls can be nested around a request builder,
// also together with OrNothing().
WebRequest RemoteObjectManagerAsync::AtStake(WebRequest request, WebRequest::Stake stake) {
    request.stake = stake;
    return request;
}

WebRequest RemoteObjectManagerAsync::OrNothing(WebRequest request) {
    request.mayHaveNoAnswer = true;
    return request;
}

Task<RequestResult<void>> RemoteObjectManagerAsync::Exchange(WebRequest request, std::string body, Component* requester,
                                                             Reading reading) {
    // Becomes null if the component is destroyed during a wait, so it must be checked after
    // waiting and before any use of the client.
    const Ref<RemoteObjectManagerAsync> client = this;
    const auto sender = implementation; // keeps the implementation alive until the request is done
    const Requester asking(requester);
    // Each way out below calls the matching End(), even if the client is gone.
    RequestIds::Instance().Begin(request, body);
    BeginRequest(request);

    RequestResult<void> result;
    const bool isAtStake = request.stake != WebRequest::Stake::Nothing;
    // The first attempt consumes the body, so a second one needs a copy. Other requests are never
    // repeated and save the copying.
    const std::string sent = isAtStake ? body : std::string();
    auto outcome = co_await sender->SendRequest(request, std::move(body));
    // Sends the request again, because the backend may have carried it out although no response arrived. The backend
    // recognises the request by its id, and returns the original result.
    if (isAtStake && outcome.failure && !outcome.failure->hasRecord && !outcome.response.wasSilent)
        outcome = co_await sender->SendRequest(request, sent);
    if (outcome.failure) {
        result.failure = std::move(outcome.failure);
    } else {
        std::optional<Failure> unreadable;
        // Parsing JSON may move to another thread. A custom transform may throw, so it runs later,
        // inside the try block.
        if (!reading.mayThrow)
            unreadable = co_await Read(reading, outcome.success.responseString);
        if (!client) {
            RequestIds::Instance().End(request, false);
            co_return {};
        }
        try {
            if (reading.mayThrow)
                unreadable = reading.read(outcome.success.responseString);
            // RejectResponse() always throws. An unreadable answer therefore skips the success
            // steps, and becomes a failure in the handler below.
            if (unreadable)
                client->RejectResponse(outcome.success, TypeName(reading.type));
            sender->SucceedRequest(request, outcome);
            result.success = std::move(outcome.success);
        } catch (const std::exception& exception) {
            result.failure = client->CaughtFailure(request, exception);
        }
    }
    // Exactly one of success and failure is set here. The flag is true only if the requester is
    // still there and the backend's answer was a success or a refusal. An answer that nobody waits
    // for any more counts as false.
    RequestIds::Instance().End(request, !asking.IsGone() && (result.success || result.failure->IsRefusal()));
    // Needed although the client was checked above, because a failed request gets here without
    // that check.
    if (!client)
        co_return {};
    if (result.success)
        client->SucceedRequest(*result.success);
    else
        client->FailRequest(*result.failure);
    // Runs after the failure is logged and before the result is moved out below.
    if (result.failure && !IsRefusedForEarlierSession(request, *result.failure))
        OnRequestFailure().Raise(*result.failure);
    // Asks again at the very end, since a listener may have just destroyed or disabled the
    // requester.
    co_return asking.IsGone() ? RequestResult<void>() : std::move(result);
}

Task<std::optional<Failure>> RemoteObjectManagerAsync::Read(const Reading& reading, const std::string& text) {
    // An empty text isn't an error here: the response object keeps its initial value.
    if (!reading.read || text.empty())
        co_return std::nullopt;
    if (text.size() < Worker::Large)
        co_return reading.read(text);
    // The worker uses both parameters by reference. They must live until it is done, which holds
    // because Exchange() keeps them while it awaits this task.
    co_return co_await Worker::Instance().Run<std::optional<Failure>>([&] { return reading.read(text); });
}

void RemoteObjectManagerAsync::BeginRequest(const WebRequest& request) {
    LogInfo(*this, Tinted(request.url, GetLogColor().uri) + " " + Tinted(request.method, GetLogColor().info));
    lastRequest = request;
    lastRequestDuration = 0;
}

void RemoteObjectManagerAsync::SucceedRequest(const RequestSuccessInfo<>& success) const {
    LogInfo(*this, Tinted(success.uri, GetLogColor().uri) + " " +
                       Tinted(std::to_string(success.statusCode), GetLogColor().success) + " " +
                       StringExtensions::Bracketed(std::to_string(lastRequestDuration) + "ms"));
}

// A failure without an error record is logged with its status alone.
void RemoteObjectManagerAsync::FailRequest(const RequestFailureInfo& failure) const {
    LogInfo(*this, Tinted(failure.uri, GetLogColor().uri) + " " +
                       Tinted(std::to_string(failure.statusCode), GetLogColor().failure) +
                       StringExtensions::Bracketed(std::to_string(lastRequestDuration) + "ms") + "\n" +
                       (failure.error ? failure.error->message : ""));
}

// Logs only the size of the response. Its text may contain personal data, and players send the log with bug reports.
void RemoteObjectManagerAsync::RejectResponse(const RequestSuccessInfo<>& answer, const std::string& type) const {
    LogError(*this, "Failed to deserialize json into " + type + ": " + std::to_string(answer.responseString.size()) +
                        " bytes, status " + std::to_string(answer.statusCode));
    constexpr int FromCache = 304;
    if (answer.statusCode == FromCache) // removes the damaged copy from the cache, or each retry would return it
        HttpCache::Instance().RemoveEntry(Url::PathAndQuery(answer.uri));
    throw std::runtime_error(ServerContext::Instance().Localized("Errors/CORRUPT_RESPONSE_DATA")); // shown to players
}

RequestFailureInfo RemoteObjectManagerAsync::CaughtFailure(const WebRequest& request,
                                                           const std::exception& exception) const {
    LogException(*this, exception, "Request failed: " + request.url);
    // Only the exception's text reaches the failure, so a transform should throw a message that
    // fits there.
    return RequestFailureInfo(exception.what());
}

} // namespace warren
