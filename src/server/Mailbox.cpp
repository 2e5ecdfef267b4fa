#include "server/Mailbox.h"

#include "backend/AppConfig.h"
#include "engine/Files.h"
#include "server/Secrets.h"
#include "server/VisibleText.h"

#include <system_error>

namespace warren {

namespace {

constexpr std::string_view Head = R"(<!DOCTYPE html>
<html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><style>
body { background: #fbf0dc; color: #4a3350; font: 20px/1.5 sans-serif; text-align: center; margin: 12vh auto; max-width: 26em; padding: 0 1em }
h1 { color: #ee7a35 }
input, button { font: inherit; border: 0; border-radius: 14px; padding: .5em; margin: .3em }
b, a, button { display: inline-block; background: #f4b73f; color: #4a3350; border-radius: 14px; padding: .5em 1.2em; font-weight: bold; text-decoration: none }
</style></head><body><h1>)";

// Players choose their names and addresses themselves.
std::string Escape(std::string_view text) {
    std::string escaped;
    for (const char letter : text) {
        switch (letter) {
        case '&':
            escaped += "&amp;";
            break;
        case '<':
            escaped += "&lt;";
            break;
        case '>':
            escaped += "&gt;";
            break;
        case '"':
            escaped += "&quot;";
            break;
        default:
            escaped += letter;
        }
    }
    return escaped;
}

} // namespace

void Mailbox::Put(const std::string& name, const WebPage& letter) const {
    if (const std::error_code error = Files::Write(FileOf(name), letter.html))
        throw std::system_error(error, FileOf(name).string());
}

void Mailbox::PutLightly(const std::string& name, const WebPage& letter) const {
    if (const std::error_code error = Files::Note(FileOf(name), letter.html))
        throw std::system_error(error, FileOf(name).string());
}

std::vector<std::string> Mailbox::Names() const {
    std::vector<std::string> names;
    std::error_code ignored; // nobody has got a letter yet
    for (const auto& entry : std::filesystem::directory_iterator(_folder, ignored)) {
        if (entry.path().extension() == ".html")
            names.push_back(entry.path().stem().string());
    }
    return names;
}

void Mailbox::Remove(const std::string& name) const {
    std::error_code ignored; // whoever runs the server may have thrown it away himself
    std::filesystem::remove(FileOf(name), ignored);
}

WebPage Mailbox::MakePage(const Page& page) const {
    std::string html(Head);
    html += AppConfig::Instance().displayName + "</h1><p>" + Text(page.term, page.language) + "</p>";
    if (!page.condition.empty())
        html += "<p>" + Text(page.condition, page.language) + "</p>";
    if (!page.about.empty())
        html += "<p>" + Escape(VisibleText(page.about)) + "</p>";
    if (page.address.starts_with(AppConfig::Instance().url.deepLinkScheme))
        html += "<script>location.href = \"" + std::string(page.address) + "\"</script>"; // of escaped letters only
    if (page.form != Form::None)
        html += "<form method=\"post\" enctype=\"text/plain\" action=\"?form=" + Secrets::NewToken() + "\">" +
                (page.form == Form::Password ? "<input type=\"password\" name=\"password\" required autofocus> " : "") +
                "<button>" + Escape(page.below) + "</button></form>";
    else if (!page.address.empty())
        html += "<a href=\"" + Escape(page.address) + "\">" + Escape(page.below) + "</a>";
    else if (!page.below.empty())
        html += "<b>" + Escape(page.below) + "</b>";
    return {html + "</body></html>\n"};
}

} // namespace warren
