#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The words behind the name of a program. Whoever knows an option takes it out, wherever it stands, and what nobody
// knows is refused:
//
//     CommandLine line(count, words);
//     const bool isQuick = line.TakeFlag("--quick");
//     const std::string folder = line.Take("--into");
//     const std::vector<std::string> files = line.TakeRest();
//
// Throws a std::invalid_argument that tells what is wrong.
class CommandLine {
public:
    CommandLine(int count, char** words) : CommandLine({words + 1, words + count}) {}
    explicit CommandLine(std::vector<std::string> words) : _words(std::move(words)) {}

    bool TakeFlag(std::string_view option);

    // The word behind the option.
    std::string Take(std::string_view option, std::string_view otherwise = {});
    std::optional<int> TakeNumber(std::string_view option, int least = 0);
    // Of an option that may be there several times.
    std::vector<std::string> TakeAll(std::string_view option);

    // What belongs to no option, at last.
    std::vector<std::string> TakeRest(size_t most = SIZE_MAX);

private:
    std::optional<std::string> TakeNext(std::string_view option);

    std::vector<std::string> _words;
};

// A whole program: gives what `run` returns. It tells how it is used when somebody asks (--help), and beside what is
// wrong when an std::invalid_argument says so.
int RunProgram(std::string_view usage, int count, char** words, const std::function<int(CommandLine line)>& run);

// Tells why it couldn't do its work. Gives what it returns then.
int FailWith(std::string_view why);

} // namespace warren
