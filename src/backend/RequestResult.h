#pragma once

#include "backend/RequestFailureInfo.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

// RequestSuccessInfo<> is what all answers have in common.
template<class T = void> struct RequestSuccessInfo;

template<> struct RequestSuccessInfo<void> {
    std::string uri;
    int statusCode = 0;         // 1 to 399; 304 when the answer came from the cache
    std::string responseString; // for a 304 the cached one
};

template<class T> struct RequestSuccessInfo : RequestSuccessInfo<> {
    T responseObject{};
};

// How a request ended: with a success or with a failure. It has neither when whoever asked was gone by then.
template<class T> struct RequestResult {
    std::optional<RequestSuccessInfo<T>> success = {};
    std::optional<RequestFailureInfo> failure = {};
};

// Told how the request ended; exactly one of the two is there.
template<class T>
using GenericCompletion = std::function<void(const RequestSuccessInfo<T>* success, const RequestFailureInfo* failure)>;

// Tells nobody when whoever asked was gone by then.
template<class T> void Tell(const GenericCompletion<T>& completion, const RequestResult<T>& result) {
    if (completion && (result.success || result.failure))
        completion(result.success ? &*result.success : nullptr, result.failure ? &*result.failure : nullptr);
}

// Makes the response object of an answer's text. What it throws becomes the failure's message.
template<class T> using StringToObject = std::function<T(const std::string& text)>;

} // namespace warren
