// Makes the answers that ship with the game, from what an empty backend says: answers CONTENT_FOLDER DATA_FOLDER
//
// A game that starts for the first time has them confirmed instead of sent, and plays the lobby when it can't be had.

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
    Console::SetLeastShown(Console::Severity::Warning); // it is part of the build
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
