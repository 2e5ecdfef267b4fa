#include "shell/OwnBackend.h"

#include "backend/Worker.h"
#include "server/LocalBackend.h"
#include "server/Mailbox.h"

#include <exception>
#include <utility>

namespace warren {

OwnBackend::OwnBackend(std::filesystem::path folder) : _folder(std::move(folder)), _start(StartIn(_folder)) {}

OwnBackend::~OwnBackend() = default;

Task<OwnBackend::Started> OwnBackend::StartIn(std::filesystem::path folder) {
    return Worker::Instance().Run<Started>([folder = std::move(folder)]() -> Started {
        try {
            LocalBackend::Settings settings;
            settings.data.folder = folder;
            return std::make_shared<LocalBackend>(std::move(settings));
        } catch (const std::exception& exception) {
            return Failure{exception.what()};
        }
    });
}

Task<Result<std::string>> OwnBackend::Url() {
    const auto backend = _backend;
    if (!*backend) {
        Started started = co_await (_start ? *std::exchange(_start, std::nullopt) : StartIn(_folder));
        if (!started)
            co_return Failure{started.Error()};
        *backend = std::move(*started);
    }
    co_return (*backend)->Url();
}

std::filesystem::path OwnBackend::MailFolder() const {
    return Mailbox::FolderIn(_folder);
}

} // namespace warren
