#pragma once

#include "backend/RequestFailureInfo.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

// RequestSuccessInfo<> contains what all successful responses have in common.
template<class T = void> struct RequestSuccessInfo;

template<> struct RequestSuccessInfo<void> {
    std::string uri;
    int statusCode = 0;         // always below 400; 304 if the response came from the cache
    std::string responseString; // the cached text if the status is 304
};

template<class T> struct RequestSuccessInfo : RequestSuccessInfo<> {
    T responseObject{};
};

// The outcome of a request: a success or a failure. Has neither if the requesting component was gone when the response
// arrived.
template<class T> struct RequestResult {
    std::optional<RequestSuccessInfo<T>> success = {};
    std::optional<RequestFailureInfo> failure = {};
};

// Called with the outcome of a request. Exactly one of the two pointers isn't null.
template<class T>
using GenericCompletion = std::function<void(const RequestSuccessInfo<T>* success, const RequestFailureInfo* failure)>;

// Calls the completion, unless the requesting component was gone when the response arrived.
template<class T> void Tell(const GenericCompletion<T>& completion, const RequestResult<T>& result) {
    if (completion && (result.success || result.failure))
        completion(result.success ? &*result.success : nullptr, result.failure ? &*result.failure : nullptr);
}

// Converts the text of a response to an object. If it throws, the request fails with the exception's message.
template<class T> using StringToObject = std::function<T(const std::string& text)>;

} // namespace warren
