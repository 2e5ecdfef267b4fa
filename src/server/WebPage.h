#pragma once

#include <string>
#include <string_view>

namespace warren {

class Translations;

// An HTML page for a browser: an e-mail, or the response to a link.
struct WebPage {
    std::string html;
};

// The password that a player has entered on a WebPage.
struct EnteredPassword {
    std::string text;
};

// What a page shows, and the form that it sends back to its own address. Opening a page must not change any data,
// because mail services open the links in e-mails. Only sending the form may change data.
struct WebPageContent {
    enum class Form { None, Button, Password };

    std::string_view term;
    std::string_view language;
    std::string_view condition = {}; // term of a second text: what the reader must do or know first
    std::string_view about = {};     // the player, level or address that the page is about
    std::string_view below = {};     // text of the button or link; without these, shown in bold
    std::string_view address = {};   // target of the link; the browser follows it immediately if it opens the game
    Form form = Form::None;
};

// Creates the HTML of the page. Each form gets a random id, so that the server notices if the form is sent twice.
WebPage MakePage(const Translations& translations, const WebPageContent& content);

} // namespace warren
