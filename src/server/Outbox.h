#pragma once

#include "server/WebPage.h"

#include <filesystem>
#include <string>
#include <vector>

namespace warren {

// A folder of e-mails to players, as web pages. There is no mail service: an administrator opens them in a browser and
// forwards them.
class Outbox {
public:
    static std::filesystem::path FolderIn(const std::filesystem::path& dataFolder) { return dataFolder / "mail"; }

    explicit Outbox(std::filesystem::path folder) : _folder(std::move(folder)) {}

    // Stores an e-mail. Replaces an earlier one with the same name. Throws a std::system_error if the e-mail can't be
    // written.
    void Put(const std::string& name, const WebPage& letter) const;

    // Like Put(), but doesn't wait for the disk. The e-mail may be lost if the power fails.
    void PutLightly(const std::string& name, const WebPage& letter) const;

    bool Has(const std::string& name) const { return std::filesystem::exists(FileOf(name)); }
    std::vector<std::string> Names() const;
    void Remove(const std::string& name) const;

private:
    std::filesystem::path FileOf(const std::string& name) const { return _folder / (name + ".html"); }

    std::filesystem::path _folder;
};

} // namespace warren
