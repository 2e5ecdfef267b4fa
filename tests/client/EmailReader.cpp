#include "EmailReader.h"

#include "server/Outbox.h"

#include <fstream>
#include <httplib.h>
#include <iterator>

namespace warren {

std::filesystem::path EmailFile(const std::filesystem::path& dataFolder, const std::string& name) {
    std::filesystem::path latest;
    std::error_code ignored; // the folder doesn't exist before the first e-mail
    for (const auto& entry : std::filesystem::directory_iterator(Outbox::FolderIn(dataFolder), ignored)) {
        if (entry.path().stem().string().starts_with(name) &&
            (latest.empty() || entry.last_write_time() > std::filesystem::last_write_time(latest)))
            latest = entry.path();
    }
    return latest;
}

std::string FollowEmailLink(const std::filesystem::path& dataFolder, const std::string& name,
                            const std::string& password) {
    std::ifstream file(EmailFile(dataFolder, name));
    const std::string email(std::istreambuf_iterator<char>(file), {});
    const std::string before = "href=\"http://127.0.0.1:";
    const size_t begin = email.find(before);
    if (begin == email.npos)
        return {};
    const std::string address =
        email.substr(begin + before.size(), email.find('"', begin + before.size()) - begin - before.size());
    const size_t path = address.find('/');
    httplib::Client browser("127.0.0.1", std::stoi(address.substr(0, path)));
    browser.set_read_timeout(std::chrono::minutes(1));
    browser.Get(address.substr(path)); // opens the link once before the player does, like many mail services
    httplib::Result response = browser.Get(address.substr(path));
    if (response && response->body.find("<form") != std::string::npos) {
        const size_t action = response->body.find("?form=");
        const std::string form = response->body.substr(action, response->body.find('"', action) - action);
        for (int click = 0; click < 2; ++click) // double-clicks like many players, who only see the second response
            response = browser.Post(address.substr(path) + form, "password=" + password + "\r\n", "text/plain");
    }
    return response && response->status == 200 ? response->body : std::string();
}

std::string PasswordOn(const std::string& page) {
    const size_t begin = page.find("<b>");
    return begin == page.npos ? std::string() : page.substr(begin + 3, page.find("</b>") - begin - 3);
}

} // namespace warren
