/*
 * Searches the rounds of a level layer by layer, so that the first win comes from the earliest
 * possible layer. A layer is the range of nodes that the previous one added to the map. Steps from
 * these nodes are either foreseen from remembered results or played in forked processes, which
 * hand back their outcomes through shared memory. Only the parent process adds nodes, in the order
 * of the steps. When no nodes are left to expand, the states without a way to the exit are
 * counted.
 */
#include "Search.h"

#include "StateWalk.h"

#include <algorithm>
#include <new>
#include <optional>
#include <span>
#include <stdexcept>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace warren {

namespace {

// Memory that is shared with the processes forked while it exists.
class SharedMemory {
public:
    explicit SharedMemory(size_t size = 0) : _size(size) {
        if (size == 0)
            return;
        void* begin = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        if (begin == MAP_FAILED)
            throw std::runtime_error("there is no memory left");
        _begin = begin;
    }
    // Swapping leaves the old mapping to the other object, whose destructor unmaps it. Declaring
    // this operator also rules out copies, so two objects can't unmap the same memory.
    SharedMemory& operator=(SharedMemory&& other) noexcept {
        std::swap(_begin, other._begin);
        std::swap(_size, other._size);
        return *this;
    }
    ~SharedMemory() {
        if (_begin)
            munmap(_begin, _size);
    }

    void* Begin() const { return _begin; }

private:
    void* _begin = nullptr;
    size_t _size;
};

class BreadthFirstSearch {
public:
    BreadthFirstSearch(const std::shared_ptr<Level>& level, const SearchLimits& limits)
        : _limits(limits), _player(level) {
        // MovesTo(0) needs no node yet and yields just the two opening waits. The state after them
        // becomes node 0, which is its own parent.
        const Outcome start = _player.Play(_map.MovesTo(0));
        _things = start.things;
        _isTimeless = start.isTimeless;
        _map.FindOrAdd({}, start);
    }

    Solution Run() {
        size_t first = 0;
        while (first < _map.Size() && _map.Size() < _limits.states && !IsDone()) {
            const size_t end = _map.Size();
            CollectSteps(first, end);
            const std::span<const Outcome> results = PlaySteps();
            for (size_t i = 0; i < _steps.size(); ++i) {
                if (_isTimeless)
                    _map.Remember(_steps[i], results[i]);
                Take(_steps[i], results[i]);
            }
            first = end;
        }
        _solution.states = _map.Size();
        // Nodes from first onwards were never expanded, so their missing ways would look like
        // traps.
        _solution.isComplete = first == _map.Size() && !_isDoubtful;
        if (_solution.isComplete)
            _solution.traps = _map.CountTraps();
        return std::move(_solution);
    }

private:
    bool IsDone() const { return _solution.gold && !_limits.searchesAll; }

    int RestsAfterMove() const {
        switch (_limits.pace) {
        case Pace::Calm:
            return MostRests;
        case Pace::Patient:
            return FewestRests;
        default:
            return 0;
        }
    }

    void CollectSteps(size_t first, size_t end) {
        _steps.clear();
        for (size_t node = first; node < end; ++node) {
            const uint32_t base = _map.BaseOf(static_cast<uint32_t>(node));
            const bool canChoose = _limits.pace == Pace::Patient || _limits.pace == Pace::Quick;
            // Waiting is a step of its own only where something still moves. Calm rounds have
            // already waited after the move, and hasty ones never wait.
            const bool canWait = canChoose && _map[node].isRestless;
            for (size_t move = 0; move < (canWait ? LetterCount : DirectionCount); ++move) {
                const StateStep step = {static_cast<uint32_t>(node), static_cast<uint8_t>(move), base};
                const std::optional<Outcome> foreseen =
                    _isTimeless && move < DirectionCount ? _map.Foresee(step) : std::nullopt;
                if (foreseen)
                    Take(step, *foreseen);
                else
                    _steps.push_back(step);
            }
        }
        // StateWalk needs the steps of one base side by side. The sort is stable, so steps with
        // the same base keep the order of their nodes and moves.
        std::ranges::stable_sort(_steps, {}, &StateStep::base);
    }

    Outcome Play(const StateStep& step) {
        const std::string moves = _map.MovesOf(step);
        if (moves.back() != '.')
            return _player.Play(moves, RestsAfterMove());
        return _player.Play(moves, MostRests, _map.StateOf(step.from));
    }

    // Forks several processes. Each has a copy of the game and the map, plays its share of the steps, and writes the
    // results to shared memory.
    std::span<const Outcome> PlaySteps() {
        if (_steps.empty())
            return {};
        _results = SharedMemory(_steps.size() * sizeof(Outcome));
        auto* results = static_cast<Outcome*>(_results.Begin());
        const auto share = static_cast<size_t>(_limits.processes);
        std::vector<pid_t> processes;
        for (size_t part = 0; part < share; ++part) {
            const pid_t process = fork();
            if (process < 0)
                throw std::runtime_error("no process can be started");
            if (process > 0) {
                processes.push_back(process);
                continue;
            }
            if (_isTimeless) {
                // Timeless steps are dealt out in connected runs, which tends to keep the steps of
                // one base in one process. With 10 steps and 3 processes, the runs are 0 to 2, 3
                // to 5 and 6 to 9.
                const size_t begin = _steps.size() * part / share;
                const size_t end = _steps.size() * (part + 1) / share;
                const std::span<const StateStep> steps = std::span(_steps).subspan(begin, end - begin);
                StateWalk(_player, _map, steps, RestsAfterMove()).Play(results + begin);
            } else {
                // With 3 processes, part 1 plays steps 1, 4, 7 and so on, so no two processes
                // write to the same element.
                for (size_t i = part; i < _steps.size(); i += share)
                    new (results + i) Outcome(Play(_steps[i]));
            }
            // Ends the child here, without running destructors or flushing buffers copied from the
            // parent. Otherwise it would go on with the loop and fork again.
            _exit(0);
        }
        for (const pid_t process : processes) {
            int status = 0;
            if (waitpid(process, &status, 0) < 0 || status != 0)
                throw std::runtime_error("a search process has failed");
        }
        return {results, _steps.size()};
    }

    // Plays the winning round once as a whole to check it, because it was combined from parts of other rounds.
    void TakeWin(const std::string& moves, bool hasAllGold) {
        // Later wins come from the same or a later layer, so they needn't be played. The first win
        // fills exit, the first with all gold fills gold, and one round can do both.
        const bool isNews = !_solution.exit || (hasAllGold && !_solution.gold);
        if (!isNews)
            return;
        const Outcome played = _player.Play(moves);
        if (played.endResult != EndResult::Win) {
            _isDoubtful = true;
            return;
        }
        if (!_solution.exit)
            _solution.exit = moves;
        if (!_solution.gold && played.HasAllGold())
            _solution.gold = moves;
    }

    void Take(const StateStep& step, const Outcome& result) {
        if (result.endResult == EndResult::Win) {
            _map[step.from].canLeave = true;
            TakeWin(_map.MovesOf(step), result.HasAllGold());
            return;
        }
        // For a calm player, a state that still moves after MostRests half seconds counts as lost,
        // because the next move would never come.
        if (result.endResult != EndResult::None || result.isStuck ||
            (_limits.pace == Pace::Calm && result.isRestless)) {
            ++_solution.lostRounds;
            return;
        }
        if (_limits.walksOnly && result.things != _things)
            return;
        const uint32_t to = _map.FindOrAdd(step, result);
        // The node is looked up again after FindOrAdd(), which may have moved all nodes to new
        // memory.
        _map[step.from].ways[step.move] = to;
    }

    SearchLimits _limits;
    RoundPlayer _player;
    bool _isTimeless = false;
    bool _isDoubtful = false; // whether a round that should have won didn't win when it was played
    uint64_t _things = 0;     // `Outcome::things` at the start of the level
    StateMap _map;
    std::vector<StateStep> _steps;
    SharedMemory _results;
    Solution _solution;
};

} // namespace

size_t MoveCount(const std::string& moves) {
    return moves.size() - static_cast<size_t>(std::ranges::count(moves, '.'));
}

Solution Search(const std::shared_ptr<Level>& level, const SearchLimits& limits) {
    return BreadthFirstSearch(level, limits).Run();
}

} // namespace warren
