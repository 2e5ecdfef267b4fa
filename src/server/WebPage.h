#pragma once

#include <string>
#include <string_view>

namespace warren {

class Translations;

// An HTML page for a browser: an e-mail, or the response to a link.
struct WebPage {
    std::string html;
};

// The password that a player has entered on such a page.
struct EnteredPassword {
    std::string text;
};

// What a page shows, and the form that it sends back to its own address. Only sending the form may change data, because
// mail services open the links in e-mails.
struct WebPageContent {
    enum class Form { None, Button, Password };

    std::string_view term;
    std::string_view language;
    std::string_view condition = {}; // a term: what the reader must do or know first
    std::string_view about = {};     // the player, level or address that the page is about
    std::string_view below = {};     // highlighted, or the text of the link if there is an address
    std::string_view address = {};   // the browser opens the game at once if this is one of its links
    Form form = Form::None;
};

// Each form gets a random id, so that one that is sent twice is recognised.
WebPage MakePage(const Translations& translations, const WebPageContent& content);

} // namespace warren
