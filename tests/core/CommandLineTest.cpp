#include "core/CommandLine.h"

#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

namespace warren {
namespace {

using Words = std::vector<std::string>;

TEST(CommandLine, FindsOptionsAtAnyPosition) {
    CommandLine line({"a.json", "--seed", "-7", "--quick", "--admin", "ada", "b.json", "--admin", "bob"});
    EXPECT_TRUE(line.TakeFlag("--quick"));
    EXPECT_FALSE(line.TakeFlag("--quick"));
    EXPECT_EQ(line.TakeNumber("--seed", -10), -7);
    EXPECT_EQ(line.TakeNumber("--ticks"), std::nullopt);
    EXPECT_EQ(line.TakeAll("--admin"), Words({"ada", "bob"}));
    EXPECT_EQ(line.Take("--into"), "");
    EXPECT_EQ(line.TakeRest(), Words({"a.json", "b.json"}));
}

TEST(CommandLine, RefusesInvalidArguments) {
    const std::vector<std::pair<Words, std::function<void(CommandLine&)>>> cases = {
        {{"--seed"}, [](CommandLine& line) { line.Take("--seed"); }},
        {{"--copy", ""}, [](CommandLine& line) { line.Take("--copy"); }},
        {{"--seed", "7x"}, [](CommandLine& line) { line.TakeNumber("--seed"); }},
        {{"--seed", "99999999999"}, [](CommandLine& line) { line.TakeNumber("--seed"); }},
        {{"--seed", "0"}, [](CommandLine& line) { line.TakeNumber("--seed", 1); }},
        {{"a.json", "--sed"}, [](CommandLine& line) { line.TakeRest(); }},
        {{"a.json", "b.json"}, [](CommandLine& line) { line.TakeRest(1); }},
    };
    for (const auto& [words, take] : cases) {
        CommandLine line(words);
        EXPECT_THROW(take(line), std::invalid_argument) << words.back();
    }
}

} // namespace
} // namespace warren
