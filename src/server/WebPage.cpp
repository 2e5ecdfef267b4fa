#include "server/WebPage.h"

#include "backend/AppConfig.h"
#include "server/Secrets.h"
#include "server/Translations.h"
#include "server/VisibleText.h"

namespace warren {

namespace {

constexpr std::string_view Head = R"(<!DOCTYPE html>
<html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><style>
body { background: #fbf0dc; color: #4a3350; font: 20px/1.5 sans-serif; text-align: center; margin: 12vh auto; max-width: 26em; padding: 0 1em }
h1 { color: #ee7a35 }
input, button { font: inherit; border: 0; border-radius: 14px; padding: .5em; margin: .3em }
b, a, button { display: inline-block; background: #f4b73f; color: #4a3350; border-radius: 14px; padding: .5em 1.2em; font-weight: bold; text-decoration: none }
</style></head><body><h1>)";

// Escapes HTML, which players could put into their names or addresses.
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

WebPage MakePage(const Translations& translations, const WebPageContent& content) {
    std::string html(Head);
    html += AppConfig::Instance().displayName + "</h1><p>" + translations.Text(content.term, content.language) + "</p>";
    if (!content.condition.empty())
        html += "<p>" + translations.Text(content.condition, content.language) + "</p>";
    if (!content.about.empty())
        html += "<p>" + Escape(VisibleText(content.about)) + "</p>";
    if (content.address.starts_with(AppConfig::Instance().url.deepLinkScheme))
        html += "<script>location.href = \"" + std::string(content.address) +
                "\"</script>"; // the address is already escaped
    if (content.form != WebPageContent::Form::None)
        html += "<form method=\"post\" enctype=\"text/plain\" action=\"?form=" + Secrets::NewToken() + "\">" +
                (content.form == WebPageContent::Form::Password
                     ? "<input type=\"password\" name=\"password\" required autofocus> "
                     : "") +
                "<button>" + Escape(content.below) + "</button></form>";
    else if (!content.address.empty())
        html += "<a href=\"" + Escape(content.address) + "\">" + Escape(content.below) + "</a>";
    else if (!content.below.empty())
        html += "<b>" + Escape(content.below) + "</b>";
    return {html + "</body></html>\n"};
}

} // namespace warren
