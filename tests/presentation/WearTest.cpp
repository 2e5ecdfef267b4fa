/*
 * Checks what entities wear: skins, hats, crowns and rings on the rabbit, and the silver look of
 * gold and gems that were found before. Art may arrive long after it was requested, so some tests
 * put SlowArt into the media and call the stored callbacks in an order of their choice. Other
 * tests use the shipped art and run frames until the view has caught up with the simulation. The
 * helpers of WearTest look up the rabbit's view at each call, so they also work after the round
 * has been reset.
 */
#include "engine/Resources.h"
#include "engine/graphics/SpriteCache.h"
#include "level/LevelDefinition.h"
#include "presentation/ContainerItemDisplay.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelViewFixture.h"
#include "presentation/PortalSpawnComponent.h"
#include "presentation/WornCrownComponent.h"
#include "presentation/wear/EquipperComponent.h"
#include "presentation/wear/LocalArt.h"
#include "presentation/wear/SkinComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace warren {
namespace {

// Delivers art only when the test calls Deliver().
class SlowArt final : public IRemoteArt {
public:
    // The waiting requests, by name. A name can have several, because all sides of a figure share an atlas.
    std::multimap<std::string, std::function<void(const SpriteAtlas*)>> pictures;
    // Unlike `pictures`, this holds one request per name: emplace keeps the first and drops a
    // later one.
    std::map<std::string, std::function<void(const std::optional<RingEffect>&)>> effects;

    // Answers the requests waiting under this name; a null atlas stands for a failed download. The
    // requests stay in the map, so a second call for the same name runs the old callbacks again
    // unless the test clears the map.
    void Deliver(const std::string& name, const SpriteAtlas* atlas) {
        ASSERT_TRUE(pictures.contains(name));
        const auto [first, last] = pictures.equal_range(name);
        for (auto request = first; request != last; ++request)
            request->second(atlas);
    }

    void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) override {
        pictures.emplace(name, std::move(onLoaded));
    }
    void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) override {
        effects.emplace(name, std::move(onLoaded));
    }
};

struct WearTest : LevelViewFixture {
    LevelParticles& particles = levelView.Owner().AddComponent<LevelParticles>();

    WearTest() { particles.Watch(levelView); }
    // Puts the usual source of art back, so that no SlowArt stays behind in the media. This runs
    // before the destructor of the base class, when `media` still exists.
    ~WearTest() override { media.remoteArt = std::make_unique<LocalArt>(media.Sprites()); }

    // The media own the new object, so the returned reference is valid until `remoteArt` is
    // replaced. Requests made before this call don't reach it.
    SlowArt& UseSlowArt() {
        auto art = std::make_unique<SlowArt>();
        SlowArt& slow = *art;
        media.remoteArt = std::move(art);
        return slow;
    }

    // Needs a built level with a local player whose view has a T, since nothing is checked. Don't
    // keep the reference across a reset, which brings a new rabbit.
    template<class T> T& OfRabbit() {
        return *levelView.FindView(*game.Environment().localPlayer)->Owner().GetComponent<T>();
    }
    const std::string& WornSkin() { return OfRabbit<FigureComponent>().ActiveRig()->Skin().name; }

    size_t DrawnByEquipper() {
        DrawList pictures;
        OfRabbit<EquipperComponent>().Draw(pictures);
        return pictures.Entries().size();
    }
};

TEST_F(WearTest, ASkinThatArrivesTooLateIsIgnored) {
    SlowArt& art = UseSlowArt();
    // An empty atlas is enough: the test looks at the name of the worn skin, and a non-null
    // pointer means that loading succeeded.
    const SpriteAtlas pictures;
    Build({"R"});
    // Both requests are now open. The later one must win, even though its atlas is delivered
    // first.
    OfRabbit<SkinComponent>().SetSkin("red");
    OfRabbit<SkinComponent>().SetSkin("blue");
    EXPECT_EQ(WornSkin(), "default");
    art.Deliver("rabbit_blue_Atlas", &pictures);
    EXPECT_EQ(WornSkin(), "blue");
    art.Deliver("rabbit_red_Atlas", &pictures);
    EXPECT_EQ(WornSkin(), "blue");

    OfRabbit<SkinComponent>().SetSkin("green");
    art.Deliver("rabbit_green_Atlas", nullptr);
    EXPECT_EQ(WornSkin(), "default") << "a skin that can't be loaded must be replaced by the default skin";

    // The atlas is handed over directly, so the skin is worn without a delivery.
    OfRabbit<SkinComponent>().SetGeneratedSkin("draft", pictures);
    EXPECT_EQ(WornSkin(), "draft");

    // The skin arrives after the round has restarted. The new rabbit may use the same view, but mustn't get this skin.
    OfRabbit<SkinComponent>().SetSkin("yellow");
    game.Manager().ResetEnvironment({});
    art.Deliver("rabbit_yellow_Atlas", &pictures);
    EXPECT_EQ(WornSkin(), "default");
}

TEST_F(WearTest, ACrownChangesTheSkinUntilItIsLost) {
    Build({"R"});
    ItemInventoryComponent& inventory = *Entity("R")->itemInventoryComponent;
    for (const std::string element : {"fire", "ice", "poison", "charm", "bomb"}) {
        // Each crown is given while the previous one is still worn and must take its place. The
        // frame lets the view notice the change.
        inventory.GiveItem("crown_" + element);
        RunFrames(1);
        EXPECT_EQ(WornSkin(), element);
    }
    // A skin chosen under a crown is remembered but stays hidden; it appears when the crown is
    // removed.
    OfRabbit<SkinComponent>().SetSkin("marigold");
    EXPECT_EQ(WornSkin(), "bomb");
    inventory.RemoveCrown();
    RunFrames(1);
    EXPECT_EQ(WornSkin(), "marigold");
}

TEST_F(WearTest, TheHatStaysVisibleUnderACrown) {
    Build({"R"});
    OfRabbit<SkinComponent>().SetSkin("biscuit");
    Entity("R")->itemInventoryComponent->GiveItem("crown_fire");
    RunFrames(1);
    OfRabbit<FigureComponent>().ForEachRig([](const Rig& rig) {
        // Each side of the figure has its own rig data, so the slots are looked up per rig.
        const int head = rig.Data().FindSlot("head");
        EXPECT_EQ(rig.FindSprite(head, "head"), rig.Data().FindSkin("fire")->Find(head, "head"));
        EXPECT_NE(rig.FindSprite(rig.Data().FindSlot("hat"), "hat"), nullptr);
    });
}

TEST_F(WearTest, ACrownIsShownOnTheHeadOfTheDefaultSkin) {
    SlowArt& art = UseSlowArt();
    const SpriteAtlas pictures;
    Build({"Rc"}, {{'c', "crown_fire"}});
    OfRabbit<SkinComponent>().SetSkin("scarfed");
    // Nothing else is delivered, so a request for another atlas would still be open when the crown
    // is drawn.
    art.Deliver("rabbit_scarfed_Atlas", &pictures);
    RunFrames(30);
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(8);
    DrawList crown;
    OfRabbit<WornCrownComponent>().Draw(crown);
    EXPECT_EQ(crown.Entries().size(), 1u);
}

TEST_F(WearTest, ACrownSitsOnTopOfAHat) {
    Build({"R"});
    RunFrames(60); // until the rabbit has landed
    Entity("R")->itemInventoryComponent->GiveItem("crown_fire");
    // Returns the height of the crown's first vertex, so the same corner is compared for all
    // skins. at() throws if no crown was drawn, which fails the test instead of reading past the
    // end.
    const auto heightOfCrown = [this](std::string_view skin) {
        OfRabbit<SkinComponent>().SetSkin(skin);
        RunFrames(1);
        DrawList crown;
        OfRabbit<WornCrownComponent>().Draw(crown);
        return crown.Vertices().at(0).position.y;
    };
    const float onHead = heightOfCrown("default");
    // The hat must lift the crown by more than 0.2, while the antennae below may shift it by at
    // most 0.05.
    EXPECT_GT(heightOfCrown("biscuit"), onHead + 0.2f);
    EXPECT_NEAR(heightOfCrown("buzz"), onHead, 0.05f) << "antennae must not raise the crown";
}

TEST_F(WearTest, ASubSkinReplacesTheDefaultSkin) {
    Sprite coin{"coin", {}, {}};
    Sprite ribbon{"ribbon", {}, {}};
    RigData rig;
    rig.name = "gift";
    rig.slots.resize(1);
    // Both skins share `coin`, and only "festive" adds `ribbon`. This lets the test tell sprites
    // of the sub-skin from those that come from the default skin.
    rig.skins = {{"default", {{{"coin", &coin}}}}, {"festive", {{{"coin", &coin}, {"ribbon", &ribbon}}}}};
    SlowArt& art = UseSlowArt();
    AtlasSkinGenerator skins;
    const RigSkin* worn = nullptr;
    const auto wear = [&worn](const RigSkin& skin) { worn = &skin; };

    skins.GetSkinAsync(art, rig, "default", "festive", wear);
    // The callback has already run without a delivery, and the result is the rig's own skin, not a
    // copy.
    EXPECT_EQ(worn, &rig.skins[1]);
    skins.GetSkinAsync(art, rig, "default", "unknown", wear);
    EXPECT_EQ(worn, &rig.skins[0]);

    const SpriteAtlas pictures;
    // "red" isn't part of the rig, so it is requested under a name made of the rig and the skin:
    // "gift_red_Atlas".
    skins.GetSkinAsync(art, rig, "red", "festive", wear);
    art.Deliver("gift_red_Atlas", &pictures);
    EXPECT_EQ(worn->Find(0, "ribbon"), &ribbon);
    EXPECT_EQ(worn->Find(0, "coin"), nullptr) << "sprites of the default skin must not be copied";
    // SlowArt keeps delivered requests. Without this, the next delivery would also run the
    // callback of the "festive" request.
    art.pictures.clear();
    skins.GetSkinAsync(art, rig, "red", "", wear);
    art.Deliver("gift_red_Atlas", &pictures);
    EXPECT_EQ(worn->Find(0, "ribbon"), nullptr);
}

TEST_F(WearTest, GoldThatWasFoundBeforeIsSilver) {
    Build({"R.g.g"}, {{'g', "gold"}});
    // The mask has a single bit set, so one of the two pieces counts as found and the other
    // doesn't.
    game.Manager().ResetEnvironment({.goldFoundMask = 1});
    std::vector<std::string> skins;
    for (const LevelEntity* gold : game.Environment().EntitiesWithName("gold"))
        skins.push_back(levelView.FindView(*gold)->Owner().GetComponent<FigureComponent>()->ActiveRig()->Skin().name);
    // Which piece turns silver doesn't matter here, so the order is removed before the comparison.
    std::ranges::sort(skins);
    EXPECT_EQ(skins, (std::vector<std::string>{"default", "silver"}));
}

TEST_F(WearTest, AFoundGemIsAlsoSilverInACrate) {
    // Builds the level anew for each colour, with the flag set first, and returns the texture
    // place of one corner of the gem. Different places mean different pictures.
    const auto pictureInCrate = [this](bool isSilver) {
        levelView.isGemSilver = isSilver;
        Build({"R.c"}, {{'c', "crate_wood"}}, [this](LevelDefinition& level) {
            level.SetContainedObject(Object("c"),
                                     ContainedTileObject{.id = "gem", .name = "gem_portal", .startFeatureMask = {}});
        });
        RunFrames(60);
        DrawList gem;
        levelView.FindView(*Entity("c"))->Owner().GetComponent<ContainerItemDisplay>()->DrawItem(gem);
        // The first 8 vertices belong to the shadow and the glow, the next ones to the crystal.
        const DrawVertex& corner = gem.Vertices().at(8);
        return std::tuple(corner.page, corner.u, corner.v);
    };
    EXPECT_NE(pictureInCrate(true), pictureInCrate(false));
}

TEST_F(WearTest, ShippedSkinsAreDrawnOnAllSides) {
    Build({"R"});
    OfRabbit<SkinComponent>().SetSkin("snowdrop");
    OfRabbit<FigureComponent>().ForEachRig([](const Rig& rig) {
        EXPECT_EQ(rig.Skin().name, "snowdrop");
        EXPECT_NE(rig.Skin().Find(rig.Data().FindSlot("head"), "head"), nullptr);
        // The skin brings no shadow of its own.
        EXPECT_EQ(rig.Skin().Find(rig.Data().FindSlot("shadow"), "shadow"), nullptr);
    });
}

TEST_F(WearTest, TheOutfitIsKeptInTheNextRound) {
    levelView.outfit = {"snowdrop", "stardust"};
    Build({"R"});
    // The first pass checks the rabbit of the built level, the second one the rabbit that the
    // reset has created.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(WornSkin(), "snowdrop");
        EXPECT_TRUE(OfRabbit<EquipperComponent>().IsItemEquipped());
        game.Manager().ResetEnvironment({});
    }
}

TEST_F(WearTest, ARingSparklesUntilItBurstsAtTheWearersDeath) {
    Build({"R"});
    OfRabbit<EquipperComponent>().EquipItem("ring", "stardust");
    RunFrames(5);
    // The sparkle starts with a delay: nothing after 5 frames, something after 65.
    EXPECT_EQ(DrawnByEquipper(), 0);
    RunFrames(60);
    EXPECT_GT(DrawnByEquipper(), 0);

    LevelEntity* rabbit = game.Environment().localPlayer;
    const size_t playing = particles.PlayingCount();
    rabbit->destroyComponent->DestroyByEntity(*rabbit);
    RunFrames(1);
    // If the usual cloud were played as well, the count would rise by 2.
    EXPECT_EQ(particles.PlayingCount(), playing + 1) << "the ring's burst must replace the usual cloud";
}

TEST_F(WearTest, ARingSparklesOnlyOutsideThePortal) {
    Build({"R"});
    OfRabbit<EquipperComponent>().EquipItem("ring", "stardust");
    OfRabbit<PortalSpawnComponent>().PlaySpawnAnimation();
    size_t drawn = 0;
    // The frame runs in the loop's last part, so each drawing happens while the spawn animation is
    // still playing. A single sparkle in one of these frames makes the sum greater than 0.
    for (; OfRabbit<PortalSpawnComponent>().IsPlaying(); RunFrames(1))
        drawn += DrawnByEquipper();
    EXPECT_EQ(drawn, 0);
    RunFrames(60);
    EXPECT_GT(DrawnByEquipper(), 0);
}

TEST_F(WearTest, RingsAreDrawnBehindTheirWearer) {
    constexpr std::string_view Ending = "_particle_idle.json";
    Build({"R"});
    RunFrames(60);
    for (const std::string& file : Resources::List("bundles", Ending)) {
        const size_t skin = file.find("ring_") + std::string_view("ring_").size();
        // Cuts the skin out of the file name. In "ring_stardust_particle_idle.json", the skin
        // starts at 5 and has 32 - 5 - 19 = 8 letters: "stardust".
        OfRabbit<EquipperComponent>().EquipItem("ring", file.substr(skin, file.size() - skin - Ending.size()));
        RunFrames(60);
        DrawList sparkle;
        OfRabbit<EquipperComponent>().Draw(sparkle);
        // The loop below checks nothing for an empty list, so a ring without sparkles must fail
        // here.
        EXPECT_FALSE(sparkle.Entries().empty()) << file;
        const int32_t bearer = OfRabbit<EntityView>().Order().order;
        for (const DrawList::Entry& picture : sparkle.Entries())
            EXPECT_LT(picture.order.order, bearer) << file;
    }
}

TEST_F(WearTest, ARingThatArrivesTooLateIsIgnored) {
    SlowArt& art = UseSlowArt();
    Build({"R"});
    OfRabbit<EquipperComponent>().EquipItem("ring", "old");
    OfRabbit<EquipperComponent>().EquipItem("ring", "");
    EXPECT_FALSE(OfRabbit<EquipperComponent>().IsItemEquipped());
    art.effects.at("ring_old_particle_idle")(RingEffect{.particles = "IdleItemParticles"});
    // A ring sparkles within 65 frames in the test above, so after 80 the starting delay can't
    // explain an empty drawing.
    RunFrames(80);
    EXPECT_EQ(DrawnByEquipper(), 0);
}

} // namespace
} // namespace warren
