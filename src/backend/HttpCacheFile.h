#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// A cache as its file has it: JSON whose bodies are sealed one by one, sealed again as a whole.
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

// A body in its file: a record stream of one string, in Base64, encrypted.
namespace SerializedResponse {

std::string Write(std::string_view text);
std::optional<std::string> Read(std::string_view stored);

// Of what Write gives for a text of that many bytes.
size_t Length(size_t textLength);

} // namespace SerializedResponse

} // namespace warren
