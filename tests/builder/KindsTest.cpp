/*
 * Checks what the rules allow for each kind of object: its options and defaults, where it can
 * stand, how it turns, what it links to and what a crate can hold. Draw() builds a small level
 * from rows of characters, and the letters in its map become the ids by which Object() finds the
 * objects again. The tests then change start features, directions or paths directly on these
 * objects and ask KindRules about the result. Each answer depends on the state set just before it,
 * so the order of the lines within a test matters.
 */
#include "builder/EditedLevelFixture.h"

#include "builder/kinds/KindRule.h"
#include "builder/options/ChangeKindOperation.h"

#include <algorithm>

namespace warren {
namespace {

struct KindsTest : EditedLevelFixture {
    using enum TileObjectOption;

    // Asks about a new object that is never added to the level, so many placements can be tried on
    // the same cells. The start features are set first because they count: spikes that start
    // raised don't fit into a wall, but retracted ones do.
    bool IsValid(std::string_view name, Coordinate cell, uint32_t startFeatures = 0) {
        const TileObjectPtr object = New(name);
        object->startFeatureMask = startFeatures;
        return KindRules::IsValidPlacement(*level, *object, cell);
    }

    // Returns the ids of the objects to which the given one can be linked, without itself. The
    // list is empty if its kind has no link rule. Sorting makes the result independent of the
    // order in which the level stores its objects.
    std::vector<std::string> Linkable(std::string_view id) {
        const TileObjectPtr object = Object(id);
        const KindRule* rule = KindRules::LinkRule(*level, *object);
        std::vector<std::string> ids;
        for (const auto& [other, container] : definition->TileObjects(false)) {
            if (rule && other->id != id && rule->CanLink(*level, *object, *other))
                ids.push_back(other->id);
        }
        std::ranges::sort(ids);
        return ids;
    }
};

// The start feature mask of an object that begins switched off. A mask of 0 means switched on, so
// spikes are raised with 0 and retracted with this.
constexpr uint32_t Off = static_cast<uint32_t>(StartFeature::OffState);

using Options = std::vector<TileObjectOption>;

struct Kind {
    Options options; // all options except Variant
    // Empty for kinds that have no speed, which is not the same as a speed of 0.
    std::optional<int32_t> speed = {};
    bool startsOff = false;
};

// What players can set for each kind. Kinds that aren't listed have at most the option Variant.
const std::map<std::string, Kind>& KindByName() {
    using enum TileObjectOption;
    // Built once, on the first call. The lambda gives names to sets of options that several kinds
    // share.
    static const std::map<std::string, Kind> Kinds = [] {
        const Kind breakable{{PositionalMovement, FreezeGroundBreakableToggle, Music}};
        const Kind mover{{PositionalMovement}};
        const Kind turner{{Rotate, RotationDirection, RotationSpeed, Toggle}};
        const Kind enemy{{Speed, FreezeToggle, CharmToggle}, 2};
        // The empty braces skip the speed, so that true is read as startsOff.
        const Kind spikes{{ToggleEngine, Toggle}, {}, true};
        const Kind portal{{Toggle, LinkRealm, LinkLevelPack, LinkCommunityFilter}, {}, true};
        const Kind pit{{Toggle}};
        const Kind linker{{Link}};
        const Kind crate{{Container}};
        return std::map<std::string, Kind>{
            {"ground", {{PositionalMovement, FreezeGroundToggle, Music}}},
            {"ground_breakable", breakable},
            {"ground_breakable_ice", breakable},
            {"wall_metal", mover},
            {"wall_wood", mover},
            {"wall_stone", mover},
            {"wall_ice", mover},
            {"saw_metal", mover},
            {"saw_stone", mover},
            {"saw_wood", mover},
            {"saw_rotating_metal", turner},
            {"saw_rotating_stone", turner},
            {"saw_rotating_wood", turner},
            {"turret_metal_ice", turner},
            {"turret_metal_fire", turner},
            {"turret_metal_poison", turner},
            {"turret_metal_bomb", turner},
            {"turret_metal_charm", turner},
            {"turret_metal_arrow", turner},
            {"turret_wood_fire", turner},
            {"turret_wood_arrow", turner},
            {"goat", enemy},
            {"goat_charm", {{Speed, FreezeToggle}, 2}},
            {"snowman", enemy},
            {"skeleton", {{Rotate, FreezeToggle, CharmToggle}, 2}},
            {"river", {{Rotate, Speed}, 1}},
            {"piston", {{Rotate, ToggleEngine, Toggle}, {}, true}},
            {"spikes_wood", spikes},
            {"spikes_stone", spikes},
            {"spikes_metal", spikes},
            {"element_pit_fire", pit},
            {"element_pit_ice", pit},
            {"element_pit_poison", pit},
            {"element_pit_charm", pit},
            {"wall_shield", pit},
            {"portal_wall_pack_forest", portal},
            {"portal_wall_community", portal},
            {"hole", linker},
            {"plate_metal", linker},
            {"plate_wood", linker},
            {"lever_metal", linker},
            {"lever_wood", linker},
            {"crate_wood", crate},
            {"crate_stone", crate},
            {"crate_metal", crate},
            {"crate_tnt", crate},
            {"bomb", {{FreezeToggle}}},
            {"engine", {{Speed, ToggleEngine, Link}, 2}},
        };
    }();
    return Kinds;
}

TEST_F(KindsTest, EachKindHasItsOptionsAndDefaults) {
    Draw({"."});
    // Runs through the names of the item manager instead of the table. A kind that isn't in the
    // table is thus tested too, and fails if it offers anything besides Variant.
    for (const std::string& name : LocalBuilderItemManager::EntityNames()) {
        const auto found = KindByName().find(name);
        Kind expected = found == KindByName().end() ? Kind() : found->second;
        // Variant depends on whether the kind belongs to a family, so it is added here and not
        // repeated in the table.
        if (LocalBuilderItemManager::GetFamilyBuilderGroup(name))
            expected.options.push_back(Variant);
        // The rules return options in the order of the enum, while the table lists them in any
        // order.
        std::ranges::sort(expected.options);

        const TileObjectPtr object = New(name);
        KindRules::ApplyTileObjectDefaults(*level, *object);
        EXPECT_EQ(KindRules::Options(*level, *object), expected.options) << name;
        EXPECT_EQ(object->speed, expected.speed) << name;
        EXPECT_EQ(object->StartFeatureMask(), expected.startsOff ? Off : 0) << name;
    }
}

TEST_F(KindsTest, MovementCanBeToggledOnceThereIsAPath) {
    Draw({"s.."}, {{'s', "saw_wood"}});
    // Compared with the table, a path adds ToggleMovement to the saw, and both ToggleMovement and
    // Link to the ground.
    definition->TileAtCoordinate({1, 0})->GroundObject()->positionalMovement = Way(0, 1);
    Object("s")->positionalMovement = Way(1, 0);
    EXPECT_EQ(KindRules::Options(*level, *Object("s")), (Options{PositionalMovement, ToggleMovement, Variant}));
    EXPECT_EQ(KindRules::Options(*level, *definition->TileAtCoordinate({1, 0})->GroundObject()),
              (Options{PositionalMovement, ToggleMovement, Link, FreezeGroundToggle, Variant, Music}));
}

TEST_F(KindsTest, ObjectsCanOnlyBePlacedWhereTheyFit) {
    //     0123456789 are the x coordinates of these objects:
    Draw({"#hsup.r.S "}, {{'h', "hole"},
                          {'s', "spikes_metal"},
                          {'u', "spikes_metal"},
                          {'p', "piston"},
                          {'r', "saw_rotating_wood"},
                          {'S', "wall_shield"}});
    // Retracts only the spikes on cell 2. Those on cell 3 stay raised, so the same wall can be
    // tried on both.
    Object("s")->startFeatureMask = Off;
    // The piston on cell 4 and the saw on cell 6 both face east, so they also take up cells 5 and
    // 7. Walls and holes are refused there although the cells look free.
    Object("p")->SetStartDirection(Direction::East);
    Object("r")->SetStartDirection(Direction::East);

    const struct {
        const char* name;
        int x;
        bool isValid;
        // Belongs to the object that is being placed, not to the one already on the cell.
        uint32_t startFeatures = 0;
    } cases[] = {
        {"wall_wood", 0, true},             // replaces the other wall
        {"gold", 1, false},                 // the gold would fall into the hole
        {"wall_shield", 1, true},           // the shield hangs above the hole
        {"plate_wood", 1, true},            // replaces the hole
        {"wall_wood", 2, true},             // a wall can stand on retracted spikes
        {"wall_wood", 3, false},            // a wall can't stand on raised spikes
        {"gold", 3, true},                  //
        {"spikes_wood", 0, false},          // the raised spikes would be in the wall
        {"spikes_wood", 0, true, Off},      //
        {"wall_wood", 5, false},            // the paddle of the extended piston is on this cell
        {"gold", 5, true},                  //
        {"wall_wood", 7, false},            // the blade of the saw on cell 6 is on this cell
        {"hole", 7, false},                 //
        {"hole", 0, false},                 // players couldn't enter the hole through the wall
        {"hole", 8, true},                  //
        {"portal_ground", 0, false},        //
        {"portal_wall_community", 0, true}, //
        {"gold", 9, true},                  // ground is added below the gold
        {"gold", 10, false},                // cell 10 is outside the grid
    };
    for (const auto& [name, x, isValid, startFeatures] : cases)
        EXPECT_EQ(IsValid(name, {x, 0}, startFeatures), isValid) << name << " on " << x;
}

TEST_F(KindsTest, ObjectsThatReachForwardTurnToAFreeSide) {
    // The piston is enclosed by walls on three sides, and only the east is free.
    Draw({" # ", //
          "#p.", //
          " # "},
         {{'p', "piston"}});
    const TileObjectPtr piston = Object("p");
    piston->SetStartDirection(Direction::East);
    EXPECT_EQ(KindRules::NextPossibleRotationDirection(*level, *piston), std::nullopt); // no other direction is free
    // A retracted piston doesn't reach into the next cell, so walls no longer limit it and it
    // turns to the next direction after east.
    piston->startFeatureMask = Off;
    EXPECT_EQ(KindRules::NextPossibleRotationDirection(*level, *piston), Direction::South);

    piston->SetStartDirection(Direction::South);
    // The piston now faces a wall. Switching it on would extend it into that wall, but its engine
    // can be toggled because this doesn't extend it.
    EXPECT_FALSE(KindRules::MayToggle(*level, *piston, StartFeature::OffState));
    EXPECT_TRUE(KindRules::MayToggle(*level, *piston, StartFeature::EngineOffState));

    const TileObjectPtr saw = New("saw_rotating_wood");
    saw->SetStartDirection(Direction::South);
    // Frees the middle cell for the saw, which then has the same three walls around it.
    definition->Remove(*piston);
    // While a new saw is carried over the cell, its blade turns from the blocked south to the free
    // east.
    KindRules::HoldOver(*level, *saw, {1, 1}, Direction::South);
    EXPECT_EQ(saw->StartDirection(), Direction::East);
    // The saw now counts as standing on this cell. The same call as before then keeps the
    // direction that was asked for, even if the saw doesn't fit that way.
    saw->startCoordinate = {1, 1};
    KindRules::HoldOver(*level, *saw, {1, 1}, Direction::South); // the player turns the saw towards the wall
    EXPECT_FALSE(KindRules::IsValidPlacement(*level, *saw, {1, 1}));
}

TEST_F(KindsTest, TheRabbitCannotStartOnIce) {
    // Both cells have an ice pit that is switched on, and the rabbit stands on the first. The ids
    // belong to the pits, as the first object named for each letter.
    Draw({"if."}, {{'i', "element_pit_ice rabbit"}, {'f', "element_pit_ice"}});
    EXPECT_FALSE(IsValid("rabbit", {1, 0}));
    EXPECT_FALSE(IsValid("element_pit_ice", {0, 0}));
    // A pit that starts switched off is no ice yet, so it may lie under the rabbit.
    EXPECT_TRUE(IsValid("element_pit_ice", {0, 0}, Off));
    EXPECT_TRUE(IsValid("goat", {1, 0}));

    for (const char* id : {"i", "f"})
        Object(id)->startFeatureMask = Off;
    EXPECT_TRUE(IsValid("rabbit", {1, 0}));
    // Switching the pit on would put the rabbit on ice. The other pit has no rabbit and can be
    // toggled.
    EXPECT_FALSE(KindRules::MayToggle(*level, *Object("i"), StartFeature::OffState));
    EXPECT_TRUE(KindRules::MayToggle(*level, *Object("f"), StartFeature::OffState));

    Draw({"f"}, {{'f', "element_pit_fire rabbit"}});
    // The operation leaves the object as it is when the new kind isn't allowed there. The change
    // to the charm pit below shows that the rabbit blocks only the ice.
    ChangeKindOperation(*Object("f"), "element_pit_ice").Apply(*level);
    EXPECT_EQ(Object("f")->name, "element_pit_fire");
    ChangeKindOperation(*Object("f"), "element_pit_charm").Apply(*level);
    EXPECT_EQ(Object("f")->name, "element_pit_charm");
}

TEST_F(KindsTest, ClicksRotateInTheObjectsOwnDirection) {
    Draw({"t.g"}, {{'t', "turret_metal_arrow"}, {'g', "goat"}});
    const TileObjectPtr turret = Object("t");
    turret->SetStartDirection(Direction::North);
    EXPECT_EQ(KindRules::NextPossibleRotationDirection(*level, *turret), Direction::East);
    // This movement turns the other way, so a click leads from north to west instead of east.
    turret->rotationalMovement = RotationalMovement{{1}, false};
    EXPECT_EQ(KindRules::NextPossibleRotationDirection(*level, *turret), Direction::West);
    // Goats don't have the option to rotate, so there is no next direction.
    EXPECT_EQ(KindRules::NextPossibleRotationDirection(*level, *Object("g")), std::nullopt);
}

TEST_F(KindsTest, SpikesDontRiseUnderAWall) {
    Draw({"su"}, {{'s', "spikes_metal wall_wood"}, {'u', "spikes_metal gold"}});
    // The spikes have to be retracted first, so that toggling OffState means raising them. The
    // wall on the first spikes prevents that, while the gold on the others doesn't.
    for (const char* id : {"s", "u"})
        Object(id)->startFeatureMask = Off;
    EXPECT_FALSE(KindRules::MayToggle(*level, *Object("s"), StartFeature::OffState));
    EXPECT_TRUE(KindRules::MayToggle(*level, *Object("u"), StartFeature::OffState));
}

TEST_F(KindsTest, SwitchesAndHolesOnlyLinkToSuitableObjects) {
    Draw({"lhksw#."}, {{'l', "lever_wood"}, {'h', "hole"}, {'k', "hole"}, {'s', "spikes_metal"}, {'w', "saw_wood"}});
    // The path gives the saw something that a lever can switch.
    Object("w")->positionalMovement = Way(1, 0);
    EXPECT_EQ(Linkable("l"), (std::vector<std::string>{"s", "w"})); // the wall has nothing to switch
    EXPECT_EQ(Linkable("h"), std::vector<std::string>{"k"});
    // Links start at the switch: the lever can link to the spikes, but the spikes can't link to
    // the lever.
    EXPECT_EQ(Linkable("s"), std::vector<std::string>{});

    // A lever is incomplete until it is linked to something. Spikes never miss a link, since they
    // work without one.
    EXPECT_TRUE(KindRules::MissesLink(*level, *Object("l")));
    definition->SetLinkedObjectIds(Object("l"), {"s"});
    EXPECT_FALSE(KindRules::MissesLink(*level, *Object("l")));
    EXPECT_FALSE(KindRules::MissesLink(*level, *Object("s")));
}

TEST_F(KindsTest, CratesHoldNoCrates) {
    Draw({"."});
    // The lists are compared without sorting, so the order of the contents counts as well.
    const std::vector<std::string> contents = {"gold", "key_metal", "potion_land", "crown_normal",
                                               "bomb", "goat",      "snowman",     "skeleton"};
    EXPECT_EQ(KindRules::Containables(*level, *New("crate_wood")), contents);

    std::vector<std::string> harmless = contents;
    // Crates of TNT take the same contents except for the bomb.
    std::erase(harmless, "bomb");
    EXPECT_EQ(KindRules::Containables(*level, *New("crate_tnt")), harmless);

    level->isKingdomLevel = true;
    // Levels of a kingdom allow three more contents. Only their number is checked here.
    EXPECT_EQ(KindRules::Containables(*level, *New("crate_wood")).size(), contents.size() + 3);
}

} // namespace
} // namespace warren
