// Builds all levels that ship with the game once more, using only tools and editors, as a player would. This proves
// that players can build everything in them.

#include "BuilderTest.h"

#include "builder/editors/ChoiceEditors.h"
#include "builder/editors/LinkedObjectsEditor.h"
#include "builder/editors/PositionalMovementEditor.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/options/ObjectOptions.h"
#include "builder/tools/MoveAndEditTool.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"

#include <algorithm>

namespace warren {
namespace {

// The parameter is the resource name of one level. `model` is the plan to follow, while the edited
// level starts empty and is filled through the tools. Until TakeIds has run, the two share no ids
// for their objects, so Built finds the counterpart of an object by cell, name and layer.
struct RebuildTest : BuilderTest, testing::WithParamInterface<std::string> {
    std::shared_ptr<Level> original;
    std::shared_ptr<LevelDefinition> model;

    void SetUp() override {
        Result<Level> read = ReadRecord<Level>(*Resources::PathOf(GetParam()));
        ASSERT_TRUE(read) << read.Error();
        original = std::make_shared<Level>(std::move(*read));
        auto loaded = original->LoadLevelDefinition();
        ASSERT_TRUE(loaded) << loaded.Error();
        model = std::move(*loaded);

        // The new level takes over theme, grid size and kingdom flag, but no tiles. The grid size
        // has to match, or cells of the original could lie outside the new grid.
        const auto empty = std::make_shared<Level>();
        empty->theme = original->theme;
        empty->gridSize = original->gridSize;
        empty->isKingdom = original->isKingdom;
        empty->StoreLevelDefinition(LevelDefinition(original->gridSize, original->theme));
        Open(empty);
        // Set whatever `isKingdom` says, so that the builder isn't limited to what community
        // levels may contain.
        manager->GetEditedLevel().isKingdomLevel = true;
    }

    // -- Actions of the player

    static BuilderPointer At(Coordinate cell) {
        BuilderPointer pointer;
        pointer.isTouch = true;
        pointer.cell = cell;
        // Points at the middle of the cell: cell (2, 3) becomes (2.5, 3.5), which is clear of the
        // borders to its neighbours.
        pointer.world = cell.ToVector2() + Vector2{0.5f, 0.5f};
        return pointer;
    }
    static void Click(BuilderTool& tool, Coordinate cell) {
        tool.Hover(At(cell));
        tool.Press(At(cell));
        tool.Release(At(cell));
        tool.Click(At(cell));
    }

    // The hand is turned before the click, so the object is placed with its start direction. Turn
    // compares the direction once more when Configure runs.
    void Put(const TileObject& object) {
        MoveAndEditTool hand(*manager);
        hand.TakeNew(object.name);
        hand.Hover(At(object.startCoordinate));
        hand.Rotate(object.StartDirection());
        Click(hand, object.startCoordinate);
    }

    // Clicks an option of the rebuilt object until it shows the same as in the original level.
    void Turn(const TileObject& object, TileObjectOption option) {
        // Ends the loop if an option never reaches the wanted state. Such a difference then shows
        // up when the test compares the objects.
        constexpr int MostClicks = 4;
        // An option that isn't offered is shown as a default ObjectOption. If neither level offers
        // it, both sides are equal and nothing is clicked.
        const auto shown = [option](const EditedLevel& level, const TileObject& of) {
            const auto options = ObjectOptions::Of(level, of);
            const auto found = std::ranges::find(options, option, &ObjectOption::type);
            return found == options.end() ? ObjectOption() : *found;
        };
        // ObjectOptions needs an EditedLevel, so the original definition gets one too. It borrows
        // the templates and the random source of the level that is being rebuilt.
        EditedLevel asModel{*model, manager->GetEditedLevel().templates, manager->GetEditedLevel().random, true};
        const ObjectOption wanted = shown(asModel, object);
        for (int click = 0; click < MostClicks; ++click) {
            // Looked up anew for each click, so that the comparison sees the result of the last
            // operation.
            const TileObjectPtr built = Built(object);
            const ObjectOption is = shown(manager->GetEditedLevel(), *built);
            // A rotation is judged by the direction itself, because the on and mirrored flags
            // don't tell which way the object faces.
            const bool isRight = option == TileObjectOption::Rotate
                                     ? built->StartDirection() == object.StartDirection()
                                     : is.isOn == wanted.isOn && is.isMirrored == wanted.isMirrored;
            auto operation = isRight ? nullptr : ObjectOptions::Choose(manager->GetEditedLevel(), *built, option);
            // Null means either that the option is already right or that choosing it would do
            // nothing. Both end the clicks.
            if (!operation)
                return;
            manager->Do(std::move(operation));
        }
    }

    // Clicks the end cell first and then chooses the speed, which belongs to the path made by that
    // click. An object that already has a path in the rebuilt level is skipped.
    void SetWay(const TileObject& object) {
        const PositionalMovement* movement = model->GetPositionalMovement(object);
        if (!movement || HasWay(object))
            return;
        PositionalMovementEditor editor(*manager, Built(object)->id);
        Click(editor, movement->EndCoordinate(object.startCoordinate));
        editor.ChooseSpeed(movement->Speed());
    }
    bool HasWay(const TileObject& object) { return Definition().HasPositionalMovement(*Built(object)); }

    // Translates each linked id of the original into the rebuilt object at the same place. This
    // needs all objects to be placed already, because the results of Built are used without a
    // check for null.
    void Link(const TileObject& object) {
        LinkedObjectsEditor editor(*manager, Built(object)->id);
        for (const std::string& id : model->LinkedTileObjectIds(object)) {
            const TileObjectPtr other = Built(*model->TileObjectWithId(id, false));
            // Read again in each round, since the click for the previous id changes the links.
            // Links that exist already are left alone, because another click on them could remove
            // them.
            const std::vector<std::string> linked = Definition().LinkedTileObjectIds(*Built(object));
            if (std::ranges::find(linked, other->id) != linked.end())
                continue;
            Click(editor, other->startCoordinate);
            // The click names only a cell. If that leaves a choice open, the id selects the exact
            // object.
            if (editor.ChoiceCell()) {
                editor.ToggleLink(other->id);
                Click(editor, other->startCoordinate);
            }
        }
    }

    void Configure(const TileObject& object) {
        const std::string id = Built(object)->id;
        for (const TileObjectOption option : {TileObjectOption::Speed, TileObjectOption::RotationSpeed}) {
            // Objects without a rotational movement get 0 here, and the check below then leaves
            // their rotation speed alone.
            const int32_t speed = option == TileObjectOption::Speed
                                      ? object.Speed()
                                      : (object.rotationalMovement ? object.rotationalMovement->Speed() : 0);
            if (speed > 0)
                SpeedEditor(*manager, id, option).Choose(speed);
        }
        if (const ContainedTileObject* contained = object.GetContainedObject())
            ContentsEditor(*manager, id).Choose(contained->name);
        if (object.musicNote)
            NoteEditor(*manager, id).Toggle(*object.musicNote);
        SetWay(object);
        for (const TileObjectOption option :
             {TileObjectOption::Rotate, TileObjectOption::RotationDirection, TileObjectOption::ToggleMovement,
              TileObjectOption::ToggleEngine, TileObjectOption::Toggle, TileObjectOption::FreezeToggle,
              TileObjectOption::CharmToggle})
            Turn(object, option);
    }

    // -- Checking the result

    // Returns the rebuilt object that corresponds to an object of the original level. Null if it's missing.
    TileObjectPtr Built(const TileObject& object) {
        const auto& tile = Definition().TileAtCoordinate(object.startCoordinate);
        if (!tile)
            return nullptr;
        // Ids are of no use here, as the rebuilt objects have random ones at first. If several
        // objects in the cell share name and layer, the first one is returned.
        const auto found = std::ranges::find_if(tile->objects, [&](const TileObjectPtr& other) {
            return other->name == object.name && other->layer == object.layer;
        });
        return found == tile->objects.end() ? nullptr : *found;
    }

    // Gives the rebuilt objects, which have random ids, the ids of the original ones. Afterwards, both levels must be
    // identical.
    void TakeIds() {
        for (const auto& [object, container] : model->TileObjects(false)) {
            const TileObjectPtr built = Built(*object);
            ASSERT_TRUE(built) << object->ToString();
            // The contained object has an id of its own. It is changed in a copy, which is then
            // stored through the definition, before the id of the container changes.
            if (object->containedObject && built->containedObject) {
                ContainedTileObject contained = *built->containedObject;
                contained.id = object->containedObject->id;
                Definition().SetContainedObject(built, contained);
            }
            manager->Do(std::make_unique<SetIdOperation>(*built, object->id));
        }
    }

    // Plays the rebuilt level with the moves that won the original. Each state must be the same as in the original.
    void PlayAsTheOriginal() {
        // A copy of the original level gets the rebuilt definition, so `original` stays unchanged
        // and keeps the replay that is played here. The level must have a validation with a
        // replay.
        const auto level = std::make_shared<Level>(*original);
        level->StoreLevelDefinition(Definition());
        const Replay* replay = original->validation->replay->GetReplay();
        Scene playScene;
        LevelGame play{playScene};
        // Set before loading, so that the comparison of states and its failure handler are in
        // place from the first tick.
        play.Manager().replayModule.checksStates = true;
        play.Manager().replayModule.onFail.AddForever([](const std::string& message) { ADD_FAILURE() << message; });
        ASSERT_FALSE(play.Load(level, {.replay = replay}));
        const ZBPGameState& state = *play.Manager().gameState;
        // The last tick of the replay is a second limit. Without it, a rebuilt level that never
        // ends its round would keep the loop running.
        while (!state.HasEnded() && play.Environment().gameplayTick <= replay->LastGameplayTick())
            play.Tick();
        EXPECT_EQ(state.roundResult.endResult, EndResult::Win);
        EXPECT_EQ(state.goldIndexesFoundThisRound.size(), 3u);
    }
};

TEST_P(RebuildTest, AShippedLevelCanBeRebuilt) {
    std::vector<TileObjectPtr> objects;
    for (const auto& [object, container] : model->TileObjects(false))
        objects.push_back(object);
    // Lower layers come first, so that ground is there before the things that stand on it. Within
    // a layer, the stable sort keeps the order of the definition.
    std::ranges::stable_sort(objects, {}, &TileObject::layer);
    for (const TileObjectPtr& object : objects) {
        // One click can place more than the object in hand, such as a hole with its partner.
        // Without this check, such objects would be placed a second time.
        if (!Built(*object))
            Put(*object);
    }
    // Configure and Link rely on every object being there, so a missing one has to stop the test
    // here.
    for (const TileObjectPtr& object : objects)
        ASSERT_TRUE(Built(*object)) << object->ToString();
    for (const TileObjectPtr& object : objects)
        Configure(*object);
    // Links come last, because both ends must exist.
    for (const TileObjectPtr& object : objects)
        Link(*object);
    // Must run before the comparison below, which looks up the rebuilt objects by their original
    // ids.
    TakeIds();
    EXPECT_FALSE(manager->FinalizeLevelDefinition()) << "the rebuilt level must be valid";
    PlayAsTheOriginal();
    for (const TileObjectPtr& object : objects) {
        const TileObjectPtr built = Definition().TileObjectWithId(object->id, false);
        ASSERT_TRUE(built) << object->ToString();
        if (!object->speed)
            built->speed.reset(); // no speed means the default one, so both levels are the same
        EXPECT_EQ(ToJson(*built), ToJson(*object));
    }
    // The loop above visits only objects of the original. Comparing the counts also finds surplus
    // objects in the rebuilt level.
    EXPECT_EQ(Definition().ObjectCountByName(), model->ObjectCountByName());
}

// In this level, a piston starts with its paddle in a crate, which no tool allows.
constexpr std::string_view Unbuildable = "levels/push_comes_to_shove.json";

// The excluded name must be spelled exactly as Resources::List returns it, with folder and
// extension, or nothing is erased.
std::vector<std::string> AllLevels() {
    std::vector<std::string> names = Resources::List("levels", ".json");
    std::erase(names, Unbuildable);
    return names;
}

INSTANTIATE_TEST_SUITE_P(Levels, RebuildTest, testing::ValuesIn(AllLevels()));

} // namespace
} // namespace warren
