// Creates the responses that ship with the game, by asking an empty backend: answers CONTENT_FOLDER DATA_FOLDER
//
// When the game starts for the first time, it only checks whether they are still current. If the backend can't be
// reached, the lobby can be played with them.

#include "backend/Gzip.h"
#include "backend/HttpCache.h"
#include "backend/Signature.h"
#include "engine/Console.h"
#include "engine/Resources.h"
#include "server/Backend.h"

#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace {

using namespace warren;

constexpr std::string_view DeviceToken = "the device that asks for the answers that ship";

OutgoingResponse Ask(Backend& backend, IncomingRequest request) {
    request.deviceToken = DeviceToken;
    OutgoingResponse answer = backend.Answer(request);
    if (answer.status != 200)
        throw std::runtime_error(request.path + " gives " + std::to_string(answer.status) + " " + answer.json);
    return answer;
}

void LogIn(Backend& backend) {
    const std::string login = R"({"device":{"token":")" + std::string(DeviceToken) + R"("}})";
    IncomingRequest request;
    request.verb = "POST";
    request.path = "/users/login/v2/guest";
    request.SetBody(Gzip::Compress(login));
    request.signature = CreateSignature(login, DeviceToken);
    Ask(backend, std::move(request));
}

void KeepAnswer(Backend& backend, const std::string& path) {
    IncomingRequest request;
    request.verb = "GET";
    request.path = path;
    const OutgoingResponse answer = Ask(backend, std::move(request));
    HttpHeaders headers;
    headers.Set("ETag", answer.eTag);
    HttpCache::Instance().CacheResponse(path, headers, answer.json);
}

} // namespace

int main(int count, char** words) {
    if (count != 3) {
        std::fprintf(stderr, "answers CONTENT_FOLDER DATA_FOLDER\n");
        return 1;
    }
    Console::SetLeastShown(Console::Severity::Warning); // keeps the output of the build short
    try {
        const std::vector<std::string> paths = {"/referenceData/v2", "/levels/kingdom_lobby"};
        Backend::Settings settings;
        settings.folder = words[2];
        Backend backend(std::move(settings));
        LogIn(backend);
        for (const std::string& path : paths)
            KeepAnswer(backend, path);
        Resources::Override(words[1]);
        return HttpCache::SaveEntriesToBundledCache("data/http_cache", paths) ? 0 : 1;
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "answers: %s\n", exception.what());
        return 1;
    }
}
