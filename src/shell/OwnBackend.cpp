/*
 * Runs a LocalBackend inside the game and gives out its address. The constructor already starts it
 * on a worker, and the first Url() waits for that start; later calls answer from the shared
 * `_backend`, or start again if it is still empty. The port is kept in a small file in the data
 * folder, which connects one start with the next and lets IsAddress() recognise the address
 * without a running backend.
 */
#include "shell/OwnBackend.h"

#include "backend/Worker.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "server/LocalBackend.h"
#include "server/Outbox.h"

#include <algorithm>
#include <cstdlib>
#include <exception>
#include <utility>

namespace warren {

namespace {

// The file that stores the port. The port is used again, because links in e-mails and links that players have copied
// contain it.
std::filesystem::path PortFile(const std::filesystem::path& folder) {
    return folder / "port";
}

int LastPort(const std::filesystem::path& folder) {
    std::string port;
    (void)Files::Read(PortFile(folder), port); // the file doesn't exist before the first start
    // Text without a number gives 0, and 70000 becomes 65535, so the result always fits a port.
    return std::clamp(std::atoi(port.c_str()), 0, 65'535);
}

} // namespace

std::filesystem::path OwnBackend::Folder() {
    return DataFolder::Path() / "backend";
}

// `_start` must be initialised after the other two, because Start() copies them.
OwnBackend::OwnBackend(std::vector<std::string> admins)
    : _folder(Folder()), _admins(std::move(admins)), _start(Start()) {}

OwnBackend::~OwnBackend() = default;

Task<OwnBackend::Started> OwnBackend::Start() const {
    // The worker gets copies of the folder and the admins, so that its work doesn't depend on this
    // object.
    return Worker::Instance().Run<Started>([folder = _folder, admins = _admins]() -> Started {
        try {
            LocalBackend::Settings settings;
            settings.data.folder = folder;
            settings.data.admins = admins;
            settings.http.port = LastPort(folder);
            settings.http.takesOtherPort = true;
            auto backend = std::make_shared<LocalBackend>(std::move(settings));
            if (backend->Port() != LastPort(folder))
                // Ignores errors: without this file, only old links stop working.
                (void)Files::Write(PortFile(folder), std::to_string(backend->Port()));
            return backend;
        } catch (const NewerDataError&) {
            return Failure{std::string(NeedsNewerGame)};
        } catch (const std::exception& exception) {
            return Failure{exception.what()};
        }
    });
}

Task<Result<std::string>> OwnBackend::Url() {
    // The coroutine holds its own reference, and doesn't touch `this` after the wait, when this
    // object may already be destroyed.
    const auto backend = _backend;
    if (!*backend) {
        Started started = co_await (_start ? *std::exchange(_start, std::nullopt) : Start());
        if (!started)
            co_return Failure{started.Error()};
        *backend = std::move(*started);
    }
    co_return (*backend)->Url();
}

std::string OwnBackend::DamagedFile() const {
    return *_backend ? (*_backend)->DamagedFile().filename().string() : std::string();
}

bool OwnBackend::IsAddress(std::string_view url) {
    return url == "http://127.0.0.1:" + std::to_string(LastPort(Folder()));
}

std::filesystem::path OwnBackend::MailFolder() const {
    return Outbox::FolderIn(_folder);
}

} // namespace warren
