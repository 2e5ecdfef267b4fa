#pragma once

#include "backend/RequestResult.h"
#include "backend/WebRequest.h"
#include "engine/Event.h"
#include "engine/Task.h"

#include <exception>
#include <string>

namespace warren {

// Receives the outcome of each request of one client, before the caller does.
class IRemoteObjectManagerImplDelegate {
public:
    virtual ~IRemoteObjectManagerImplDelegate() = default;
    virtual void FailRequest(const RequestFailureInfo& failure) = 0;
    virtual void SucceedRequest(const RequestSuccessInfo<>& success, const WebResponse& response) = 0;
};

// Sends the requests of a client. Handles headers, status codes and the cache, but doesn't parse the responses.
class RemoteObjectManagerAsyncImplementation {
public:
    // A failure, or a success whose text hasn't been parsed yet.
    struct Outcome {
        RequestSuccessInfo<> success;
        std::optional<RequestFailureInfo> failure;
        WebResponse response;
    };

    std::string tag; // the client's name in the log
    IRemoteObjectManagerImplDelegate* delegate = nullptr;

    // Raised when sending a request throws an exception.
    static Event<const std::exception&>& OnUnknownException();
    // Never raised yet, because the backend doesn't sign its responses. The argument is the request's URL.
    static Event<const std::string&>& OnInvalidResponseSignature();

    Task<Outcome> SendRequest(WebRequest request, std::string body) const;

    // Call this once the response has been parsed: only valid responses are cached.
    void SucceedRequest(const WebRequest& request, const Outcome& outcome) const;

private:
    Task<WebResponse> Send(WebRequest request, std::string body) const;
    Outcome ProcessCompletedRequest(const WebRequest& request, WebResponse response) const;
    RequestFailureInfo FailRequest(const WebRequest& request, const WebResponse& response) const;
};

} // namespace warren
