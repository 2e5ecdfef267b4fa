/*
 * Takes options out of a list of words until only plain arguments remain, and runs a program's
 * body around that. The Take functions report misuse by throwing std::invalid_argument, which
 * RunProgram turns into a message, the usage text and an exit code. Order matters: TakeRest treats
 * options still in the list as unknown.
 */
#include "core/CommandLine.h"
#include "engine/Console.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <stdexcept>
#include <utility>

namespace warren {

// Removes every occurrence, so a repeated flag doesn't trip TakeRest later.
bool CommandLine::TakeFlag(std::string_view option) {
    return std::erase(_words, option) > 0;
}

std::optional<std::string> CommandLine::TakeNext(std::string_view option) {
    const auto word = std::ranges::find(_words, option);
    if (word == _words.end())
        return {};
    if (word + 1 == _words.end() || (word + 1)->empty()) // refuses empty values, which scripts pass for unset variables
        throw std::invalid_argument("a value is missing after " + *word);
    // The value has to be moved out before the erase, which removes it together with its option.
    std::string value = std::move(*(word + 1));
    _words.erase(word, word + 2);
    return value;
}

std::string CommandLine::Take(std::string_view option, std::string_view otherwise) {
    return TakeNext(option).value_or(std::string(otherwise));
}

std::optional<int> CommandLine::TakeNumber(std::string_view option, int least) {
    const std::optional<std::string> value = TakeNext(option);
    if (!value)
        return {};
    int number = 0;
    const char* end = value->data() + value->size();
    const auto [stop, error] = std::from_chars(value->data(), end, number);
    // The whole value must be a number: "12px" stops before the end, and a number too large for an
    // int sets the error. A missing option is no error and returned empty above.
    if (error != std::errc() || stop != end || number < least)
        throw std::invalid_argument("\"" + *value + "\" can't be used for " + std::string(option));
    return number;
}

std::vector<std::string> CommandLine::TakeAll(std::string_view option) {
    std::vector<std::string> values;
    // Each call removes the first pair left, so the loop ends and the values keep their order.
    while (auto value = TakeNext(option))
        values.push_back(std::move(*value));
    return values;
}

std::vector<std::string> CommandLine::TakeRest(size_t most) {
    const auto unknown = std::ranges::find_if(_words, [](const std::string& word) { return word.starts_with("--"); });
    if (unknown != _words.end())
        throw std::invalid_argument("there is no option " + *unknown);
    if (_words.size() > most)
        throw std::invalid_argument(_words[most] + " is one too many");
    return std::exchange(_words, {});
}

int RunProgram(std::string_view usage, int count, char** words, const std::function<int(CommandLine line)>& run) {
    constexpr int Misused = 2;
    const auto tell = [usage](FILE* stream) {
        // The length is passed along because a string_view need not end with a null character.
        std::fprintf(stream, "%.*s\n", static_cast<int>(usage.size()), usage.data());
    };
    CommandLine line(count, words);
    // Comes before `run`, so --help works even if other arguments are invalid.
    if (line.TakeFlag("--help")) {
        tell(stdout);
        return 0;
    }
    try {
        return run(std::move(line));
    } catch (const std::invalid_argument& misuse) {
        // Replaces control characters, because the arguments are untrusted: a web page can open the game with a link.
        std::fprintf(stderr, "%s\n\n", Console::ReplaceControlCharacters(misuse.what()).c_str());
        tell(stderr);
        return Misused;
    }
}

int FailWith(std::string_view why) {
    Console::Write(Console::Severity::Error, why);
    return 1;
}

} // namespace warren
