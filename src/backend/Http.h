#pragma once

#include "backend/HttpCache.h"
#include "backend/WebTransport.h"
#include "core/Logger.h"
#include "engine/RecordJson.h"

namespace warren {

// Requests for public files. They carry none of the backend's headers, and follow redirects.
namespace Http {

// Sends a conditional request if the cache has a response for this URL.
inline Task<WebResponse> Get(std::string url, WebTransport::Progress onProgress = {}) {
    WebRequest request{.url = std::move(url), .followsRedirects = true};
    HttpCache::Instance().SetCacheHeaders(request);
    return WebTransport::Instance().Send(std::move(request), std::move(onProgress));
}

// Parses the response. If the server says that the file is unchanged, uses the cached text. Otherwise caches the new
// text.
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
