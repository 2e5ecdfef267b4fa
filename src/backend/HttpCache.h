#pragma once

#include "backend/WebRequest.h"
#include "engine/Task.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct HttpCacheEntry {
    std::string url; // path and query
    std::string responseString;
    std::string lastModified; // like `etag`, stored exactly as the server sent it
    std::string etag;
    double entryTime = 0; // seconds since 1970

    // Size of the body in the cache file, counted as two bytes per character.
    int64_t StoredSize() const;
};

// Responses that the backend can confirm as unchanged, by path and query. They are kept unencrypted in memory, and
// encrypted only when the cache is saved.
class HttpCache {
public:
    static constexpr int64_t MaxCacheSize = 40'000'000;

    // The cache that requests use. Other instances are only loaded to be merged into it.
    static HttpCache& Instance();

    int64_t StoredSize() const { return _storedSize; }
    size_t Size() const { return _cacheEntryByUrl.size(); }

    // Stores the response if it has a "Last-Modified" or "ETag" header. Removes the oldest entries if the cache gets
    // too large.
    void CacheResponse(std::string_view url, const HttpHeaders& headers, std::string text);

    // Makes the request conditional: if the cached response is still valid, the server replies with 304 and no body.
    void SetCacheHeaders(WebRequest& request) const;
    static void RemoveCacheHeaders(WebRequest& request);

    // Null if there is no entry. The string stays valid when the entry is removed.
    std::shared_ptr<const std::string> GetCachedResponseString(std::string_view pathAndQuery) const;

    void RemoveEntry(std::string_view pathAndQuery);
    void OverwriteEntry(HttpCacheEntry entry) { Put(std::make_shared<const HttpCacheEntry>(std::move(entry))); }
    void OverwriteEntriesWithCache(const HttpCache& other);

    // Saves the shared cache on another thread. Returns true once it is on the disk.
    static Task<bool> SaveAsDefaultCache();
    static std::optional<HttpCache> LoadDefaultCache();

    // Caches that ship with the program, named like "data/http_cache". Only a build tool saves them.
    static std::optional<HttpCache> LoadBundledCache(std::string_view resource);
    static bool SaveEntriesToBundledCache(std::string_view resource, const std::vector<std::string>& urls);

private:
    using Entry = std::shared_ptr<const HttpCacheEntry>; // shared with a running save

    void Put(Entry entry);
    void Prune();
    std::string Summary() const;

    std::string ToText() const;
    static std::optional<HttpCache> FromFile(const std::filesystem::path& file, std::string_view what);

    std::map<std::string, Entry, std::less<>> _cacheEntryByUrl;
    int64_t _storedSize = 0;
};

} // namespace warren
