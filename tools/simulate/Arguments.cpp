#include "Arguments.h"

#include <charconv>
#include <sstream>

namespace warren {

namespace {

std::optional<int> ToNumber(const std::string& text) {
    int number = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || stop != end)
        return {};
    return number;
}

Failure Unusable(const std::string& option, const std::string& value) {
    return {"\"" + value + "\" can't be used for " + option};
}

Result<std::vector<std::pair<int, Direction>>> ParseInputs(const std::string& text) {
    std::vector<std::pair<int, Direction>> inputs;
    std::istringstream list(text);
    for (std::string input; std::getline(list, input, ',');) {
        const size_t colon = input.find(':');
        const auto tick = ToNumber(input.substr(0, colon));
        const bool hasLetter = colon != std::string::npos && input.size() == colon + 2;
        const auto direction = hasLetter ? ToDirection(input[colon + 1]) : std::nullopt;
        if (!tick || !direction)
            return Unusable("--inputs", input);
        inputs.emplace_back(*tick, *direction);
    }
    return inputs;
}

} // namespace

std::optional<Direction> ToDirection(char letter) {
    switch (letter) {
    case 'N':
        return Direction::North;
    case 'E':
        return Direction::East;
    case 'S':
        return Direction::South;
    case 'W':
        return Direction::West;
    default:
        return {};
    }
}

Result<Arguments> ParseArguments(const std::vector<std::string>& words) {
    Arguments arguments;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (!word.starts_with("--")) {
            if (!arguments.levelFile.empty())
                return Failure{"More than one level: " + word};
            arguments.levelFile = word;
            continue;
        }
        if (word == "--text" || word == "--costs") {
            (word == "--text" ? arguments.showsText : arguments.showsCosts) = true;
            continue;
        }
        if (i + 1 == words.size())
            return Failure{"A value is missing after " + word};

        const std::string& value = words[++i];
        const auto number = ToNumber(value);
        if (word == "--moves") {
            if (value.find_first_not_of("NESW.") != std::string::npos)
                return Unusable(word, value);
            arguments.moves = value;
        } else if (word == "--inputs") {
            auto inputs = ParseInputs(value);
            if (!inputs)
                return Failure{inputs.Error()};
            arguments.inputs = std::move(*inputs);
        } else if (word == "--replay") {
            arguments.replayFile = value;
        } else if (word == "--record") {
            arguments.recordFile = value;
        } else if (word == "--picture") {
            const size_t colon = value.find(':');
            const auto tick = ToNumber(value.substr(0, colon));
            if (!tick || colon == std::string::npos || colon + 1 == value.size())
                return Unusable(word, value);
            arguments.pictureTick = *tick;
            arguments.pictureFile = value.substr(colon + 1);
        } else if (word == "--seed" || word == "--ticks" || word == "--warm") {
            if (!number || (word != "--seed" && *number < 0))
                return Unusable(word, value);
            if (word == "--seed")
                arguments.seed = number;
            else if (word == "--ticks")
                arguments.ticks = number;
            else
                arguments.warmRounds = *number;
        } else {
            return Failure{"Unknown option " + word};
        }
    }
    if (arguments.levelFile.empty())
        return Failure{std::string("A level is missing: ") + Usage};
    return arguments;
}

} // namespace warren
