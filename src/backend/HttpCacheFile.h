#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// The format of the cache file: JSON whose response bodies are encrypted one by one, and which is then encrypted as a
// whole.
struct HttpCacheFile {
    struct Entry {
        std::string url;
        std::string serializedResponseString;
        std::string lastModified;
        std::string etag;
        double entryTime = 0;
    };

    int64_t maxCacheSize = 0;
    int64_t storedSize = 0;
    OrderedMap<Entry> cacheEntryByUrl;
};

template<> Record<HttpCacheFile::Entry> Describe();
template<> Record<HttpCacheFile> Describe();

// The format of a response body in the cache file: a binary stream with one string, in Base64, encrypted.
namespace SerializedResponse {

std::string Write(std::string_view text);
std::optional<std::string> Read(std::string_view stored);

// The length of Write's result for a text of `textLength` bytes.
size_t Length(size_t textLength);

} // namespace SerializedResponse

} // namespace warren
