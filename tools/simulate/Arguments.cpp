/*
 * Turns the command line of the simulator into one Arguments value. ReadArguments takes the named
 * options first and then the level file from what is left. If no moves, inputs or replay were
 * given, TakeRecordedMoves tries to read the level file as a recorded case and fills them in from
 * there. Moves from either source pass through CheckMoves.
 */
#include "Arguments.h"

#include "engine/RecordFile.h"
#include "play/MoveList.h"
#include "play/ReplayCase.h"

#include <limits>
#include <stdexcept>
#include <tuple>

namespace warren {

namespace {

// Returns the moves unchanged, or throws if a character isn't one of MoveList::Letters. An empty
// text passes.
std::string CheckMoves(std::string moves) {
    if (moves.find_first_not_of(MoveList::Letters) != std::string::npos)
        throw std::invalid_argument("\"" + moves + "\" has more than moves: " + MoveList::Letters);
    return moves;
}

// If the level file is one of tests/replays, takes the moves from it.
void TakeRecordedMoves(Arguments& arguments) {
    const Result<ReplayCase> recorded = ReadRecord<ReplayCase>(arguments.levelFile);
    // A file that can't be read as a replay case isn't an error here: the arguments stay as they
    // are.
    if (!recorded)
        return;
    arguments.moves = CheckMoves(recorded->moves);
    arguments.inputs = TimedMoves(recorded->inputs);
    // A number given with --ticks wins over the recorded one.
    if (!arguments.ticks && recorded->ticks > 0)
        arguments.ticks = recorded->ticks;
}

} // namespace

Arguments ReadArguments(CommandLine line) {
    const std::string inputs = line.Take("--inputs");
    Arguments arguments{
        .moves = CheckMoves(line.Take("--moves")),
        .inputs = TimedMoves(inputs),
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
    // Comes after the named options, so that only the level is left.
    const std::vector<std::string> files = line.TakeRest(1);
    if (files.empty())
        throw std::invalid_argument("a level is missing");
    arguments.levelFile = files.front();
    if (arguments.moves.empty() && inputs.empty() && arguments.replayFile.empty())
        TakeRecordedMoves(arguments);
    return arguments;
}

} // namespace warren
