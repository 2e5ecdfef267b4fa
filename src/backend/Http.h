#pragma once

#include "backend/HttpCache.h"
#include "backend/WebTransport.h"
#include "core/Logger.h"
#include "engine/RecordJson.h"

namespace warren {

// Plain requests for public files: they carry none of the backend's headers, and follow where the answer points.
namespace Http {

// With the validators of what the cache holds.
inline Task<WebResponse> Get(std::string url, WebTransport::Progress onProgress = {}) {
    WebRequest request{.url = std::move(url), .followsRedirects = true};
    HttpCache::Instance().SetCacheHeaders(request);
    return WebTransport::Instance().Send(std::move(request), std::move(onProgress));
}

// The record in a good answer: from the cache when it is unchanged, otherwise from the answer, which is then cached.
template<class M> Result<M> ToObject(std::string_view url, const WebResponse& response) {
    HttpCache& cache = HttpCache::Instance();
    const std::string type = TypeName(typeid(M));
    if (response.statusCode == 304) {
        Logger::Info("Http", type + " not modified, loading from disk...");
        const auto cached = cache.GetCachedResponseString(Url::PathAndQuery(url));
        return cached ? FromJson<M>(*cached) : Failure{"the cached " + type + " is gone"};
    }
    Logger::Info("Http", "Fresh " + type + " downloaded");
    Result<M> object = FromJson<M>(response.text);
    if (object)
        cache.CacheResponse(url, response.headers, response.text);
    return object;
}

} // namespace Http

} // namespace warren
