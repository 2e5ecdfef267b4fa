/*
 * Feeds randomly damaged levels to the reader and checks that each one either opens as a
 * consistent level or is refused with an error message. The test copies one of two level files,
 * damages either the whole record or just the definition inside it, and hands what can still be
 * parsed to Open. Levels run in batches whose log is captured, so that its length can be limited,
 * and at the end the slowest level and the peak memory are checked as well. All random choices
 * come from one seeded Mutator, so the seed determines the sequence of levels.
 */
#include "TestLevel.h"
#include "level/Level.h"
#include "level/LevelPicture.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <sys/resource.h>

namespace warren {
namespace {

using std::chrono::steady_clock;

// Damages a text at random, as faulty tools or attackers might: changes bytes and numbers, and removes, moves
// or repeats parts of it.
class Mutator {
public:
    explicit Mutator(int32_t seed) : _random(seed) {}

    void Mutate(std::string& text) {
        // Makes one to four changes. It stops once the text is empty, because MutateOnce needs a
        // character to start from.
        for (int32_t i = 1 + _random.Next(4); i > 0 && !text.empty(); --i)
            MutateOnce(text);
    }

    int32_t Next(int32_t bound) { return _random.Next(bound); }

private:
    void MutateOnce(std::string& text) {
        static constexpr const char* Pieces[] = {
            "null",
            "true",
            "{}",
            "[]",
            "\"\"",
            "-1",
            "0",
            "1e308",
            "2147483648",
            "-2147483648",
            "99999999999999999999",
            "0.5",
            "[[[[[[[[",
            "{\"a\":",
            ",",
            ":",
            "\"",
            "\\u0000",
            "\\ud800",
            "\xff",
            "}",
            "]",
        };
        const size_t at = Place(text);
        // Half of the 16 draws, 8 to 15, change a digit, and three replace a value. The other five
        // changes get one draw each, since they usually break the syntax and would leave few
        // levels to open.
        switch (_random.Next(16)) {
        case 0:
            text[at] = static_cast<char>(_random.Next(256));
            break;
        case 1:
            // Erases up to 39 characters, or fewer where the text ends earlier.
            text.erase(at, static_cast<size_t>(_random.Next(40)));
            break;
        case 2:
            text.insert(at, Pieces[_random.Next(std::size(Pieces))]);
            break;
        case 3: // repeats a part of the text, rarely 2,000 times
            Repeat(text, at, text.substr(at, static_cast<size_t>(_random.Next(400))));
            break;
        case 4: // inserts a copy of another part of the text
            text.insert(at, text.substr(Place(text), static_cast<size_t>(_random.Next(400))));
            break;
        case 5:
        case 6:
        case 7:
            ReplaceValue(text, at, Pieces[_random.Next(std::size(Pieces))]);
            break;
        default: // changes a number, so that the text mostly stays valid
            ReplaceDigit(text, at);
            break;
        }
    }

    size_t Place(const std::string& text) {
        return static_cast<size_t>(_random.Next(static_cast<int32_t>(text.size())));
    }

    // Replaces what stands between the next colon and the following comma or closing bracket. A
    // plain value is swapped whole, but of "coordinate":{"x":1,"y":2} only {"x":1 goes, which
    // leaves the brackets unbalanced. Without a colon or an end after the position nothing
    // changes.
    static void ReplaceValue(std::string& text, size_t at, const char* piece) {
        const size_t colon = text.find(':', at);
        const size_t end = colon == std::string::npos ? colon : text.find_first_of(",}]", colon);
        if (end != std::string::npos)
            text.replace(colon + 1, end - colon - 1, piece);
    }

    void ReplaceDigit(std::string& text, size_t at) {
        // Changes one digit at or after the position. The new digit may equal the old one, so a
        // level can stay as it was.
        const size_t digit = text.find_first_of("0123456789", at);
        if (digit != std::string::npos)
            text[digit] = static_cast<char>('0' + _random.Next(10));
    }

    void Repeat(std::string& text, size_t at, const std::string& stretch) {
        std::string repeated;
        // A stretch has up to 399 characters, so the rare long case can add almost 800,000.
        for (int32_t i = _random.Next(50) == 0 ? 2000 : 1; i > 0; --i)
            repeated += stretch;
        text.insert(at, repeated);
    }

    Random _random;
};

int32_t Setting(const char* name, int32_t otherwise) {
    // Text that is not a number counts as 0, which for WARREN_MUTATIONS means the timed run.
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

class LevelMutation : public LevelTest {
protected:
    // Does everything that happens to a level before it is played.
    static bool Open(const Level& level) {
        const auto definition = level.LoadLevelDefinition();
        if (!definition) {
            EXPECT_NE(definition.Error(), "");
            return false;
        }
        // What the reader has repaired must need no further repair: written and read again, it has
        // to give the same text and hash. The grid size is passed along because FromJson takes it
        // as an argument.
        const auto again = LevelDefinition::FromJson((*definition)->ToJson(), level.gridSize);
        EXPECT_TRUE(again) << again.Error();
        if (again) {
            EXPECT_EQ((*again)->ToJson(), (*definition)->ToJson());
            EXPECT_EQ((*again)->GetHashCode(), (*definition)->GetHashCode());
        }
        (*definition)->SortTiles();
        (*definition)->UpdateLinkedHoleIdPairs();
        (*definition)->ObjectCountByName();
        EXPECT_NE(LevelPicture(**definition), "");
        return true;
    }
};

// Runs for two seconds. To test more, set WARREN_MUTATIONS to the number of levels. To repeat a run, set WARREN_SEED.
TEST_F(LevelMutation, DamagedLevelsAreRepairedOrRejected) {
    constexpr int32_t LevelsPerBatch = 100;
    const int32_t wanted = Setting("WARREN_MUTATIONS", 0);
    // Without a setting the clock provides the seed, cut to 32 bits, so each run tries other
    // levels.
    const int32_t seed = Setting("WARREN_SEED", static_cast<int32_t>(steady_clock::now().time_since_epoch().count()));
    SCOPED_TRACE("WARREN_SEED=" + std::to_string(seed));

    Mutator mutator(seed);
    const std::string files[] = {ReadTestFile("hell.json"), ReadTestFile("forest.json")};
    const auto end = steady_clock::now() + std::chrono::seconds(2);
    steady_clock::duration longest{};
    int32_t count = 0;
    int32_t opened = 0;
    // The count and the clock are checked only between batches, so 250 wanted levels become 300. A
    // failure ends both loops at once, and the traces then show the seed and the level.
    while (!HasFailure() && (wanted > 0 ? count < wanted : steady_clock::now() < end)) {
        testing::internal::CaptureStderr();
        for (int32_t i = 0; i < LevelsPerBatch && !HasFailure(); ++i, ++count) {
            SCOPED_TRACE("level " + std::to_string(count));
            const auto start = steady_clock::now();

            // Damages a copy, so that the next level starts from the intact file.
            std::string file = files[mutator.Next(2)];
            // One level in ten has its whole record damaged. In the others the record stays valid,
            // so the damage reaches the reader of definitions.
            const bool mutatesRecord = mutator.Next(10) == 0;
            if (mutatesRecord)
                mutator.Mutate(file);
            // A record that can no longer be parsed is not opened but still counts as a level.
            if (auto level = FromJson<Level>(file)) {
                if (!mutatesRecord)
                    mutator.Mutate(level->jsonDefinition);
                opened += Open(*level);
            }
            longest = std::max(longest, steady_clock::now() - start);
        }
        const std::string log = testing::internal::GetCapturedStderr();
        // Allows six lines per level on average, or 600 per batch, so that a damaged level cannot
        // flood the log.
        EXPECT_LE(std::ranges::count(log, '\n'), 6 * LevelsPerBatch) << log.substr(0, 2000);
    }

    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // Linux gives ru_maxrss in kilobytes. It is the peak of the whole process, so tests that ran
    // earlier in it count too.
    const long peakMegabytes = usage.ru_maxrss / 1024;
    const auto longestMillis = std::chrono::duration_cast<std::chrono::milliseconds>(longest).count();
    std::cout << count << " levels, " << opened << " opened, the longest took " << longestMillis << " ms, "
              << peakMegabytes << " MB at most, WARREN_SEED=" << seed << "\n";
    // Some levels must open and some must be refused; otherwise the damage would be too strong or
    // too weak to test both ways.
    EXPECT_GT(opened, 0);
    EXPECT_LT(opened, count);
    EXPECT_LT(longestMillis, 5000);
    EXPECT_LT(peakMegabytes, 1000);
}

} // namespace
} // namespace warren
