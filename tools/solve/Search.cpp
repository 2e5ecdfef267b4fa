#include "Search.h"

#include "RoundPlayer.h"

#include "play/MoveList.h"

#include <algorithm>
#include <array>
#include <new>
#include <optional>
#include <ranges>
#include <span>
#include <stdexcept>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>
#include <unordered_map>
#include <utility>
#include <vector>

namespace warren {

namespace {

// Processes that were forked meanwhile write to the same.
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

constexpr size_t LetterCount = 5;
constexpr size_t DirectionCount = 4;
constexpr uint32_t Nowhere = UINT32_MAX;
constexpr int MostRests = 16;

// Where each coin is, as numbers that the map gives out.
using CoinPlaces = std::array<uint16_t, Outcome::GoldCount>;
constexpr uint16_t GoneCoin = 0; // or in a box, which the place tells
constexpr uint16_t FoundCoin = 1;

struct StateNode {
    uint32_t parent = 0;
    char move = 0;
    uint8_t rests = 0; // after the move
    bool isRestless = false;
    bool isExact = false; // the same moves lead on to the same, to the tick
    bool canLeave = false;
    uint16_t elapsed = 0;
    CoinPlaces coins = {};
    uint64_t place = 0;
    std::array<uint32_t, LetterCount> ways = {Nowhere, Nowhere, Nowhere, Nowhere, Nowhere}; // where the moves lead
};

struct StateStep {
    uint32_t from;
    uint8_t move;
    uint32_t base = from; // the last state before it where everything rests
};

// What is known of a level: its states, the first one first.
class StateMap {
public:
    size_t Size() const { return _nodes.size(); }
    StateNode& operator[](size_t node) { return _nodes[node]; }
    const StateNode& operator[](size_t node) const { return _nodes[node]; }

    uint32_t Find(const Outcome& outcome) const {
        const auto known = _nodeByState.find(outcome.State());
        return known == _nodeByState.end() ? Nowhere : known->second;
    }

    uint64_t StateOf(uint32_t node) const {
        Outcome outcome = {.place = _nodes[node].place};
        for (size_t i = 0; i < outcome.gold.size(); ++i)
            outcome.gold[i] = _coinPlaces[i][_nodes[node].coins[i]];
        return outcome.State();
    }

    uint32_t FindOrAdd(const StateStep& step, const Outcome& outcome) {
        const auto [known, isNew] = _nodeByState.emplace(outcome.State(), static_cast<uint32_t>(_nodes.size()));
        const bool hasMoreTime = !isNew && outcome.elapsed < _nodes[known->second].elapsed;
        if (hasMoreTime)
            known->second = static_cast<uint32_t>(_nodes.size());
        if (isNew || hasMoreTime)
            _nodes.push_back({.parent = step.from,
                              .move = MoveList::Letters[step.move],
                              .rests = static_cast<uint8_t>(outcome.rests),
                              .isRestless = outcome.isRestless,
                              .isExact = outcome.isTimeless && !outcome.isMoving,
                              .elapsed = static_cast<uint16_t>(outcome.elapsed),
                              .coins = CoinsOf(outcome),
                              .place = outcome.place});
        return known->second;
    }

    // From the start. A rest for the level to appear, and one for the player to look at it.
    std::string MovesTo(uint32_t node) const { return ".." + MovesTo(node, 0); }
    std::string MovesTo(uint32_t node, uint32_t from) const {
        std::string moves;
        for (; node != from; node = _nodes[node].parent)
            moves += std::string(_nodes[node].rests, '.') + _nodes[node].move;
        std::ranges::reverse(moves);
        return moves;
    }
    std::string MovesOf(const StateStep& step) const { return MovesTo(step.from) + MoveList::Letters[step.move]; }

    uint32_t BaseOf(uint32_t node) const {
        while (node != 0 && _nodes[node].isRestless)
            node = _nodes[node].parent;
        return node;
    }

    // A move does the same whichever coins are left, and the same to a coin whatever becomes of the others.
    std::optional<Outcome> Foresee(const StateStep& step) const {
        const StateNode& node = _nodes[step.from];
        const auto known = _passages.find(node.place + node.elapsed);
        if (known == _passages.end() || !node.isExact || !known->second[step.move].isKnown)
            return {};
        const Passage& passage = known->second[step.move];
        Outcome outcome = passage.outcome;
        for (size_t i = 0; i < node.coins.size(); ++i) {
            uint16_t coin = node.coins[i];
            if (coin == passage.before[i])
                coin = passage.after[i];
            else if (coin != FoundCoin && coin != GoneCoin)
                return {};
            outcome.gold[i] = _coinPlaces[i][coin];
        }
        return outcome;
    }

    void Remember(const StateStep& step, const Outcome& outcome) {
        const StateNode& node = _nodes[step.from];
        if (!node.isExact || step.move >= DirectionCount)
            return;
        Passage& passage = _passages[node.place + node.elapsed][step.move];
        const CoinPlaces after = CoinsOf(outcome);
        for (size_t i = 0; i < after.size(); ++i) {
            if (passage.isKnown && node.coins[i] <= FoundCoin)
                continue;
            passage.before[i] = node.coins[i];
            passage.after[i] = after[i];
        }
        passage.outcome = outcome;
        passage.isKnown = true;
    }

    size_t CountTraps() {
        const auto canLeave = [this](uint32_t node) { return node != Nowhere && _nodes[node].canLeave; };
        for (bool hasChanged = true; hasChanged;) {
            hasChanged = false;
            for (StateNode& node : _nodes | std::views::reverse) {
                if (!node.canLeave && std::ranges::any_of(node.ways, canLeave))
                    hasChanged = node.canLeave = true;
            }
        }
        return static_cast<size_t>(std::ranges::count(_nodes, false, &StateNode::canLeave));
    }

private:
    // What a move does in one place.
    struct Passage {
        Outcome outcome;
        CoinPlaces before = {};
        CoinPlaces after = {};
        bool isKnown = false;
    };

    CoinPlaces CoinsOf(const Outcome& outcome) {
        CoinPlaces coins;
        for (size_t i = 0; i < coins.size(); ++i) {
            std::vector<uint64_t>& places = _coinPlaces[i];
            const auto place = std::ranges::find(places, outcome.gold[i]);
            coins[i] = static_cast<uint16_t>(place - places.begin());
            if (place == places.end())
                places.push_back(outcome.gold[i]);
        }
        return coins;
    }

    std::vector<StateNode> _nodes;
    std::unordered_map<uint64_t, uint32_t> _nodeByState;
    std::unordered_map<uint64_t, std::array<Passage, DirectionCount>> _passages;
    std::array<std::vector<uint64_t>, Outcome::GoldCount> _coinPlaces = {
        {{0, Outcome::Found}, {0, Outcome::Found}, {0, Outcome::Found}}};
};

// Plays many steps. A round from the start for each of them would take long, so the rabbit goes on from where it is, to
// the nearest state with a step left, as far as the map shows a way where everything rests.
class StateWalk {
public:
    // Those with the same base stand side by side. The map is a copy that nobody else looks at.
    StateWalk(RoundPlayer& player, StateMap& map, std::span<const StateStep> steps, int mostRests)
        : _player(player), _map(map), _steps(steps), _mostRests(mostRests) {
        for (size_t i = steps.size(); i-- > 0;)
            _next[steps[i].base] = i;
    }

    void Play(Outcome* results) {
        for (const StateStep& step : _steps) {
            while (HasStepLeft(step.base)) {
                if (!WalkToNearest()) {
                    _player.Play(_map.MovesTo(step.base));
                    _here = step.base;
                }
                const size_t next = _next[_here]++;
                new (results + next) Outcome(Try(_steps[next]));
            }
        }
    }

private:
    struct Visit {
        uint32_t node;
        uint32_t from; // among the visits
        char move;
    };

    bool HasStepLeft(uint32_t base) const {
        const auto next = _next.find(base);
        return next != _next.end() && next->second < _steps.size() && _steps[next->second].base == base;
    }

    bool WalkToNearest() {
        constexpr size_t MostVisits = 150;
        if (_here == Nowhere)
            return false;
        _visits.assign(1, {_here, 0, 0});
        for (size_t i = 0; i < _visits.size() && _visits.size() < MostVisits; ++i) {
            const uint32_t node = _visits[i].node;
            if (HasStepLeft(node))
                return Follow(i);
            for (size_t move = 0; move < DirectionCount; ++move) {
                const uint32_t next = _map[node].ways[move];
                if (next != Nowhere && !_map[next].isRestless &&
                    std::ranges::find(_visits, next, &Visit::node) == _visits.end())
                    _visits.push_back({next, static_cast<uint32_t>(i), MoveList::Letters[move]});
            }
        }
        return false;
    }

    bool Follow(size_t visit) {
        std::vector<Visit> way;
        for (; visit != 0; visit = _visits[visit].from)
            way.push_back(_visits[visit]);
        for (const Visit& step : way | std::views::reverse) {
            if (_map.Find(_player.GoOn({step.move}, _mostRests)) != step.node)
                return false;
        }
        if (!way.empty())
            _here = way.front().node;
        return true;
    }

    Outcome Try(const StateStep& step) {
        const std::string moves = _map.MovesTo(step.from, step.base) + MoveList::Letters[step.move];
        const Outcome outcome = moves.back() == '.' ? _player.GoOn(moves, MostRests, _map.StateOf(step.from))
                                                    : _player.GoOn(moves, _mostRests);
        _here = Arrive(outcome);
        _map[step.from].ways[step.move] = _here;
        // From what is new one often comes back.
        if (_here == Nowhere && IsAtRest(outcome) && step.move < DirectionCount)
            _here = Arrive(_player.GoOn({MoveList::Letters[(step.move + 2) % DirectionCount]}, _mostRests));
        return outcome;
    }

    static bool IsAtRest(const Outcome& outcome) {
        return outcome.endResult == EndResult::None && !outcome.isStuck && !outcome.isRestless && outcome.isTimeless;
    }
    uint32_t Arrive(const Outcome& outcome) const { return IsAtRest(outcome) ? _map.Find(outcome) : Nowhere; }

    RoundPlayer& _player;
    StateMap& _map;
    std::span<const StateStep> _steps;
    const int _mostRests;
    std::unordered_map<uint32_t, size_t> _next; // of the steps from each base
    std::vector<Visit> _visits;
    uint32_t _here = Nowhere;
};

class Breadth {
public:
    Breadth(const std::shared_ptr<Level>& level, const SearchLimits& limits) : _limits(limits), _player(level) {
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
        _solution.isComplete = first == _map.Size() && !_isDoubtful;
        if (_solution.isComplete)
            _solution.traps = _map.CountTraps();
        return std::move(_solution);
    }

private:
    bool IsDone() const { return _solution.gold && !_limits.searchesAll; }

    void CollectSteps(size_t first, size_t end) {
        _steps.clear();
        for (size_t node = first; node < end; ++node) {
            const uint32_t base = _map.BaseOf(static_cast<uint32_t>(node));
            const bool canWait = !_limits.isCalm && !_limits.isHasty && _map[node].isRestless;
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
        std::ranges::stable_sort(_steps, {}, &StateStep::base);
    }

    Outcome Play(const StateStep& step) {
        const std::string moves = _map.MovesOf(step);
        if (_limits.isCalm)
            return _player.Play(moves, MostRests);
        if (moves.back() != '.')
            return _player.Play(moves);
        return _player.Play(moves, MostRests, _map.StateOf(step.from));
    }

    // Each process has a copy of the game and the map, as they are now, and leaves the results of its share in the
    // common memory.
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
                const size_t begin = _steps.size() * part / share;
                const size_t end = _steps.size() * (part + 1) / share;
                const std::span<const StateStep> steps = std::span(_steps).subspan(begin, end - begin);
                StateWalk(_player, _map, steps, _limits.isCalm ? MostRests : 0).Play(results + begin);
            } else {
                for (size_t i = part; i < _steps.size(); i += share)
                    new (results + i) Outcome(Play(_steps[i]));
            }
            _exit(0);
        }
        for (const pid_t process : processes) {
            int status = 0;
            if (waitpid(process, &status, 0) < 0 || status != 0)
                throw std::runtime_error("a search process has failed");
        }
        return {results, _steps.size()};
    }

    // The round was put together from others, so it is played once as a whole.
    void TakeWin(const std::string& moves, bool hasAllGold) {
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
        if (result.endResult != EndResult::None || result.isStuck || (_limits.isCalm && result.isRestless)) {
            ++_solution.lostRounds;
            return;
        }
        if (_limits.walksOnly && result.things != _things)
            return;
        const uint32_t to = _map.FindOrAdd(step, result);
        _map[step.from].ways[step.move] = to;
    }

    SearchLimits _limits;
    RoundPlayer _player;
    bool _isTimeless = false;
    bool _isDoubtful = false; // a win that was found couldn't be played again
    uint64_t _things = 0;     // at the start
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
    return Breadth(level, limits).Run();
}

} // namespace warren
