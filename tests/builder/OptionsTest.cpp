/*
 * Checks what the options of an object show and what choosing them does to the level. Each test
 * draws a small level as text, whose letters serve as ids, and changes it through options, speeds
 * or a change of kind. The operations are applied straight to the level, without a manager, so
 * undoing plays no part here. Afterwards the tests read the options again, or look at the
 * definition, to see that links, paths and contents have survived.
 */
#include "builder/EditedLevelFixture.h"

#include "builder/operations/BuilderOperation.h"
#include "builder/options/ChangeKindOperation.h"
#include "builder/options/ObjectOptions.h"
#include "builder/options/Speeds.h"

#include <algorithm>

namespace warren {
namespace {

struct OptionsTest : EditedLevelFixture {
    // Asks for the options anew on each call, so the result shows the level as it is now. If the
    // option is missing, the test fails but goes on with a default option, because the end of the
    // list must not be dereferenced.
    ObjectOption Shown(std::string_view id, TileObjectOption type) {
        const std::vector<ObjectOption> options = ObjectOptions::Of(*level, *Object(id));
        const auto option = std::ranges::find(options, type, &ObjectOption::type);
        EXPECT_NE(option, options.end()) << id << " lacks option " << static_cast<int>(type);
        return option == options.end() ? ObjectOption() : *option;
    }

    void Apply(std::unique_ptr<BuilderOperation> operation) {
        // A missing operation fails the test before it is dereferenced. The assertion leaves just
        // this function, so the calling test continues.
        ASSERT_TRUE(operation);
        operation->Apply(*level);
    }
    void Click(std::string_view id, TileObjectOption type) { Apply(ObjectOptions::Choose(*level, *Object(id), type)); }
    void ChangeKind(std::string_view id, std::string name) {
        ChangeKindOperation(*Object(id), std::move(name)).Apply(*level);
    }

    std::string NamesAt(Coordinate cell) const {
        std::string names;
        if (const auto& tile = definition->TileAtCoordinate(cell)) {
            // Sorts a copy, so that the names don't depend on the order in which objects were
            // added, and the order in the level itself stays as it is. A cell without a tile gives
            // an empty string.
            Tile sorted = *tile;
            sorted.SortObjects();
            for (const TileObjectPtr& object : sorted.objects)
                names += (names.empty() ? "" : " ") + object->name;
        }
        return names;
    }
};

TEST_F(OptionsTest, StartFeaturesCanBeToggled) {
    Draw({"sgp#"}, {{'s', "spikes_metal"}, {'g', "goat"}, {'p', "piston"}});
    Object("p")->SetStartDirection(Direction::East);
    // The piston starts switched off and faces the wall to its east, so that switching it on is
    // what must be refused below.
    Object("p")->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
    const struct {
        const char* id;
        TileObjectOption type;
        bool isOn;
    } cases[] = {
        {"s", TileObjectOption::Toggle, true},
        {"s", TileObjectOption::ToggleEngine, true},
        {"g", TileObjectOption::FreezeToggle, false},
        {"g", TileObjectOption::CharmToggle, false},
    };
    for (const auto& [id, type, isOn] : cases) {
        // Comparing the whole mask at the end also reveals a toggle that leaves a different
        // feature changed after two clicks.
        const uint32_t before = Object(id)->StartFeatureMask();
        EXPECT_EQ(Shown(id, type).isOn, isOn);
        Click(id, type);
        EXPECT_EQ(Shown(id, type).isOn, !isOn);
        Click(id, type);
        EXPECT_EQ(Object(id)->StartFeatureMask(), before);
    }

    EXPECT_FALSE(Shown("p", TileObjectOption::Toggle).isEnabled); // the piston's paddle would be in the wall
    // A disabled option yields no operation, even if it is chosen regardless.
    EXPECT_FALSE(ObjectOptions::Choose(*level, *Object("p"), TileObjectOption::Toggle));
}

TEST_F(OptionsTest, RotationFollowsDirectionAndSpeed) {
    Draw({"tg"}, {{'t', "turret_wood_arrow"}, {'g', "goat"}});
    Object("t")->SetStartDirection(Direction::West);
    EXPECT_FALSE(Shown("t", TileObjectOption::RotationDirection).isMirrored);
    EXPECT_EQ(Shown("t", TileObjectOption::RotationSpeed).number, 1);
    Click("t", TileObjectOption::Rotate);
    EXPECT_EQ(Object("t")->StartDirection(), Direction::North);

    Click("t", TileObjectOption::RotationDirection);
    EXPECT_TRUE(Shown("t", TileObjectOption::RotationDirection).isMirrored);
    // The same click now turns the other way: West became North before, and North becomes West
    // again.
    Click("t", TileObjectOption::Rotate);
    EXPECT_EQ(Object("t")->StartDirection(), Direction::West);
    Apply(Speeds::Set(*level, *Object("t"), TileObjectOption::RotationSpeed, 3));
    // Compares the whole movement, because setting the speed to 3 must keep the direction that was
    // reversed above.
    EXPECT_EQ(Object("t")->rotationalMovement, (RotationalMovement{{3}, false}));

    EXPECT_EQ(Shown("g", TileObjectOption::Speed).number, 2); // the default speed
    // Setting the speed that the goat has by default changes nothing, so there is no operation to
    // apply.
    EXPECT_FALSE(Speeds::Set(*level, *Object("g"), TileObjectOption::Speed, 2));
}

TEST_F(OptionsTest, TogglingMovementAffectsTheWholeGroup) {
    Draw({"gh "}, {{'g', "~ground"}, {'h', "~ground"}});
    definition->LinkGroundIds(std::vector<std::string>{"h"}, "g", Way(1, 0), random);
    Click("g", TileObjectOption::ToggleMovement);
    // Each click is checked on the other member of the group: g switches the movement of h off,
    // then h switches that of g on again.
    EXPECT_FALSE(Shown("h", TileObjectOption::ToggleMovement).isOn.value());
    Click("h", TileObjectOption::ToggleMovement);
    EXPECT_TRUE(Shown("g", TileObjectOption::ToggleMovement).isOn.value());
}

// Breakable ground becomes ice and back, and keeps its links.
TEST_F(OptionsTest, FreezingBreakableGroundKeepsItsLinks) {
    Draw({"lghi "}, {{'l', "lever_wood"}, {'g', "~ground_breakable gold"}, {'h', "~ground"}, {'i', "~ground"}});
    definition->LinkGroundIds(std::vector<std::string>{"h", "i"}, "g", Way(1, 0), random);
    definition->SetLinkedObjectIds(Object("l"), {"g"});
    const std::string before = definition->ToJson();

    Click("g", TileObjectOption::FreezeGroundBreakableToggle);
    EXPECT_EQ(NamesAt({1, 0}), "ground_breakable_ice gold");
    EXPECT_TRUE(Shown("g", TileObjectOption::FreezeGroundBreakableToggle).isOn.value());
    // The ice has another name but must answer to the id g, as the group of g, h and i and the
    // lever refer to it by that id.
    EXPECT_EQ(definition->GetLinkedGroundGroup("g")->groundObjectIds.size(), 3u);
    EXPECT_EQ(definition->GetLinkedSwitch("g"), Object("l"));

    Click("g", TileObjectOption::FreezeGroundBreakableToggle);
    // The text also depends on the order of the objects in a tile, which should not decide the
    // comparison after g was replaced twice.
    definition->SortTiles();
    EXPECT_EQ(definition->ToJson(), before);
}

TEST_F(OptionsTest, IceCanBeToggledOnGround) {
    Draw({"g"}, {{'g', "~ground"}});
    Click("g", TileObjectOption::FreezeGroundToggle);
    // On solid ground the ice is an object of its own, whereas breakable ground changes its name
    // when it freezes.
    EXPECT_EQ(NamesAt({0, 0}), "ground ground_ice");
    EXPECT_TRUE(Shown("g", TileObjectOption::FreezeGroundToggle).isOn.value());
    Click("g", TileObjectOption::FreezeGroundToggle);
    EXPECT_EQ(NamesAt({0, 0}), "ground");
}

TEST_F(OptionsTest, ChangingTheKindKeepsLinksPathAndContents) {
    Draw({"lwc"}, {{'l', "lever_wood"}, {'w', "wall_wood"}, {'c', "crate_wood"}});
    Object("w")->positionalMovement = Way(-1, 0);
    definition->SetLinkedObjectIds(Object("l"), {"w"});
    definition->SetContainedObject(Object("c"), ContainedTileObject{.id = "x", .name = "gold", .startFeatureMask = {}});

    ChangeKind("w", "wall_metal");
    // The material has to follow the new name, while the path and the link belong to the object
    // and must stay.
    EXPECT_EQ(Object("w")->materialType, MaterialType::Metal);
    EXPECT_EQ(Object("w")->positionalMovement, Way(-1, 0));
    EXPECT_EQ(definition->GetLinkedSwitch("w"), Object("l"));
    ChangeKind("c", "crate_stone");
    EXPECT_EQ(Object("c")->GetContainedObject()->name, "gold");
}

// The ground's family includes ice and holes, which are separate objects on top of the ground.
TEST_F(OptionsTest, TheGroundOfACellCanBecomeIceOrAHole) {
    Draw({"ghkf"}, {{'g', "~ground crate_wood"}, {'h', "hole"}, {'k', "hole"}, {'f', "~hole"}});
    definition->SetLinkedObjectIds(Object("h"), {"k"});
    definition->SetLinkedObjectIds(Object("k"), {"h"});
    // The holes are linked both ways and listed as a pair, so that the change of h below has a
    // link and a pair to remove.
    definition->UpdateLinkedHoleIdPairs();

    ChangeKind("h", "ground_breakable");
    EXPECT_EQ(NamesAt({1, 0}), "ground_breakable");
    // Turning h into ground must also clear the link in the other direction, or k would lead to a
    // hole that is gone.
    EXPECT_TRUE(Object("k")->linkedObjectIds.empty());
    EXPECT_TRUE(definition->LinkedHoleIdPairs().empty());

    ChangeKind("f", "ground_breakable"); // replaces a hole that has no ground below
    EXPECT_EQ(NamesAt({3, 0}), "ground_breakable");

    // The steps build on each other, so g must remain a valid id after each one. The first step
    // also removes the crate, which can't stay over a hole.
    const std::pair<const char*, const char*> steps[] = {
        {"hole", "ground hole"}, {"ground_breakable", "ground_breakable"}, {"ground_ice", "ground ground_ice"}};
    for (const auto& [name, expected] : steps) {
        ChangeKind("g", name);
        EXPECT_EQ(NamesAt({0, 0}), expected);
    }
}

} // namespace
} // namespace warren
