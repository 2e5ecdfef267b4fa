#pragma once

#include "server/WebPage.h"

#include <filesystem>
#include <string>
#include <vector>

namespace warren {

// Where the letters to players go. There is no mail service behind it: whoever runs the server finds them in a folder
// beside the data and opens them in a browser.
class Outbox {
public:
    static std::filesystem::path FolderIn(const std::filesystem::path& dataFolder) { return dataFolder / "mail"; }

    explicit Outbox(std::filesystem::path folder) : _folder(std::move(folder)) {}

    // In place of the one that had the same name. Throws a std::system_error when it can't be written.
    void Put(const std::string& name, const WebPage& letter) const;

    // The same for one that may be lost with the power, and so keeps nobody waiting.
    void PutLightly(const std::string& name, const WebPage& letter) const;

    bool Has(const std::string& name) const { return std::filesystem::exists(FileOf(name)); }
    std::vector<std::string> Names() const;
    void Remove(const std::string& name) const;

private:
    std::filesystem::path FileOf(const std::string& name) const { return _folder / (name + ".html"); }

    std::filesystem::path _folder;
};

} // namespace warren
