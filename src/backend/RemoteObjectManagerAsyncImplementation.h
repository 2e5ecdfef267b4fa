#pragma once

#include "backend/RequestResult.h"
#include "backend/WebRequest.h"
#include "engine/Event.h"
#include "engine/Task.h"

#include <exception>
#include <string>

namespace warren {

// Sees every outcome of one client before whoever asked does.
class IRemoteObjectManagerImplDelegate {
public:
    virtual ~IRemoteObjectManagerImplDelegate() = default;
    virtual void FailRequest(const RequestFailureInfo& failure) = 0;
    virtual void SucceedRequest(const RequestSuccessInfo<>& success, const WebResponse& response) = 0;
};

// The sending half of a client: knows headers, status codes and the cache, but no response objects.
class RemoteObjectManagerAsyncImplementation {
public:
    // A success whose response object is still to be made, or a failure.
    struct Outcome {
        RequestSuccessInfo<> success;
        std::optional<RequestFailureInfo> failure;
        WebResponse response;
    };

    std::string tag; // the client's name in the log
    IRemoteObjectManagerImplDelegate* delegate = nullptr;

    // An error in our own code on the way to the backend.
    static Event<const std::exception&>& OnUnknownException();
    // With the request's URL. Answers carry no signature yet, so nothing raises it.
    static Event<const std::string&>& OnInvalidResponseSignature();

    Task<Outcome> SendRequest(WebRequest request, std::string body) const;

    // To be called once the response object is made: only an answer that could be read is worth keeping.
    void SucceedRequest(const WebRequest& request, const Outcome& outcome) const;

private:
    Task<WebResponse> Send(WebRequest request, std::string body) const;
    Outcome ProcessCompletedRequest(const WebRequest& request, WebResponse response) const;
    RequestFailureInfo FailRequest(const WebRequest& request, const WebResponse& response) const;
};

} // namespace warren
