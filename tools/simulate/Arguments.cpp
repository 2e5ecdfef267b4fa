#include "Arguments.h"

#include "play/MoveList.h"

#include <charconv>
#include <limits>
#include <sstream>
#include <stdexcept>
#include <tuple>

namespace warren {

namespace {

constexpr const char* Usage =
    "simulate LEVEL.json [--moves MOVES] [--inputs TICK:DIR,TICK:DIR,...] [--replay FILE] [--record FILE] [--seed N] "
    "[--ticks N] [--warm N] [--picture TICK:FILE.png] [--text] [--costs] [--log]";

// "34:round.png": what is to happen at a tick.
std::pair<int, std::string> SplitAtTick(const std::string& text) {
    int tick = 0;
    const char* end = text.data() + text.size();
    const auto [colon, error] = std::from_chars(text.data(), end, tick);
    if (error != std::errc() || end - colon < 2 || *colon != ':')
        throw std::invalid_argument("\"" + text + "\" doesn't begin with a tick and a colon");
    return {tick, std::string(colon + 1, end)};
}

std::string CheckMoves(std::string moves) {
    if (moves.find_first_not_of(MoveList::Letters) != std::string::npos)
        throw std::invalid_argument("\"" + moves + "\" has more than moves: " + MoveList::Letters);
    return moves;
}

std::vector<std::pair<int, Direction>> ReadInputs(const std::string& text) {
    std::vector<std::pair<int, Direction>> inputs;
    std::istringstream list(text);
    for (std::string input; std::getline(list, input, ',');) {
        const auto [tick, letter] = SplitAtTick(input);
        const size_t place = std::string_view("NESW").find(letter);
        if (letter.size() != 1 || place == std::string_view::npos)
            throw std::invalid_argument("\"" + letter + "\" is no direction");
        inputs.emplace_back(tick, static_cast<Direction>(place + 1));
    }
    return inputs;
}

} // namespace

Arguments ReadArguments(CommandLine line) {
    Arguments arguments{
        .moves = CheckMoves(line.Take("--moves")),
        .inputs = ReadInputs(line.Take("--inputs")),
        .replayFile = line.Take("--replay"),
        .recordFile = line.Take("--record"),
        .seed = line.TakeNumber("--seed", std::numeric_limits<int>::min()),
        .ticks = line.TakeNumber("--ticks"),
        .warmRounds = line.TakeNumber("--warm").value_or(0),
        .showsText = line.TakeFlag("--text"),
        .showsCosts = line.TakeFlag("--costs"),
        .logsEntities = line.TakeFlag("--log"),
    };
    if (const std::string picture = line.Take("--picture"); !picture.empty())
        std::tie(arguments.pictureTick, arguments.pictureFile) = SplitAtTick(picture);
    const std::vector<std::string> files = line.TakeRest(1);
    if (files.empty())
        throw std::invalid_argument(std::string("A level is missing: ") + Usage);
    arguments.levelFile = files.front();
    return arguments;
}

} // namespace warren
