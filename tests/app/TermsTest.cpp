/*
 * Checks that the texts of the game can be shown in its languages. TermsInUse() searches templates
 * and source code with regular expressions, through CollectMatches(), and the first test looks up
 * what it finds, together with the loaded terms, in each language. Other tests take names from the
 * level and store files, look for terms that stand in two files, and check what is shown for a
 * missing term. They read the source folder as well as the resources, so they need the project
 * tree.
 */
#include "engine/text/Terms.h"

#include "InProject.h"

#include "core/LanguageHelper.h"
#include "engine/Files.h"
#include "engine/Resources.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <regex>
#include <set>

namespace warren {
namespace {

const std::filesystem::path Sources = InProject("src");

const std::regex Comment(R"((^|\n| )//[^\n]*)");

// Adds the first group of each match to `found`, so a pattern must have a group. Earlier entries
// stay, which lets several calls fill one set. A failed assertion leaves only this function, not
// the test that called it.
void CollectMatches(const std::filesystem::path& folder, const std::regex& pattern, std::set<std::string>& found) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        std::string text;
        if (!entry.is_regular_file() || entry.path().extension() == ".md") // documents may contain made-up terms
            continue;
        ASSERT_FALSE(Files::Read(entry.path(), text));
        text = std::regex_replace(text, Comment, "");
        for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
            found.insert((*match)[1]);
    }
}

// Finds the terms that templates and code use. Text like "Errors/X" always counts as a term. Other text counts only
// where a term is expected, such as in SetTerm().
std::set<std::string> TermsInUse(const Terms& terms) {
    // The part before the slash, such as "Errors" from "Errors/BE_BACK_IN". Taken from the loaded
    // terms, so that a new area is known as soon as one term uses it.
    std::set<std::string> areas;
    for (const std::string_view term : terms.All()) {
        if (const size_t end = term.find('/'); end != std::string_view::npos)
            areas.emplace(term.substr(0, end));
    }
    std::set<std::string> used;
    // Fits keys that end in "term" or "Term", such as "titleTerm". The space after the colon is
    // part of the pattern.
    CollectMatches(Resources::Folder() / "ui", std::regex(R"re("\w*[tT]erm": "([^"]+)")re"), used);
    for (const char* module : {"ui", "backend", "presentation", "shell", "app", "workshop"}) {
        // The last character must not be a slash: a text like "Errors/" is only the beginning of a
        // term that is put together at run time.
        CollectMatches(Sources / module, std::regex(R"re((?:SetTerm|MessageKey)\("([^"]*[^"/])"\))re"), used);
        std::set<std::string> paths;
        // Needs a capital letter or a digit at the end, which "Errors/BE_BACK_IN" has and a file
        // path like "Config/a.json" hasn't. What still looks like a term by chance is sorted out
        // by its area below.
        CollectMatches(Sources / module, std::regex(R"re("([A-Z]\w*/[\w/]*[A-Z0-9])")re"), paths);
        for (const std::string& path : paths) {
            if (areas.contains(path.substr(0, path.find('/'))))
                used.insert(path);
        }
    }
    return used;
}

TEST(TermsTest, AllTermsAreTranslated) {
    const Result<Terms> terms = Terms::Load();
    ASSERT_TRUE(terms) << terms.Error();
    std::set<std::string> wanted = TermsInUse(*terms);
    // Asked before the loaded terms are added, since those would hide that the search found
    // nothing.
    ASSERT_FALSE(wanted.empty());
    for (const std::string_view term : terms->All())
        wanted.emplace(term);
    for (const std::string& term : wanted) {
        std::string missing;
        // Collects the languages first, so that a term fails once, with a list such as " de fr".
        for (const std::string_view language : LanguageCode::All)
            missing += terms->Has(term, language) ? "" : " " + std::string(language);
        EXPECT_EQ(missing, "") << term;
    }
}

TEST(TermsTest, KingdomLevelsHaveTranslatedNames) {
    const Result<Terms> terms = Terms::Load();
    ASSERT_TRUE(terms) << terms.Error();
    const std::vector<std::string> files = Resources::List("levels", ".json");
    ASSERT_FALSE(files.empty());
    for (const std::string& file : files) {
        std::string level;
        ASSERT_FALSE(Resources::Read(file, level));
        std::smatch name;
        // Looks at the first "name" in the file only, so the name of the level has to come before
        // others.
        ASSERT_TRUE(std::regex_search(level, name, std::regex(R"re("name": *"([^"]+)")re"))) << file;
        EXPECT_TRUE(terms->Has("Names/" + name[1].str(), "en")) << name[1];
    }
}

// Leaves out rabbits, whose names aren't translated.
TEST(TermsTest, StoreProductsHaveTranslatedNames) {
    const Result<Terms> terms = Terms::Load();
    ASSERT_TRUE(terms) << terms.Error();
    for (const char* file : {"backend/items.json", "backend/products.json"}) {
        std::string things;
        ASSERT_FALSE(Resources::Read(file, things));
        // A dot doesn't match a line break, so class and name of a product must stand on the same
        // line.
        const std::regex thing(R"re("itemClass": *"([^"]+)".*"displayName": *"([^"]+)")re");
        // Shows that the pattern still fits the file. Without it, a new layout would leave the
        // loop empty and the test would pass.
        int count = 0;
        for (std::sregex_iterator found(things.begin(), things.end(), thing), end; found != end; ++found) {
            const std::string name = (*found)[2];
            EXPECT_TRUE((*found)[1] == "rabbit" || terms->Has("Names/" + name, "de")) << name;
            ++count;
        }
        EXPECT_GT(count, 0) << file;
    }
}

TEST(TermsTest, EachTermIsInOneFileOnly) {
    std::map<std::string, std::string, std::less<>> fileOf;
    for (const std::string& file : Resources::List("terms", ".json")) {
        const Result<Terms> terms = Terms::Load(file);
        ASSERT_TRUE(terms) << terms.Error();
        for (const std::string_view term : terms->All()) {
            // emplace() keeps an existing entry, so `other` then points to the file that had the
            // term first.
            const auto [other, isNew] = fileOf.emplace(term, file);
            EXPECT_TRUE(isNew) << term << " stands in " << other->second << " and in " << file;
        }
    }
}

TEST(TermsTest, AMissingTermShowsItsLastWordInReadableForm) {
    // Holds no terms, so each lookup falls back to the part after the last slash. BE_BACK_IN gets
    // spaces and small letters after the first one, while the mixed case of "Pressure Plate" stays
    // as it is.
    const Terms terms;
    const std::pair<const char*, const char*> cases[] = {
        {"Errors/BE_BACK_IN", "Be back in"},
        {"QUIT", "Quit"},
        {"Entities/Pressure Plate", "Pressure Plate"},
        {"", ""},
    };
    for (const auto& [term, shown] : cases)
        EXPECT_EQ(terms.Get(term), shown);
}

} // namespace
} // namespace warren
