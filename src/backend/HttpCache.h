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
    std::string lastModified; // both exactly as the server sent them
    std::string etag;
    double entryTime = 0; // seconds since 1970

    // What its body takes in the file, two bytes a character.
    int64_t StoredSize() const;
};

// The answers that the backend can confirm as still good, by path and query. Bodies are sealed only on their way to the
// file, so that answering from here costs a look-up.
class HttpCache {
public:
    static constexpr int64_t MaxCacheSize = 40'000'000;

    // The one that requests use; others exist only as loaded files that are merged into it.
    static HttpCache& Instance();

    int64_t StoredSize() const { return _storedSize; }
    size_t Size() const { return _cacheEntryByUrl.size(); }

    // Keeps an answer that has a "Last-Modified" or an "ETag", and drops the oldest others when there are too many.
    void CacheResponse(std::string_view url, const HttpHeaders& headers, std::string text);

    // Lets the server say that what we have is still good.
    void SetCacheHeaders(WebRequest& request) const;
    static void RemoveCacheHeaders(WebRequest& request);

    // None without an entry; it stays when the entry goes.
    std::shared_ptr<const std::string> GetCachedResponseString(std::string_view pathAndQuery) const;

    void RemoveEntry(std::string_view pathAndQuery);
    void OverwriteEntry(HttpCacheEntry entry) { Put(std::make_shared<const HttpCacheEntry>(std::move(entry))); }
    void OverwriteEntriesWithCache(const HttpCache& other);

    // Saves what the shared cache holds now, beside the running game; true once it is on the disk.
    static Task<bool> SaveAsDefaultCache();
    static std::optional<HttpCache> LoadDefaultCache();

    // The caches that ship with the program, by names like "data/http_cache". Saving is for the tool that makes them.
    static std::optional<HttpCache> LoadBundledCache(std::string_view resource);
    static bool SaveEntriesToBundledCache(std::string_view resource, const std::vector<std::string>& urls);

private:
    using Entry = std::shared_ptr<const HttpCacheEntry>; // shared with a save under way

    void Put(Entry entry);
    void Prune();
    std::string Summary() const;

    std::string ToText() const;
    static std::optional<HttpCache> FromFile(const std::filesystem::path& file, std::string_view what);

    std::map<std::string, Entry, std::less<>> _cacheEntryByUrl;
    int64_t _storedSize = 0;
};

} // namespace warren
