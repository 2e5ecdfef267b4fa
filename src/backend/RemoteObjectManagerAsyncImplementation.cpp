#include "backend/RemoteObjectManagerAsyncImplementation.h"

#include "backend/Gzip.h"
#include "backend/ServerContext.h"
#include "backend/Signature.h"
#include "backend/WebTransport.h"
#include "core/Logger.h"
#include "engine/RecordJson.h"
#include "engine/text/Terms.h"

namespace warren {

namespace {

constexpr int Unavailable = 503;

std::string Localized(std::string_view term) {
    const Terms* terms = ServerContext::Instance().terms;
    return std::string(terms ? terms->Get(term) : term);
}

bool IsGood(const WebResponse& response) {
    return response.statusCode > 0 && response.errorText.empty();
}

} // namespace

Event<const std::exception&>& RemoteObjectManagerAsyncImplementation::OnUnknownException() {
    static Event<const std::exception&> event;
    return event;
}

Event<const std::string&>& RemoteObjectManagerAsyncImplementation::OnInvalidResponseSignature() {
    static Event<const std::string&> event;
    return event;
}

Task<RemoteObjectManagerAsyncImplementation::Outcome>
RemoteObjectManagerAsyncImplementation::SendRequest(WebRequest request, std::string body) const {
    WebResponse response = co_await Send(request, std::move(body));
    co_return ProcessCompletedRequest(request, std::move(response));
}

Task<WebResponse> RemoteObjectManagerAsyncImplementation::Send(WebRequest request, std::string body) const {
    const std::string url = request.url;
    try {
        if (!body.empty()) {
            request.headers.Set("Signature", CreateSignature(body, ServerContext::Instance().deviceToken));
            request.body = Gzip::Compress(body);
        }
        co_return co_await WebTransport::Instance().Send(std::move(request));
    } catch (const std::exception& exception) {
        Logger::Exception(tag, exception, "Failed to send request: " + url);
        OnUnknownException().Raise(exception);
        co_return WebResponse{.errorText = exception.what()};
    }
}

RemoteObjectManagerAsyncImplementation::Outcome
RemoteObjectManagerAsyncImplementation::ProcessCompletedRequest(const WebRequest& request, WebResponse response) const {
    Outcome outcome;
    if (IsGood(response))
        outcome.success = {request.url, response.statusCode, std::move(response.text)};
    else
        outcome.failure = FailRequest(request, response);
    outcome.response = std::move(response);
    return outcome;
}

RequestFailureInfo RemoteObjectManagerAsyncImplementation::FailRequest(const WebRequest& request,
                                                                       const WebResponse& response) const {
    using enum Networking::FailureReason;
    RequestFailureInfo failure(Localized("Errors/UNKNOWN"));
    if (response.statusCode == Unavailable) {
        failure = RequestFailureInfo(Localized("Errors/UNDER_MAINTENANCE"));
        failure.failureReason = UnderMaintenance;
    } else if (!response.wasConnected) {
        failure = RequestFailureInfo(Localized("Errors/NO_INTERNET"));
        failure.failureReason = NoInternet;
    }
    failure.uri = request.url;
    failure.statusCode = response.statusCode;

    if (!response.text.empty()) {
        // Only its length: a proxy's page or half a record has no business in the log.
        Result<std::optional<ErrorResponse>> body = FromJson<std::optional<ErrorResponse>>(response.text);
        if (!body) {
            Logger::Error("RemoteObjectManagerAsyncImplementation",
                          "Failed to parse error response of " + std::to_string(response.text.size()) +
                              " bytes, status " + std::to_string(response.statusCode) + ": " + body.Error());
        } else if (*body) {
            failure.error = std::move((*body)->error);
            failure.info = std::move((*body)->info);
        }
    }
    if (delegate)
        delegate->FailRequest(failure);
    return failure;
}

void RemoteObjectManagerAsyncImplementation::SucceedRequest(const WebRequest&, const Outcome& outcome) const {
    if (delegate)
        delegate->SucceedRequest(outcome.success, outcome.response);
}

} // namespace warren
