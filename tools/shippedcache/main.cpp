// Makes the answers that ship with the program: what it shows when no backend can be reached. shippedcache OUTPUT

#include "backend/HttpCache.h"
#include "backend/records/ReferenceData.h"
#include "core/DateTimeExtensions.h"
#include "engine/Resources.h"
#include "server/Backend.h"

#include <cstdio>
#include <stdexcept>

using namespace warren;

namespace {

// Asks the backend directly, without a network, and puts its answer into the shared cache under
// the same path. Any status but 200 throws before the entry is stored, so a refusal can't end up
// among the shipped answers.
std::string Keep(Backend& backend, const std::string& path) {
    IncomingRequest request;
    request.verb = "GET";
    request.path = path;
    const OutgoingAnswer answer = backend.Answer(request);
    if (answer.status != 200)
        throw std::runtime_error(path + " is refused: " + answer.json);
    HttpCache::Instance().OverwriteEntry({path, answer.json, "", answer.eTag, DateTimeHelper::UTCTimestamp()});
    return answer.json;
}

void Make(const std::filesystem::path& output) {
    const std::filesystem::path scratch = output / "data" / "scratch";
    // Starts from an empty folder, so that data left by an interrupted run can't change the
    // answers.
    std::filesystem::remove_all(scratch);
    std::vector<std::string> paths = {"/referenceData/v2"};
    {
        // The inner block ends the backend's life before its folder is deleted below.
        Backend backend({.folder = scratch, .admins = {}});
        const Result<ZBPReferenceData> reference = FromJson<ZBPReferenceData>(Keep(backend, paths[0]));
        // The second path is only known from the first answer, so the order of the two requests
        // matters.
        paths.push_back("/levels/" + reference->kingdomIndex.level);
        Keep(backend, paths[1]);
    }
    std::filesystem::remove_all(scratch);
    Resources::Override(output);
    if (!HttpCache::SaveEntriesToBundledCache("data/http_cache", paths))
        throw std::runtime_error("the cache can't be written");
}

} // namespace

int main(int count, char** words) {
    try {
        // The count includes the program's own name, so 2 means exactly one argument.
        if (count != 2)
            throw std::runtime_error("shippedcache OUTPUT");
        Make(words[1]);
        return 0;
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "%s\n", exception.what());
        return 1;
    }
}
