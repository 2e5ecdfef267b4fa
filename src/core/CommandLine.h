#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The arguments of a program. Each Take function removes what it finds, wherever it stands. TakeRest comes last and
// refuses unknown options:
//
//     CommandLine line(count, words);
//     const bool isQuick = line.TakeFlag("--quick");
//     const std::string folder = line.Take("--into");
//     const std::vector<std::string> files = line.TakeRest();
//
// Invalid arguments throw a std::invalid_argument with a message for the user.
class CommandLine {
public:
    CommandLine(int count, char** words) : CommandLine({words + 1, words + count}) {}
    explicit CommandLine(std::vector<std::string> words) : _words(std::move(words)) {}

    bool TakeFlag(std::string_view option);

    // The argument after the option, or `otherwise` if the option is missing.
    std::string Take(std::string_view option, std::string_view otherwise = {});
    std::optional<int> TakeNumber(std::string_view option, int least = 0);
    // All values of an option that may be repeated.
    std::vector<std::string> TakeAll(std::string_view option);

    // The remaining arguments. Throws if there is an unknown option among them, or more than `most` arguments.
    std::vector<std::string> TakeRest(size_t most = SIZE_MAX);

private:
    std::optional<std::string> TakeNext(std::string_view option);

    std::vector<std::string> _words;
};

// The body of a main function: calls `run` and returns its exit code. Prints `usage` for --help, and also, after the
// error message, if `run` throws a std::invalid_argument.
int RunProgram(std::string_view usage, int count, char** words, const std::function<int(CommandLine line)>& run);

// Logs an error and returns the exit code for failure.
int FailWith(std::string_view why);

} // namespace warren
