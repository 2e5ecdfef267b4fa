#pragma once

#include "engine/text/Terms.h"
#include "engine/text/TranslatedName.h"

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What a browser shows: a letter, or the answer to a link.
struct WebPage {
    std::string html;
};

// What somebody has written into the field for a password on such a page.
struct WrittenPassword {
    std::string text;
};

// Where the letters to players go. There is no mail service behind it: whoever runs the server finds them in a folder
// beside the data and opens them in a browser.
class Mailbox {
public:
    static std::filesystem::path FolderIn(const std::filesystem::path& dataFolder) { return dataFolder / "mail"; }

    Mailbox(std::filesystem::path folder, const Terms& texts, const Terms& gamesTexts)
        : _folder(std::move(folder)), _texts(texts), _gamesTexts(gamesTexts) {}

    // In place of the one that had the same name. Throws a std::system_error when it can't be written.
    void Put(const std::string& name, const WebPage& letter) const;

    // The same for one that may be lost with the power, and so keeps nobody waiting.
    void PutLightly(const std::string& name, const WebPage& letter) const;

    bool Has(const std::string& name) const { return std::filesystem::exists(FileOf(name)); }
    std::vector<std::string> Names() const;
    void Remove(const std::string& name) const;

    // What is sent back to where a page is from, once somebody clicks. Nothing happens by looking: mail services do,
    // too. Each form has a name of its own, by which it is known when it comes again.
    enum class Form { None, Button, Password };

    struct Page {
        std::string_view term;
        std::string_view language;
        std::string_view condition = {}; // a term: what the reader has to see to
        std::string_view about = {};     // whom or what it is about
        std::string_view below = {};     // stands out: a link when there is an address for it
        std::string_view address = {};   // one into the game is followed at once, as far as the browser allows that
        Form form = Form::None;
    };
    WebPage MakePage(const Page& page) const;
    std::string Text(std::string_view term, std::string_view language) const {
        return (_texts.Has(term, "en") ? _texts : _gamesTexts).Get(term, language);
    }
    // With the value in the place that the text has for it.
    std::string Text(std::string_view term, std::string_view language, const std::string& value) const {
        std::string text = Text(term, language);
        return text.replace(text.find("{0}"), 3, value);
    }
    std::string Name(const std::string& englishName, std::string_view language) const {
        return TranslatedName(_gamesTexts, englishName, language);
    }

private:
    std::filesystem::path FileOf(const std::string& name) const { return _folder / (name + ".html"); }

    std::filesystem::path _folder;
    const Terms& _texts;
    const Terms& _gamesTexts;
};

} // namespace warren
