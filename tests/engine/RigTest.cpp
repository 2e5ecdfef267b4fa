#include "engine/rig/Rig.h"
#include "engine/graphics/SpriteCache.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace warren {

// A shot is drawn for the first time while its figure still blends from the way that an earlier one flew.
TEST(Rig, AimsAtOnceWhileItsPoseBlends) {
    const auto json = nlohmann::ordered_json::parse(R"({
        "sprites": "",
        "bones": {"turn": {"at": [0, -128]}, "muzzle": {"parent": "turn", "at": [128, 0]}},
        "slots": {}
    })");
    const Result<RigData> data = RigData::FromJson("turret", json, SpriteCache());
    ASSERT_TRUE(data) << data.Error();
    Rig rig(*data);
    rig.Turn(data->FindBone("turn"), 180);
    rig.BeginMix(1);
    rig.Turn(data->FindBone("turn"), 90);
    rig.AdvanceMix(0.1f);

    const Vector2 muzzle = rig.BonePlace(data->FindBone("muzzle")).position;
    EXPECT_NEAR(muzzle.x, 0, 1e-4);
    EXPECT_NEAR(muzzle.y, 2, 1e-4);
}

} // namespace warren
