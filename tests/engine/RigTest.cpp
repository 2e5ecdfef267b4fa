/*
 * Checks two properties of a rig built from JSON: how turning a bone acts during a blend, and how
 * separators split the drawing into parts. The rig is created from the parsed data, so the data is
 * declared first and outlives it.
 */
#include "engine/rig/Rig.h"
#include "engine/graphics/SpriteCache.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace warren {

// A pooled projectile can appear while its rig still blends from the direction of its previous flight. It must
// immediately point in the new direction.
TEST(Rig, TurnsAtOnceWhileItsPoseBlends) {
    const auto json = nlohmann::ordered_json::parse(R"({
        "sprites": "",
        "bones": {"turn": {"at": [0, -128]}, "muzzle": {"parent": "turn", "at": [128, 0]}},
        "slots": {}
    })");
    const Result<RigData> data = RigData::FromJson("turret", json, SpriteCache());
    ASSERT_TRUE(data) << data.Error();
    Rig rig(*data);
    rig.Turn(data->FindBoneIndex("turn"), 180);
    // The pose at 180 degrees is the one to blend from. After 0.1 of 1 second it would still
    // dominate if turns were blended.
    rig.BeginMix(1);
    rig.Turn(data->FindBoneIndex("turn"), 90);
    rig.AdvanceMix(0.1f);

    // At 128 pixels per unit and with y pointing down in the JSON, the turning bone is at (0, 1).
    // Turned by 90 degrees, the muzzle is one unit above it, at (0, 2). At 180 degrees it would be
    // at (-1, 1).
    const Vector2 muzzle = rig.BonePlace(data->FindBoneIndex("muzzle")).position;
    EXPECT_NEAR(muzzle.x, 0, 1e-4);
    EXPECT_NEAR(muzzle.y, 2, 1e-4);
}

TEST(Rig, DrawsEachPartWithItsOwnOrder) {
    SpriteCache sprites;
    sprites.Add({"chest", {{"box", {}, {0, 0, 1, 1}}, {"lid", {}, {0, 0, 1, 1}}}});
    const auto json = nlohmann::ordered_json::parse(R"({
        "sprites": "chest",
        "bones": {"root": {}},
        "slots": {
            "box": {"bone": "root", "sprite": "box"},
            "lid": {"bone": "root", "sprite": "lid"},
            "lock": {"bone": "root", "sprite": "lid"}
        },
        "separators": ["lid"]
    })");
    const Result<RigData> data = RigData::FromJson("chest", json, sprites);
    ASSERT_TRUE(data) << data.Error();
    // A separator names the slot that begins a new part, not a sprite. The lock also shows the
    // lid's sprite but stays in the second part.
    ASSERT_EQ(data->PartCount(), 2u);
    constexpr DrawOrder Parts[] = {{0, 1}, {0, 5}};
    DrawList pictures;
    Rig(*data).DrawParts(pictures, {}, Parts);
    ASSERT_EQ(pictures.Entries().size(), 3u);
    EXPECT_EQ(pictures.Entries()[0].order, Parts[0]);
    EXPECT_EQ(pictures.Entries()[1].order, Parts[1]);
    EXPECT_EQ(pictures.Entries()[2].order, Parts[1]);
}

} // namespace warren
