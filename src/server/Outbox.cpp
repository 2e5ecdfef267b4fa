#include "server/Outbox.h"

#include "engine/Files.h"

#include <system_error>

namespace warren {

void Outbox::Put(const std::string& name, const WebPage& letter) const {
    if (const std::error_code error = Files::Write(FileOf(name), letter.html))
        throw std::system_error(error, FileOf(name).string());
}

void Outbox::PutLightly(const std::string& name, const WebPage& letter) const {
    if (const std::error_code error = Files::Note(FileOf(name), letter.html))
        throw std::system_error(error, FileOf(name).string());
}

std::vector<std::string> Outbox::Names() const {
    std::vector<std::string> names;
    std::error_code ignored; // a missing folder counts as empty; the first e-mail creates it
    for (const auto& entry : std::filesystem::directory_iterator(_folder, ignored)) {
        if (entry.path().extension() == ".html")
            names.push_back(entry.path().stem().string());
    }
    return names;
}

void Outbox::Remove(const std::string& name) const {
    std::error_code ignored; // an administrator may have deleted the file
    std::filesystem::remove(FileOf(name), ignored);
}

} // namespace warren
