/*
 * Climbs at random towards levels that take more moves to solve: it swaps cells of a drawing,
 * searches the result and undoes the swap if the rating fell. The swapping object holds pointers
 * to the characters in the drawing's rows, so the rows must keep their buffers for the whole loop;
 * undoing therefore assigns row by row instead of replacing the vector.
 */
#include "Variation.h"

#include "Judge.h"

#include "engine/Reproducible.h"

#include <string_view>
#include <utility>

namespace warren {

namespace {

constexpr std::string_view Fixed = " RE";

// Longer rounds aren't fun to play.
constexpr size_t MostMovesToExit = 24;
constexpr size_t MostMovesToGold = 40;

constexpr int MostFailures = 60;

class Variation {
public:
    Variation(LevelDrawing& drawing, int32_t seed) : _random(seed) {
        for (std::string& row : drawing.rows) {
            for (char& cell : row) {
                if (Fixed.find(cell) == std::string_view::npos)
                    _cells.push_back(&cell);
            }
        }
    }

    void Shuffle() { Swap(static_cast<int>(_cells.size())); }
    void SwapSome() { Swap(1 + _random.Next(3)); }

private:
    char& AnyCell() { return *_cells[static_cast<size_t>(_random.Next(static_cast<int32_t>(_cells.size())))]; }

    void Swap(int count) {
        while (count-- > 0)
            std::swap(AnyCell(), AnyCell());
    }

    Random _random;
    std::vector<char*> _cells;
};

// Adds both lengths, so exit 10 and gold 25 give 35, while 0 stands for unsolved or too long.
// `exit` is read unchecked, so it must be set whenever `gold` is.
size_t Rate(const Solution& solution) {
    if (!solution.gold)
        return 0;
    const size_t exit = MoveCount(*solution.exit);
    const size_t gold = MoveCount(*solution.gold);
    return exit > MostMovesToExit || gold > MostMovesToGold ? 0 : exit + gold;
}

} // namespace

void Vary(LevelDrawing drawing, const SearchLimits& limits, int tries, int32_t seed,
          const std::function<void(const LevelDrawing&, const Solution&)>& onBetter) {
    Variation variation(drawing, seed);
    size_t best = 0;
    size_t rating = 0;
    int failures = 0;
    while (tries-- > 0) {
        const std::vector<std::string> before = drawing.rows;
        if (rating == 0 || failures > MostFailures) {
            variation.Shuffle();
            rating = 0;
            failures = 0;
        } else {
            variation.SwapSome();
        }
        auto level = std::make_shared<Level>();
        level->StoreLevelDefinition(*drawing.MakeLevel());
        const Solution solution = Search(level, limits);
        size_t found = Rate(solution);
        if (found > rating && IsWonByHoldingAKey(level))
            found = 0;
        if (found > best) {
            best = found;
            onBetter(drawing, solution);
        }
        // Must come before `rating` changes. An equal rating counts as a failure but is kept
        // below, so the climb can drift sideways until the 61st failure in a row leads to a new
        // shuffle.
        failures = found > rating ? 0 : failures + 1;
        if (found >= rating)
            rating = found;
        else
            std::ranges::copy(before, drawing.rows.begin());
    }
}

} // namespace warren
