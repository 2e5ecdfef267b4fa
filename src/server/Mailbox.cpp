#include "server/Mailbox.h"

#include "backend/AppConfig.h"
#include "engine/Files.h"

#include <system_error>

namespace warren {

namespace {

constexpr std::string_view Head = R"(<!DOCTYPE html>
<html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><style>
body { background: #fbf0dc; color: #4a3350; font: 20px/1.5 sans-serif; text-align: center; margin: 12vh auto; max-width: 26em; padding: 0 1em }
h1 { color: #ee7a35 }
b, a { display: inline-block; background: #f4b73f; color: #4a3350; border-radius: 14px; padding: .5em 1.2em; font-weight: bold; text-decoration: none }
</style></head><body><h1>)";

} // namespace

void Mailbox::Put(const std::string& name, const WebPage& letter) const {
    const std::filesystem::path file = _folder / (name + ".html");
    if (const std::error_code error = Files::Write(file, letter.html))
        throw std::system_error(error, file.string());
}

WebPage Mailbox::MakePage(std::string_view term, std::string_view language, std::string_view below,
                          std::string_view address) const {
    std::string html(Head);
    html += AppConfig::Instance().displayName + "</h1><p>" + Text(term, language) + "</p>";
    if (address.starts_with(AppConfig::Instance().url.deepLinkScheme))
        html += "<script>location.href = \"" + std::string(address) + "\"</script>";
    if (!address.empty())
        html += "<a href=\"" + std::string(address) + "\">" + std::string(below) + "</a>";
    else if (!below.empty())
        html += "<b>" + std::string(below) + "</b>";
    return {html + "</body></html>\n"};
}

} // namespace warren
