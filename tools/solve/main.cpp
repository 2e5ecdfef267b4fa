// Finds the shortest rounds of levels, to judge how hard they are, and stores one of them in the level as its hint.

#include "Judge.h"
#include "Needs.h"
#include "RoundPlayer.h"
#include "Variation.h"

#include "core/CommandLine.h"
#include "engine/Console.h"
#include "engine/RecordFile.h"
#include "level/LevelDrawing.h"
#include "level/LocalBuilderItemManager.h"

#include <cstdio>
#include <set>
#include <stdexcept>
#include <vector>

using namespace warren;

namespace {

constexpr const char* Usage =
    "usage: solve FILE.json... [--into FOLDER] [--moves MOVES] [--hint] [--luck] [--all] [--calm | --hasty] [--needs]\n"
    "      [--vary TRIES [--seed N]] [--states N] [--processes N]\n"
    "  FILE       a level, or a drawing of one (content/levels/README.md)\n"
    "  --into     writes the level there, with its round to all gold\n"
    "  --moves    is that round, for a level with too many states to search; it must win with all gold\n"
    "  --hint     only plays the round that the level carries, as it is and with rests\n"
    "  --luck     only strolls, which takes a second\n"
    "  --all      searches on after the shortest rounds are known: only then are all traps counted\n"
    "  --calm     has no patience with a level that moves on forever\n"
    "  --hasty    never waits, which is faster where things move on forever\n"
    "  --needs    solves it again without each of its machines\n"
    "  --vary     moves the things of a drawing about and prints what is harder to solve";

// An empty `into` means that nothing is written, empty `moves` that the round is searched for, and
// 0 `variations` that the files are solved instead of varied.
struct Arguments {
    std::vector<std::filesystem::path> files;
    std::filesystem::path into;
    std::string moves;
    SearchLimits limits;
    bool isCalm = false;
    bool isHasty = false;
    bool onlyPlaysHint = false;
    bool onlyStrolls = false;
    bool asksForNeeds = false;
    int variations = 0;
    int32_t seed = 1;
};

// Takes the named options first, because whatever is left at the end counts as a level file.
// Numbers that aren't given keep the defaults of the structs.
Arguments ReadArguments(CommandLine line) {
    Arguments arguments;
    arguments.into = line.Take("--into");
    arguments.moves = line.Take("--moves");
    arguments.isCalm = line.TakeFlag("--calm");
    arguments.onlyPlaysHint = line.TakeFlag("--hint");
    arguments.onlyStrolls = line.TakeFlag("--luck");
    arguments.asksForNeeds = line.TakeFlag("--needs");
    arguments.variations = line.TakeNumber("--vary", 1).value_or(arguments.variations);
    arguments.seed = line.TakeNumber("--seed", 1).value_or(arguments.seed);
    SearchLimits& limits = arguments.limits;
    limits.searchesAll = line.TakeFlag("--all");
    arguments.isHasty = line.TakeFlag("--hasty");
    limits.processes = line.TakeNumber("--processes", 1).value_or(limits.processes);
    if (const auto states = line.TakeNumber("--states", 1))
        limits.states = static_cast<size_t>(*states);
    for (const std::string& file : line.TakeRest())
        arguments.files.emplace_back(file);
    if (arguments.files.empty())
        throw std::invalid_argument("a level is missing");
    return arguments;
}

// Turns an error into an exception, which ends the whole run: the files after a failing one aren't
// looked at.
template<class T> T Unwrap(Result<T> result) {
    if (!result)
        throw std::runtime_error(result.Error());
    return std::move(*result);
}

// -1 means that no round was found, which differs from a round of 0 moves.
int Length(const std::optional<std::string>& moves) {
    return moves ? static_cast<int>(MoveCount(*moves)) : -1;
}

constexpr const char* LostByResting = "  ! lost with pauses between the moves";

void Print(const std::string& name, const Solution& solution, const Judgement& judgement) {
    std::printf("%s: exit %d, gold %d, states %zu, lost %zu", name.c_str(), Length(solution.exit),
                Length(solution.gold), solution.states, solution.lostRounds);
    // The number of traps is only final after a complete search, so it is left out otherwise.
    if (solution.isComplete)
        std::printf(", traps %zu", solution.traps);
    std::printf(", luck %d%%, things %zu\n", judgement.luckPercent, judgement.things.size());
    std::printf("  exit %s\n  gold %s\n  uses", solution.exit.value_or("none found").c_str(),
                solution.gold.value_or("none found").c_str());
    for (const std::string& thing : judgement.things)
        std::printf(" %s", thing.c_str());
    std::puts("");
    if (judgement.isWonByHoldingAKey)
        std::puts("  ! won by holding a key");
    if (judgement.isWonByWalking)
        std::printf("  ! won by walking%s\n", judgement.isGoldFoundByWalking ? ", with all gold" : "");
}

// Prints only warnings and errors, and each of them only once, because the search plays thousands of rounds.
class ProblemLog {
public:
    // The listener keeps `this`, so the log must stay in place while lines can arrive; Run holds
    // it in a local variable. Problems go to stdout, next to the results, since stderr is
    // discarded from here on.
    ProblemLog() {
        if (!std::freopen("/dev/null", "w", stderr))
            throw std::runtime_error("/dev/null can't be opened");
        Console::OnLine().AddForever([this](Console::Severity severity, std::string_view line) {
            // Severity is tested first, so that mere information doesn't fill the set. `second` is
            // true only when the line is new.
            if (severity != Console::Severity::Info && _lines.emplace(line).second)
                std::printf("  ! %s\n", Console::ReplaceControlCharacters(line).c_str());
        });
    }

private:
    std::set<std::string, std::less<>> _lines;
};

// `show` may read `exit` and `gold` unchecked, because Vary only reports solutions with a rating
// above 0, and those have both.
void Propose(const std::filesystem::path& file, const Arguments& arguments) {
    const auto show = [](const LevelDrawing& drawing, const Solution& solution) {
        std::printf("exit %zu, gold %zu: %s\n", MoveCount(*solution.exit), MoveCount(*solution.gold),
                    solution.gold->c_str());
        for (const std::string& row : drawing.rows)
            std::printf("  \"%s\"\n", Console::ReplaceControlCharacters(row).c_str());
        // A search can take long, so each find is flushed at once, even if the output goes to a
        // pipe or a file.
        std::fflush(stdout);
    };
    SearchLimits limits = arguments.limits;
    // Every variation is searched at this pace, whether or not --calm or --hasty is given.
    limits.pace = Pace::Calm;
    Vary(Unwrap(ReadRecord<LevelDrawing>(file)), limits, arguments.variations, arguments.seed, show);
}

void PrintNeeds(const Level& level, const SearchLimits& limits) {
    SolveWithoutEach(level, limits, [](const std::string& missing, const Solution& solution) {
        // Without a round to all gold, -1 only proves that the machine is needed if the search was
        // complete; the remark marks the other case.
        std::printf("  without %s: exit %d, gold %d%s\n", missing.c_str(), Length(solution.exit), Length(solution.gold),
                    solution.isComplete || solution.gold ? "" : " (not searched to the end)");
    });
}

// Returns the result of the search. Its `gold` is empty if no way was found to win with all gold.
Solution SearchAndPrint(const std::shared_ptr<Level>& level, const Arguments& arguments) {
    // A copy, because each search sets its own pace in it. Judge and PrintNeeds below receive it
    // with the pace of the last search.
    SearchLimits limits = arguments.limits;
    const auto search = [&level, &limits](Pace pace) {
        limits.pace = pace;
        return Search(level, limits);
    };
    // Also false if there is no round to all gold, so such a level gets neither the patient search
    // nor the warning about pauses.
    const auto isLostByResting = [&level](const Solution& solution) {
        return solution.gold && !RoundPlayer(level).WinsWithRests(*solution.gold);
    };
    // --hasty wins if --calm is given too. Either of them makes this the only search.
    Solution solution = search(arguments.isHasty ? Pace::Hasty : Pace::Calm);
    if (!arguments.isCalm && !arguments.isHasty) {
        // Searches again, this time also with moves while other things are moving. The right moment matters if
        // something never comes to rest, or if ground breaks.
        if (!solution.gold)
            solution = search(Pace::Quick);
        // Searches again with pauses between the moves, because a slow player may need other moves to win.
        if (isLostByResting(solution)) {
            const Solution patient = search(Pace::Patient);
            // The patient solution must itself survive pauses to replace the earlier one.
            // Otherwise the earlier one stays, and the warning is printed below.
            if (patient.gold && !isLostByResting(patient))
                solution = patient;
        }
    }
    Print(Console::ReplaceControlCharacters(level->name), solution, Judge(level, solution, limits));
    if (isLostByResting(solution))
        std::puts(LostByResting);
    if (arguments.asksForNeeds)
        PrintNeeds(*level, limits);
    return solution;
}

void PrintLuck(const std::shared_ptr<Level>& level) {
    std::printf("%s: luck %d%%\n", Console::ReplaceControlCharacters(level->name).c_str(), LuckPercent(level));
}

// Moves that don't win with all gold throw, and thus keep Solve from writing the level. Losing
// with pauses only prints a warning.
void Check(const std::shared_ptr<Level>& level, const std::string& moves) {
    RoundPlayer player(level);
    const Outcome outcome = player.Play(moves);
    if (outcome.endResult != EndResult::Win || !outcome.HasAllGold())
        throw std::runtime_error(level->name + ": these moves don't win with all gold");
    std::printf("%s: gold %zu\n", Console::ReplaceControlCharacters(level->name).c_str(), MoveCount(moves));
    if (!player.WinsWithRests(moves))
        std::puts(LostByResting);
}

// A level without a validation, without a replay in it, or with one that yields no round ends in
// the same error.
std::string MovesOfHint(const std::shared_ptr<Level>& level) {
    const bool hasRound = level->validation && level->validation->replay;
    const Replay* round = hasRound ? level->validation->replay->GetReplay() : nullptr;
    if (!round)
        throw std::runtime_error(level->name + " carries no round");
    return RoundPlayer(level).MovesOf(*round);
}

// With --luck or --hint it returns before the part that writes, so --into has no effect then.
// --luck goes first if both are given.
void Solve(const std::filesystem::path& file, const Arguments& arguments) {
    const auto level = std::make_shared<Level>(Unwrap(ReadLevelFile(file)));
    // Checked before the search, so that a long one isn't wasted on a level that can't be written.
    if (!arguments.into.empty() && (level->id.empty() || level->name.empty()))
        throw std::runtime_error(file.string() + ": a level that is to be written needs an id and a name");
    if (arguments.onlyStrolls)
        return PrintLuck(level);
    if (arguments.onlyPlaysHint)
        return Check(level, MovesOfHint(level));
    // Holds the given moves, or else what the search finds. It is empty only after a search
    // without a round to all gold.
    std::optional<std::string> round = arguments.moves;
    if (arguments.moves.empty()) {
        round = SearchAndPrint(level, arguments).gold;
    } else {
        Check(level, arguments.moves);
        PrintLuck(level);
    }
    if (arguments.into.empty())
        return;
    if (!round)
        throw std::runtime_error(level->name + " isn't written: no round wins it with all gold");
    RoundPlayer player(level);
    // Only a round from the search is rid of needless waits. Given moves are recorded exactly as
    // they were checked.
    level->validation = player.Record(arguments.moves.empty() ? player.RemoveNeedlessWaits(*round) : *round);
    // Keeps only the name of the file: a/b.json with --into out becomes out/b.json.
    const std::filesystem::path target = arguments.into / file.filename();
    if (const std::error_code error = Files::Write(target, ToJson(*level)))
        throw std::runtime_error(target.string() + ": " + error.message());
}

// The arguments are read while stderr still works. The log must exist before the items are loaded,
// so that problems with them are printed too.
int Run(CommandLine line) {
    const Arguments arguments = ReadArguments(std::move(line));
    const ProblemLog problems;
    if (const auto failure = LocalBuilderItemManager::LoadShipped())
        throw std::runtime_error(failure->message);
    // --vary comes before all other modes: Solve isn't called then, so nothing is judged or
    // written.
    for (const std::filesystem::path& file : arguments.files)
        arguments.variations > 0 ? Propose(file, arguments) : Solve(file, arguments);
    return 0;
}

} // namespace

// Catches what RunProgram lets through. The message goes to stdout, because stderr may already
// lead to /dev/null.
int main(int count, char** words) {
    try {
        return RunProgram(Usage, count, words, Run);
    } catch (const std::exception& error) {
        std::puts(Console::ReplaceControlCharacters(error.what()).c_str());
        return 2;
    }
}
