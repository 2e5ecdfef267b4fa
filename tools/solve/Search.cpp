#include "Search.h"

#include "RoundPlayer.h"

#include "play/MoveList.h"

#include <algorithm>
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

class Breadth {
public:
    Breadth(const std::shared_ptr<Level>& level, const SearchLimits& limits) : _limits(limits), _player(level) {
        const Outcome start = _player.Play(MovesTo(0));
        _things = start.things;
        _nodes.push_back({.isRestless = start.isRestless, .state = start.state});
        _nodeByState.emplace(start.state, 0);
    }

    Solution Run() {
        size_t first = 0;
        while (first < _nodes.size() && _nodes.size() < _limits.states && !IsDone()) {
            const size_t end = _nodes.size();
            CollectSteps(first, end);
            const std::span<const Outcome> results = PlaySteps();
            for (size_t i = 0; i < _steps.size(); ++i)
                Take(_steps[i], results[i]);
            first = end;
        }
        _solution.states = _nodes.size();
        _solution.isComplete = first == _nodes.size();
        if (_solution.isComplete)
            _solution.traps = CountTraps();
        return std::move(_solution);
    }

private:
    struct Node {
        size_t parent = 0;
        char move = 0;
        int rests = 0; // after the move
        bool isRestless = false;
        uint64_t state = 0;
        bool canLeave = false;
    };
    struct Step {
        size_t from;
        char move;
    };

    bool IsDone() const { return _solution.gold && !_limits.searchesAll; }

    // A rest for the level to appear, and one for the player to look at it.
    std::string MovesTo(size_t node) const {
        std::string moves;
        for (; node != 0; node = _nodes[node].parent)
            moves += std::string(static_cast<size_t>(_nodes[node].rests), '.') + _nodes[node].move;
        moves += "..";
        std::ranges::reverse(moves);
        return moves;
    }

    void CollectSteps(size_t first, size_t end) {
        _steps.clear();
        for (size_t node = first; node < end; ++node) {
            for (const char* move = MoveList::Letters; *move; ++move) {
                if (*move != '.' || (!_limits.isCalm && !_limits.isHasty && _nodes[node].isRestless))
                    _steps.push_back({node, *move});
            }
        }
    }

    Outcome Play(const Step& step) {
        constexpr int MostRests = 16;
        const std::string moves = MovesTo(step.from) + step.move;
        if (_limits.isCalm)
            return _player.Play(moves, MostRests);
        return step.move == '.' ? _player.Play(moves, MostRests, _nodes[step.from].state) : _player.Play(moves);
    }

    // Each process has a copy of the game, as it is now, and leaves the results of its share in the common memory.
    std::span<const Outcome> PlaySteps() {
        _results = SharedMemory(_steps.size() * sizeof(Outcome));
        auto* results = static_cast<Outcome*>(_results.Begin());
        const auto share = static_cast<size_t>(_limits.processes);
        std::vector<pid_t> processes;
        for (size_t first = 0; first < share; ++first) {
            const pid_t process = fork();
            if (process < 0)
                throw std::runtime_error("no process can be started");
            if (process > 0) {
                processes.push_back(process);
                continue;
            }
            for (size_t i = first; i < _steps.size(); i += share)
                new (results + i) Outcome(Play(_steps[i]));
            _exit(0);
        }
        for (const pid_t process : processes) {
            int status = 0;
            if (waitpid(process, &status, 0) < 0 || status != 0)
                throw std::runtime_error("a search process has failed");
        }
        return {results, _steps.size()};
    }

    void Take(const Step& step, const Outcome& result) {
        if (result.endResult == EndResult::Win) {
            _nodes[step.from].canLeave = true;
            const std::string moves = MovesTo(step.from) + step.move;
            if (!_solution.exit)
                _solution.exit = moves;
            if (!_solution.gold && result.goldFound == RoundPlayer::GoldCount)
                _solution.gold = moves;
            return;
        }
        if (result.endResult != EndResult::None || result.isStuck || (_limits.isCalm && result.isRestless)) {
            ++_solution.lostRounds;
            return;
        }
        if (_limits.walksOnly && result.things != _things)
            return;
        const auto [known, isNew] = _nodeByState.emplace(result.state, _nodes.size());
        if (isNew)
            _nodes.push_back({step.from, step.move, result.rests, result.isRestless, result.state});
        _ways.emplace_back(step.from, known->second);
    }

    size_t CountTraps() {
        for (bool hasChanged = true; hasChanged;) {
            hasChanged = false;
            for (auto way = _ways.rbegin(); way != _ways.rend(); ++way) {
                if (_nodes[way->second].canLeave && !_nodes[way->first].canLeave)
                    hasChanged = _nodes[way->first].canLeave = true;
            }
        }
        return static_cast<size_t>(std::ranges::count(_nodes, false, &Node::canLeave));
    }

    SearchLimits _limits;
    RoundPlayer _player;
    uint64_t _things = 0; // at the start
    std::vector<Node> _nodes;
    std::unordered_map<uint64_t, size_t> _nodeByState;
    std::vector<std::pair<size_t, size_t>> _ways;
    std::vector<Step> _steps;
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
