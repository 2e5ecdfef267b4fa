/*
 * Puts packed bundles into the backend's folder and checks that the game shows the art in them.
 * The tests serve their bundles before they start the game, which looks for them at that time.
 * They then follow the art to where it is used: the rig of the player's rabbit, the sprites of its
 * skin, or the particles of a ring. One test also blocks the folder for downloaded bundles, to see
 * the game wait and recover.
 */
#include "AppFixture.h"

#include "backend/Zip.h"
#include "backend/records/UserData.h"
#include "engine/Files.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {
namespace {

struct BundledArtTest : AppTest {
    // Makes a picture of 40 by 20 pixels in one color. It takes a detour through a file to get the
    // encoded bytes.
    std::string Png(Pixel color) {
        Image image(40, 20);
        std::ranges::fill(image.pixels, color);
        const std::filesystem::path file = folder.Path() / "picture.png";
        std::string bytes;
        EXPECT_FALSE(WritePng(file, image));
        EXPECT_FALSE(Files::Read(file, bytes));
        return bytes;
    }

    void Serve(const std::string& name, const Zip::Files& files) {
        EXPECT_FALSE(Files::Write(folder.Path() / "backend" / "bundles" / name, *Zip::Pack(files)));
    }

    // Null while the rabbit has no view yet, so that tests can poll it during loading.
    Rig* PlayersRig() {
        LevelView& level = PlayScene()->Play().Stage().GetView();
        EntityView* rabbit = level.FindView(*PlayScene()->Manager().Environment().localPlayer);
        return rabbit ? rabbit->Owner().GetComponent<FigureComponent>()->ActiveRig() : nullptr;
    }
};

// New art needs no new build: the game loads it from a folder of the backend when it starts.
TEST_F(BundledArtTest, NewSkinAndNewRigAppearInLevel) {
    Serve("rabbit_sunny", {{"index.json", R"({"assetNames":["rabbit_sunny_Atlas.json"]})"},
                           {"rabbit_sunny_Atlas.json", R"({"pixelsPerTile":128,"pictures":{)"
                                                       R"("front_hat":{"file":"hat.png","pivot":[20,20]},)"
                                                       R"("side_hat":{"file":"hat.png","pivot":[20,20]}}})"},
                           {"hat.png", Png({255, 200, 0, 255})}});
    // This rig only adds a bone to the rabbit's front. Its parent, the body, comes from the rig
    // that the game already has.
    Serve("rabbit_base", {{"index.json", R"({"assetNames":["rabbit_front_SkeletonData.json"]})"},
                          {"rabbit_front_SkeletonData.json",
                           R"({"is":"rabbit_front","bones":{"balloon":{"parent":"body","at":[0,-90]}}})"}});
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    UserData::Current().equippedRabbit.skinName = "sunny";
    (void)app->Navigator().ResumeKingdomPlay();
    // Waits for the transition to begin, or else the next wait could look at the old scene.
    ASSERT_TRUE(WaitUntil([this] { return !CanPlay(); }));
    ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayersRig() && PlayersRig()->Skin().name == "sunny"; }));

    const Rig& rig = *PlayersRig();
    const Sprite* hat = rig.Skin().Find(rig.Data().FindSlot("hat"), "hat");
    ASSERT_TRUE(hat && hat->texture);
    EXPECT_FLOAT_EQ(hat->bounds.width, 40 / 128.f);
    // The pivot is 20 pixels below the top of a picture 20 pixels high, which is its lower edge,
    // so the bounds begin at 0.
    EXPECT_FLOAT_EQ(hat->bounds.y, 0) << "the hat must stand on its pivot";
    EXPECT_GE(rig.Data().FindBoneIndex("balloon"), 0);
}

TEST_F(BundledArtTest, GameStartsOnceMissingArtIsLoaded) {
    Serve("rabbit_sunny", {{"index.json", R"({"assetNames":["rabbit_sunny.json"]})"}, {"rabbit_sunny.json", "1"}});
    const std::filesystem::path bundles = folder.Path() / "remote_bundles";
    // With a file of this name in the way, the game can't create the folder and store the bundle.
    ASSERT_FALSE(Files::Write(bundles, "a file in the place of the folder"));
    Start();
    ASSERT_TRUE(WaitUntil([this] { return Message() == "NoInternetModal"; })) << Message();
    std::filesystem::remove(bundles);
    // Nobody answers the message: the game must try again by itself once the folder can be
    // created.
    EXPECT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
}

TEST_F(BundledArtTest, NewRingLoadsItsParticles) {
    // The effect names its particles "Rays", and the same bundle holds them under that name in its
    // particles folder.
    Serve("ring_sun", {{"index.json", R"({"assetNames":["ring_sun_particle_idle.json"]})"},
                       {"ring_sun_particle_idle.json", R"({"particles":"Rays"})"},
                       {"particles/Rays.json", R"({"emitters":[{"sprites":["bubble"],"duration":1,"rate":3}]})"}});
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    std::optional<RingEffect> effect;
    // The effect may arrive some frames later, so the optional also records whether the callback
    // has run.
    program->GetMedia().remoteArt->LoadEffect("ring_sun_particle_idle", [&](const auto& loaded) { effect = loaded; });
    ASSERT_TRUE(WaitUntil([&] { return effect.has_value(); }));
    EXPECT_TRUE(program->GetMedia().Particles().Find(effect->particles));
}

} // namespace
} // namespace warren
