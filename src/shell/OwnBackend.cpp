#include "shell/OwnBackend.h"

#include "backend/Worker.h"
#include "server/LocalBackend.h"
#include "server/Mailbox.h"

#include <exception>
#include <utility>

namespace warren {

OwnBackend::OwnBackend(std::filesystem::path folder, std::vector<std::string> admins)
    : _folder(std::move(folder)), _admins(std::move(admins)), _start(Start()) {}

OwnBackend::~OwnBackend() = default;

Task<OwnBackend::Started> OwnBackend::Start() const {
    return Worker::Instance().Run<Started>([folder = _folder, admins = _admins]() -> Started {
        try {
            LocalBackend::Settings settings;
            settings.data.folder = folder;
            settings.data.admins = admins;
            return std::make_shared<LocalBackend>(std::move(settings));
        } catch (const std::exception& exception) {
            return Failure{exception.what()};
        }
    });
}

Task<Result<std::string>> OwnBackend::Url() {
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

std::filesystem::path OwnBackend::MailFolder() const {
    return Mailbox::FolderIn(_folder);
}

} // namespace warren
