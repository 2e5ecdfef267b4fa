/*
 * Tests the editors that change one object's path, links, contents or note. Draw opens a level
 * drawn as text, in which the symbols serve as object ids. A test then sends clicks, drags or
 * choices to an editor and checks the definition, and often the undo steps, since the editors make
 * their changes through the shared manager. Other tests check that operations on grounds and holes
 * leave consistent links.
 */
#include "builder/BuilderTest.h"

#include "builder/editors/ChoiceEditors.h"
#include "builder/editors/LinkedObjectsEditor.h"
#include "builder/editors/PositionalMovementEditor.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MoveObjectOperation.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/TileOperations.h"
#include "builder/tools/BuilderMarks.h"
#include "level/LevelDrawing.h"

#include <functional>
#include <map>

namespace warren {
namespace {

struct EditorsTest : BuilderTest {
    // The first object of a symbol gets the symbol as its id, and a second one on the same cell
    // gets a number too: "spikes_metal wall_shield" under "s" gives "s" and "s2". The drawn level
    // is stored and loaded again by Open, and the grid size has to be copied separately.
    void Draw(const std::vector<std::string>& rows, const std::map<std::string, std::string>& legend) {
        OrderedMap<std::string> names;
        for (const auto& [symbol, name] : legend)
            names[symbol] = name;
        const auto level = std::make_shared<Level>();
        const std::shared_ptr<LevelDefinition> drawn = DrawLevel(rows, names);
        level->gridSize = drawn->gridSize;
        level->StoreLevelDefinition(*drawn);
        Open(level);
    }

    TileObjectPtr Object(std::string_view id) { return Definition().TileObjectWithId(id, true); }

    static BuilderPointer At(int x, int y) {
        BuilderPointer pointer;
        pointer.cell = {x, y};
        return pointer;
    }

    // Sends a whole gesture to the tool, in the order press, drag, release. The way must not be
    // empty, because its first and last pointers are used.
    static void Drag(BuilderTool& tool, const std::vector<BuilderPointer>& way) {
        tool.Press(way.front());
        tool.BeginDrag(way.front());
        for (const BuilderPointer& pointer : way)
            tool.Drag(pointer);
        tool.Release(way.back());
        tool.EndDrag(way.back());
    }

    static std::string Names(const std::vector<std::string>& names) {
        std::string all;
        // A space follows the last name too, so the expected texts end with one.
        for (const std::string& name : names)
            all += name + " ";
        return all;
    }
};

TEST_F(EditorsTest, PathFollowsThePointerAlongRowOrColumn) {
    Draw({".....", ".s...", "....."}, {{"s", "saw_wood"}});
    PositionalMovementEditor editor(*manager, "s");
    EXPECT_FALSE(editor.WantsDrag(At(0, 0))) << "a drag beside the path must pan the view";
    Drag(editor, {At(1, 1), At(2, 1), At(3, 1), At(3, 2)}); // the path can't reach the last cell, in another row
    // The path is relative to the saw: from (1, 1) to (3, 1) it is (2, 0).
    EXPECT_EQ(Object("s")->positionalMovement, PositionalMovement(Coordinate(2, 0)));

    // The path ends on this cell, so the click opens the choice of speed instead of moving the
    // end.
    editor.Click(At(3, 1));
    EXPECT_TRUE(editor.IsEditingSpeed());
    editor.ChooseSpeed(3);
    // The path now leads from (1, 1) to (1, 2), which is (0, 1), and keeps the speed chosen for
    // the old end.
    editor.Click(At(1, 2));
    EXPECT_EQ(editor.GetEnd()->speed, 3);
    EXPECT_EQ(Object("s")->positionalMovement->vector, Coordinate(0, 1));

    editor.BeginDrag(At(1, 0));
    EXPECT_EQ(editor.GetEnd()->cell, Coordinate(1, 0));
    // During the drag, the new end is known only to the editor. After Cancel, the EndDrag that
    // still follows must not store it.
    editor.Cancel();
    editor.EndDrag(At(1, 0));
    EXPECT_EQ(Object("s")->positionalMovement->vector, Coordinate(0, 1));

    editor.Click(At(1, 1)); // a click on the saw's own cell removes the path
    EXPECT_FALSE(Object("s")->positionalMovement);
    EXPECT_TRUE(editor.IsEditing());
    editor.Click(At(0, 0));
    EXPECT_FALSE(editor.IsEditing());

    // The four steps are the first path, its speed, the new end and the removal. The cancelled
    // drag must not have added one.
    for (int step = 0; step < 4; ++step)
        manager->Undo();
    EXPECT_FALSE(manager->CanUndo());
}

TEST_F(EditorsTest, PathOfAGroupStaysWithinTheGrid) {
    Draw({"gh   "}, {{"g", "~ground"}, {"h", "~ground"}});
    Random random(1);
    Definition().LinkGroundIds(std::vector<std::string>{"h"}, "g", PositionalMovement(Coordinate(1, 0)), random);
    PositionalMovementEditor editor(*manager, "g");
    editor.Click(At(3, 0));
    // The ground h moves along with g: g goes from 0 to 3 and h from 1 to 4, the last column of
    // the grid.
    EXPECT_EQ(Definition().GetPositionalMovement(*Object("h"))->vector, Coordinate(3, 0));
    editor.Click(At(4, 0)); // not allowed, because the other ground of the group would leave the grid
    EXPECT_FALSE(editor.IsEditing());

    BuilderMarks marks;
    editor.Draw(marks);
    // The end of g can lie in columns 0 to 3, because h is always one column further right.
    EXPECT_EQ(marks.reachableCells.size(), 4u);
    ASSERT_EQ(marks.paths.size(), 2u);
    // The second path is that of h. It ends in the middle of cell (4, 0), hence the halves.
    EXPECT_EQ(marks.paths[1].to, Vector2(4.5f, 0.5f));
}

TEST_F(EditorsTest, LinksAreToggledByClicks) {
    Draw({"lpsw#"}, {{"l", "lever_wood"}, {"p", "piston"}, {"s", "spikes_metal wall_shield"}, {"w", "saw_wood"}});
    LinkedObjectsEditor editor(*manager, "l");
    editor.Click(At(1, 0));
    EXPECT_EQ(Object("l")->linkedObjectIds, std::vector<std::string>{"p"});

    editor.Click(At(2, 0));
    // Two objects lie on this cell, so the click links neither and offers a choice.
    ASSERT_EQ(editor.Choices().size(), 2u);
    editor.ToggleLink(editor.Choices()[1].objectId);
    EXPECT_TRUE(editor.Choices()[1].isLinked);
    EXPECT_FALSE(editor.Choices()[0].isLinked);
    editor.Click(At(1, 0)); // only closes the choice of objects
    EXPECT_FALSE(editor.ChoiceCell());
    EXPECT_EQ(Object("l")->linkedObjectIds.size(), 2u);

    // With the choice closed, a click on the linked piston removes its link, and only "s2" is
    // left.
    editor.Click(At(1, 0));
    EXPECT_EQ(Object("l")->linkedObjectIds, std::vector<std::string>{"s2"});
    BuilderMarks marks;
    editor.Draw(marks);
    // The marks show the lever and what it could be linked to, linked or not. The saw is missing
    // because it has no path.
    EXPECT_EQ(marks.highlightedIds, (std::set<std::string, std::less<>>{"l", "p", "s", "s2"}));
    EXPECT_EQ(marks.linkedIds, (std::set<std::string, std::less<>>{"s2"}));

    editor.Click(At(3, 0)); // a saw without a path can't be switched
    EXPECT_FALSE(editor.IsEditing());
}

TEST_F(EditorsTest, HolesThatLoseTheirPartnersBecomeAPair) {
    Draw({"abcd"}, {{"a", "hole"}, {"b", "hole"}, {"c", "hole"}, {"d", "hole"}});
    LinkedObjectsEditor(*manager, "a").ToggleLink("b");
    LinkedObjectsEditor(*manager, "c").ToggleLink("d");
    LinkedObjectsEditor editor(*manager, "a");
    // The holes a and c leave their partners b and d, which would then lead nowhere. They are
    // linked to each other, so there are still two pairs.
    editor.ToggleLink("c");
    EXPECT_EQ(Object("a")->linkedObjectIds, std::vector<std::string>{"c"});
    EXPECT_EQ(Object("b")->linkedObjectIds, std::vector<std::string>{"d"});
    EXPECT_EQ(Definition().LinkedHoleIdPairs().size(), 2u);

    const std::string before = Definition().ToJson();
    editor.ToggleLink("c"); // changes nothing, because the two holes are already linked
    EXPECT_EQ(Definition().ToJson(), before);
    // One Undo takes back the whole exchange, so the toggle without effect can't have left a step
    // of its own.
    manager->Undo();
    EXPECT_EQ(Object("a")->linkedObjectIds, std::vector<std::string>{"b"});
}

TEST_F(EditorsTest, GroundsJoinAndLeaveAGroup) {
    Draw({"gh. "}, {{"g", "~ground"}, {"h", "~ground"}});
    Definition().TileObjectWithId("g", false)->positionalMovement = PositionalMovement(Coordinate(0, 0), {1, 0});
    LinkedObjectsEditor editor(*manager, "g");
    editor.Click(At(1, 0));
    EXPECT_EQ(Definition().LinkedTileObjectIds(*Object("g")), std::vector<std::string>{"h"});
    editor.Click(At(1, 0));
    // A single ground is no group, so the group ends when h leaves, but g keeps its movement.
    EXPECT_FALSE(Definition().GetLinkedGroundGroup("g"));
    EXPECT_TRUE(Definition().HasPositionalMovement(*Object("g")));
}

// With two links, a lever would switch the block twice.
TEST_F(EditorsTest, JoinedGroundsKeepOneLinkToTheirLever) {
    Draw({"l.gh"}, {{"l", "lever_metal"}, {"g", "~ground"}, {"h", "~ground"}});
    // Both grounds get a path and a link while they are still separate. Only joining them makes
    // one of the links superfluous.
    for (const char* id : {"g", "h"}) {
        manager->Do(MovementOperations::SetMovement(*Object(id), PositionalMovement({-1, 0})));
        LinkedObjectsEditor(*manager, "l").ToggleLink(id);
    }
    ASSERT_EQ(Object("l")->linkedObjectIds, (std::vector<std::string>{"g", "h"}));
    LinkedObjectsEditor(*manager, "g").ToggleLink("h");
    EXPECT_EQ(Object("l")->linkedObjectIds, std::vector<std::string>{"g"});
    manager->Undo();
    EXPECT_EQ(Object("l")->linkedObjectIds.size(), 2u);

    // In older levels, a lever can have links to two grounds of a block. Saving removes one of them.
    manager->Redo();
    // The operation stores the links as given, even two to one block. It is
    // FinalizeLevelDefinition that removes the surplus one.
    manager->Do(std::make_unique<SetLinkedObjectIdsOperation>(*Object("l"), std::vector<std::string>{"g", "h"}));
    (void)manager->FinalizeLevelDefinition();
    EXPECT_EQ(Object("l")->linkedObjectIds, std::vector<std::string>{"g"});
}

// In whatever way the linked ground is removed, the rest of the block stays linked to the lever.
TEST_F(EditorsTest, RemovingAGroundKeepsTheLinkOfItsBlock) {
    // Each way makes the ground g leave the block. The functions look up their objects and the
    // manager when they are called, because Draw replaces both for every row.
    const std::map<std::string, std::function<void()>> ways = {
        {"taken out", [this] { LinkedObjectsEditor(*manager, "h").ToggleLink("g"); }},
        {"erased", [this] { Erase("g"); }},
        {"erased with its tile",
         [this] { manager->Do(std::make_unique<EraseTilesOperation>(std::vector{Coordinate(2, 0)})); }},
        {"replaced", [this] { Place("ground_breakable", {2, 0}); }},
        {"covered by another piece",
         [this] {
             // The copy of h is put on (2, 0), the cell of g, so g has to give way to it.
             const TileObjectPtr moved = Object("h")->Clone();
             moved->startCoordinate = {2, 0};
             manager->Do(std::make_unique<MoveObjectOperation>(*Object("h"), *moved));
         }},
        {"covered by tiles that move",
         [this] {
             // The same end by another operation: the objects of h's tile are moved to g's cell as
             // a whole tile.
             const Tile moved{{2, 0}, Definition().TileAtCoordinate({3, 0})->objects};
             manager->Do(std::make_unique<ReplaceTilesOperation>(std::vector{Coordinate(3, 0)}, std::vector{moved}));
         }},
    };
    for (const auto& [way, leave] : ways) {
        // In the first row only h remains, so there is no group any more. In the second, h and i
        // still form one. The link must pass on in both cases.
        for (const std::string& row : {"l.gh ", "l.ghi"}) {
            Draw({row}, {{"l", "lever_metal"}, {"g", "~ground"}, {"h", "~ground"}, {"i", "~ground"}});
            manager->Do(MovementOperations::SetMovement(*Object("g"), PositionalMovement({-1, 0})));
            for (const char* id : {"h", "i"}) {
                // The first row has no object i.
                if (Object(id))
                    LinkedObjectsEditor(*manager, "g").ToggleLink(id);
            }
            LinkedObjectsEditor(*manager, "l").ToggleLink("g");
            leave();
            const std::vector<std::string> linked = Object("l")->linkedObjectIds;
            ASSERT_EQ(linked.size(), 1u) << way << ": " << row;
            EXPECT_NE(linked[0], "g") << way;
            // A link to a ground without a path would leave the lever with nothing to switch, so
            // the path must have stayed with the rest of the block.
            EXPECT_TRUE(Definition().HasPositionalMovement(*Object(linked[0]))) << way;
        }
    }
}

TEST_F(EditorsTest, ContentsAreChosenByFamily) {
    Draw({"c"}, {{"c", "crate_wood"}});
    ContentsEditor editor(*manager, "c");
    EXPECT_EQ(Names(editor.Names()), "gold key_metal potion_land crown_normal bomb goat snowman skeleton ");
    editor.Choose("crown_normal");
    editor.Choose("crown_fire");
    // A family is shown by one name only. For the crowns that is now the chosen one, in the same
    // place as before.
    EXPECT_EQ(Names(editor.Names()), "gold key_metal potion_land crown_fire bomb goat snowman skeleton ");
    EXPECT_EQ(editor.FamilyNames().size(), 6u);
    EXPECT_FALSE(Object("c")->containedObject->id.empty());
    EXPECT_TRUE(editor.Features().empty());
    editor.Choose("goat");
    ASSERT_EQ(editor.Features().size(), 2u);
    editor.ToggleFeature(TileObjectOption::CharmToggle);
    // The mask equals this one value, so no other start feature may have been set along the way.
    EXPECT_EQ(Object("c")->containedObject->StartFeatureMask(), static_cast<uint32_t>(StartFeature::Charmed));
    EXPECT_TRUE(editor.Features()[1].isOn.value_or(false));
    // The two calls take back the charm and then the goat, so the crown_fire chosen before is
    // inside again. Remove is a step of its own, and the last Undo restores that crown.
    manager->Undo();
    manager->Undo();
    editor.Remove();
    EXPECT_EQ(editor.Selected(), "");
    manager->Undo();
    EXPECT_EQ(editor.Selected(), "crown_fire");
}

TEST_F(EditorsTest, NotesAreOnThreePages) {
    Draw({"g"}, {{"g", "~ground"}});
    NoteEditor editor(*manager, "g");
    // The pages form a ring: from the page that ends with B, PageRight below leads to the one that
    // begins with C.
    editor.PageLeft();
    EXPECT_EQ(editor.Notes().back().name, "B");
    editor.Toggle(9);
    EXPECT_EQ(Object("g")->musicNote, 9);
    // Twelve notes on three pages are four per page, so the last page holds 8 to 11 and note 9 is
    // at index 1.
    EXPECT_TRUE(editor.Notes()[1].isSelected);
    editor.PageRight();
    EXPECT_EQ(editor.Notes().front().name, "C");
    // Toggle takes the number of the note and not its place on the page, so it clears note 9
    // although another page is open.
    editor.Toggle(9);
    EXPECT_FALSE(Object("g")->musicNote);
}

// Levels from other sources may have two rabbits.
TEST_F(EditorsTest, MovingTwoRabbitsKeepsOnlyOne) {
    Draw({"ab  "}, {{"a", "rabbit"}, {"b", "rabbit"}});
    // Gives the rabbit that will be dropped a link to an id that no object has, which the
    // operation has to cope with.
    Definition().SetLinkedObjectIds(Object("a"), {"nothing"});
    std::vector<Tile> moved;
    // The tiles move two columns to the right, from (0, 0) and (1, 0) to (2, 0) and (3, 0).
    for (const int x : {0, 1})
        moved.push_back({{x + 2, 0}, Definition().TileAtCoordinate({x, 0})->objects});
    manager->Do(std::make_unique<ReplaceTilesOperation>(std::vector{Coordinate(0, 0), Coordinate(1, 0)}, moved));
    // The tile with b comes last in the list, and its rabbit is the one that stays.
    EXPECT_FALSE(Object("a"));
    EXPECT_TRUE(Object("b"));
}

} // namespace
} // namespace warren
