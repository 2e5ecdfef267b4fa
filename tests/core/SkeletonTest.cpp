/*
 * Reads one small rig from JSON and checks what the skeleton helpers report about it: names,
 * attachments, and animation data converted from seconds to ticks. The fixture parses the rig
 * again for each test. Unknown names must lead to empty results, not to failures.
 */
#include "core/SkeletonAnimationExtensions.h"
#include "core/SkeletonExtensions.h"
#include "engine/graphics/SpriteCache.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace warren {
namespace {

struct SkeletonTest : testing::Test {
    // Declared before the data read with its help, so it is destroyed after it.
    SpriteCache sprites;
    std::optional<RigData> data;

    void SetUp() override {
        sprites.Add({"plain", {{"head", {}, {}}, {"hat", {}, {}}}});
        sprites.Add({"gold", {{"head", {}, {}}}});
        // The ordered JSON type keeps the keys as written, so "wave" stays ahead of "idle" in the
        // list of names.
        Result<RigData> read = RigData::FromJson("figure", nlohmann::ordered_json::parse(R"({
            "sprites": "plain",
            "bones": {"root": {"size": [2, 1]}, "arm": {"parent": "root"}},
            "slots": {"head": {"bone": "root", "sprite": "head"}, "hat": {"bone": "root", "sprite": "hat"}},
            "skins": {"gold": "gold"},
            "animations": {
                "wave": {"duration": 1.2, "events": {"up": 0.030, "down": 0.034, "end": 1},
                    "bones": {"root": {"size": [[0, 1, 3], [1, 9, 9]]},
                              "arm": {"move": [[0, 0, 0], [0.5, 128, -128]]}}},
                "idle": {"duration": 1}}
        })"),
                                                 sprites);
        // A fatal failure in SetUp makes the framework skip the test body, which would otherwise
        // dereference an empty optional.
        ASSERT_TRUE(read) << read.Error();
        data = std::move(*read);
    }
};

TEST_F(SkeletonTest, ListsThePartsOfARig) {
    EXPECT_EQ(SkeletonExtensions::GetAnimationNames(*data), (std::vector<std::string>{"wave", "idle"}));
    EXPECT_EQ(SkeletonExtensions::GetSkinNames(*data, false), std::vector<std::string>{"gold"});
    EXPECT_EQ(SkeletonExtensions::GetSkinNames(*data, true), (std::vector<std::string>{"default", "gold"}));

    Rig rig(*data);
    ASSERT_TRUE(rig.SetSkin("gold"));
    // The gold sheet has no hat, so that sprite comes from "plain"; "head" is in both sheets and
    // the skin's own wins.
    EXPECT_EQ(SkeletonExtensions::GetAttachments(rig, "head"),
              (Attachments{{"hat", sprites.Find("plain", "hat")}, {"head", sprites.Find("gold", "head")}}));
    EXPECT_TRUE(SkeletonExtensions::GetAttachments(rig, "tail").empty());
}

TEST_F(SkeletonTest, ConvertsTimesToTicks) {
    using namespace SkeletonAnimationExtensions;
    // The numbers fit 31.25 ticks a second: 1 s is 31.25, rounded to 31, and 1.2 s is 37.5,
    // rounded to 38.
    EXPECT_EQ(DurationInTicks(*data, "idle"), 31);
    EXPECT_EQ(DurationInTicks(*data, "wave"), 38) << "halves round to the even number";
    EXPECT_EQ(DurationInTicks(*data, "missing"), std::nullopt);
    const std::string names[] = {"idle", "missing"};
    EXPECT_EQ(DurationInTicksByAnimationName(*data, names), (std::map<std::string, int>{{"idle", 31}}));

    const auto events = EventByTick(*data, "wave");
    ASSERT_EQ(events.size(), 2);
    EXPECT_EQ(events.at(1).name, "down") << "the later of two events in the same tick must be kept";
    // The name has to be filtered before events share a tick, or "down" would already have
    // replaced "up" (0.030 s and 0.034 s both round to tick 1).
    EXPECT_EQ(EventByTick(*data, "wave", "up").at(1).name, "up");
    EXPECT_TRUE(EventByTick(*data, "missing").empty());

    // 0.5 s is 15.625, so tick 16. The result (2, 3) equals the root's size (2, 1) times its first
    // size key (1, 3), with 128 as one unit and y negated.
    EXPECT_EQ(PositionByTick(*data, "wave", "arm"), (std::map<int, Vector2>{{0, {0, 0}}, {16, {2, 3}}}));
    EXPECT_TRUE(PositionByTick(*data, "wave", "root").empty());
    EXPECT_TRUE(PositionByTick(*data, "missing", "arm").empty());
}

} // namespace
} // namespace warren
