/*
 * Keeps response bodies with their "Last-Modified" and "ETag" values, so that a later request can
 * ask whether they changed and a 304 can be answered from memory. Http::Get() adds the headers
 * through SetCacheHeaders(), and Http::ToObject() then either reads the cached text or stores the
 * new one. Entries are added by Put() and removed by RemoveEntry(), which together keep
 * _storedSize equal to the sum of the entries' sizes. Entries are immutable and shared, so copying
 * a cache copies no bodies, and a save can work on a snapshot while the live cache changes.
 */
#include "backend/HttpCache.h"

#include "backend/FileManager.h"
#include "backend/HttpCacheFile.h"
#include "backend/ServerContext.h"
#include "backend/Worker.h"
#include "core/DateTimeExtensions.h"
#include "core/FloatExtensions.h"
#include "core/Logger.h"
#include "engine/Files.h"
#include "engine/PerGame.h"

#include <algorithm>

namespace warren {

namespace {

std::filesystem::path DefaultFile() {
    return ServerContext::Instance().FileOf("cache");
}

// Uses decimal megabytes with two places: 12,345,678 bytes are about 12.35 MB.
std::string ToMB(int64_t bytes) {
    return FloatExtensions::ToString(FloatExtensions::Round(static_cast<float>(bytes) / 1e6f, 2)) + " MB";
}

// Sends the date back exactly as it was received, because all servers understand their own format.
void SetModifiedSince(WebRequest& request, const HttpCacheEntry& entry) {
    if (!entry.lastModified.empty())
        request.headers.Set("If-Modified-Since", entry.lastModified);
}

} // namespace

int64_t HttpCacheEntry::StoredSize() const {
    return 2 * static_cast<int64_t>(SerializedResponse::Length(responseString.size()));
}

HttpCache& HttpCache::Instance() {
    static PerGame<HttpCache> cache;
    return *cache;
}

void HttpCache::CacheResponse(std::string_view url, const HttpHeaders& headers, std::string text) {
    HttpCacheEntry entry;
    entry.lastModified = headers.Get("Last-Modified");
    entry.etag = headers.Get("ETag");
    // Without either value, no later request could be made conditional, so the entry would be of
    // no use.
    if (entry.lastModified.empty() && entry.etag.empty())
        return;
    entry.url = Url::PathAndQuery(url);
    entry.responseString = std::move(text);
    entry.entryTime = DateTimeHelper::UTCTimestamp();
    // The new entry is added before pruning and normally has the latest time, so it is the last to
    // go. If it exceeds the limit on its own, the loop removes all others and then the entry
    // itself.
    OverwriteEntry(std::move(entry));
    Prune();
}

void HttpCache::Prune() {
    // A size above the limit implies at least one entry, so min_element() has something to find.
    while (_storedSize > MaxCacheSize) {
        const auto isOlder = [](const auto& a, const auto& b) { return a.second->entryTime < b.second->entryTime; };
        const std::string oldest = std::ranges::min_element(_cacheEntryByUrl, isOlder)->first;
        LogInfo(*this, "Cache size limit (" + ToMB(MaxCacheSize) + ") exceeded, pruning entry: " + oldest);
        RemoveEntry(oldest);
    }
}

void HttpCache::SetCacheHeaders(WebRequest& request) const {
    const auto found = _cacheEntryByUrl.find(Url::PathAndQuery(request.url));
    if (found == _cacheEntryByUrl.end())
        return;
    SetModifiedSince(request, *found->second);
    if (!found->second->etag.empty())
        request.headers.Set("If-None-Match", found->second->etag);
}

void HttpCache::RemoveCacheHeaders(WebRequest& request) {
    request.headers.Remove("If-Modified-Since");
    request.headers.Remove("If-None-Match");
}

std::shared_ptr<const std::string> HttpCache::GetCachedResponseString(std::string_view pathAndQuery) const {
    const auto found = _cacheEntryByUrl.find(pathAndQuery);
    if (found == _cacheEntryByUrl.end())
        return nullptr;
    // Shares ownership of the whole entry but points to its string, so the text is not copied and
    // outlives a removal.
    return {found->second, &found->second->responseString};
}

void HttpCache::RemoveEntry(std::string_view pathAndQuery) {
    const auto found = _cacheEntryByUrl.find(pathAndQuery);
    if (found == _cacheEntryByUrl.end())
        return;
    // Must come before the erase, which may free the entry. The recomputed size equals the one
    // added in Put(), because entries can't change.
    _storedSize -= found->second->StoredSize();
    _cacheEntryByUrl.erase(found);
}

void HttpCache::Put(Entry entry) {
    // emplace() keeps an existing entry with the same key. Without this removal, the new entry
    // would be dropped but its size still counted.
    RemoveEntry(entry->url);
    _storedSize += entry->StoredSize();
    _cacheEntryByUrl.emplace(entry->url, std::move(entry));
}

void HttpCache::OverwriteEntriesWithCache(const HttpCache& other) {
    // The other cache must not be this one, because Put() erases the element that the loop is at.
    // The size limit isn't applied here, but by the next CacheResponse() that stores something.
    for (const auto& [url, entry] : other._cacheEntryByUrl)
        Put(entry);
}

Task<bool> HttpCache::SaveAsDefaultCache() {
    const HttpCache snapshot = Instance();
    const std::filesystem::path file = DefaultFile();
    // Encrypting and writing happen in the worker's job, on copies. The job returns the error
    // instead of calling SaveToFile(), so that the failure event is raised after the await and not
    // within the job. The line end matches what LoadFile() strips.
    const auto save = [snapshot, file] { return Files::Write(file, snapshot.ToText() + '\n'); };
    const std::error_code error = co_await Worker::Instance().Run<std::error_code>(save);
    if (!FileManager::ReportSave(error, static_cast<size_t>(snapshot.StoredSize()), file))
        co_return false;
    Logger::Info("HttpCache", "Saved HttpCache to disk. " + snapshot.Summary());
    co_return true;
}

std::string HttpCache::ToText() const {
    // Loading ignores both sizes written here, and counts the entries anew through Put().
    HttpCacheFile file{MaxCacheSize, _storedSize, {}};
    for (const auto& [url, entry] : _cacheEntryByUrl) {
        file.cacheEntryByUrl.Append(url) = {entry->url, SerializedResponse::Write(entry->responseString),
                                            entry->lastModified, entry->etag, entry->entryTime};
    }
    return Encryption::EncryptObject(file);
}

std::optional<HttpCache> HttpCache::FromFile(const std::filesystem::path& path, std::string_view what) {
    const std::optional<HttpCacheFile> file = FileManager::LoadObjectFromEncryptedFile<HttpCacheFile>(path);
    if (!file)
        return std::nullopt;
    HttpCache cache;
    // The map's key becomes the entry's URL, so that the two agree even if the stored URL differs.
    for (const auto& [url, stored] : file->cacheEntryByUrl) {
        // Skips a body that can't be read; it will be fetched again.
        if (std::optional<std::string> text = SerializedResponse::Read(stored.serializedResponseString))
            cache.OverwriteEntry({url, std::move(*text), stored.lastModified, stored.etag, stored.entryTime});
    }
    Logger::Info("HttpCache", "Loaded " + std::string(what) + ". " + cache.Summary());
    return cache;
}

std::string HttpCache::Summary() const {
    return std::to_string(Size()) + " entries, " + ToMB(_storedSize);
}

std::optional<HttpCache> HttpCache::LoadDefaultCache() {
    return FromFile(DefaultFile(), "HttpCache from disk");
}

std::optional<HttpCache> HttpCache::LoadBundledCache(std::string_view resource) {
    return FromFile(FileManager::EncryptedResourcePath(resource), "bundled HttpCache from " + std::string(resource));
}

bool HttpCache::SaveEntriesToBundledCache(std::string_view resource, const std::vector<std::string>& urls) {
    // Starts from the existing bundle, so its other entries are kept. The URLs must have the form
    // of the cache's keys, path and query; those that aren't cached are skipped.
    HttpCache bundled = LoadBundledCache(resource).value_or(HttpCache());
    for (const std::string& url : urls) {
        const auto found = Instance()._cacheEntryByUrl.find(url);
        if (found != Instance()._cacheEntryByUrl.end())
            bundled.Put(found->second);
    }
    return FileManager::SaveToFile(bundled.ToText(), FileManager::EncryptedResourcePath(resource));
}

} // namespace warren
