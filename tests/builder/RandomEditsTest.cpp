// Somebody builds without a plan. Whatever he does: undoing all of it gives the first level back, redoing all the last
// one, and at any time the entities are those of the level as if it had just been built.
//
//     WARREN_RANDOM_EDITS=1-1000x1000 build/sanitize/tests/builder_tests --gtest_filter='RandomEdits.*'
//
// makes a thousand edits with each of these seeds. A failure names the seed and the edits up to the one that failed.

#include "RandomHands.h"

#include "builder/BuilderManager.h"
#include "builder/editors/ChoiceEditors.h"
#include "builder/editors/LinkEditor.h"
#include "builder/editors/PathEditor.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/operations/TileOperations.h"
#include "builder/options/ObjectOptions.h"
#include "core/ListExtensions.h"
#include "core/Logger.h"
#include "engine/Console.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "level/LevelFactory.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <functional>
#include <span>

namespace warren {
namespace {

// Everything about the entities that an edit could get wrong.
std::map<std::string, std::string> Describe(const LevelEnvironment& environment) {
    std::map<std::string, std::string> entities;
    for (const LevelEntity* entity : environment.AllEntities()) {
        std::string& text = entities[entity->Id()];
        text += entity->entityName + " " + entity->StateDescription() + ToJson(*entity->tileObject);
        if (const GroundedComponent* grounded = entity->groundedComponent) {
            text += grounded->groundEntityToCenterTo ? " on " + grounded->groundEntityToCenterTo->Id() : " on nothing";
            text += grounded->isStuck ? " stuck" : "";
        }
        if (const GroundComponent* ground = entity->groundComponent) {
            text += ground->isGround ? " ground" : "";
            for (const LevelEntity* other : ground->GroundedEntities())
                text += " below " + other->Id();
        }
    }
    return entities;
}

class Builder {
public:
    Builder(int32_t seed, const std::vector<std::shared_ptr<Level>>& levels) : _random(seed) {
        Open(std::make_shared<Level>(*Any(levels)));
    }

    // A fault, or nothing. With `looksClosely` wrong entities are found at the first edit after which there are some.
    std::string Build(int editCount, bool looksClosely) {
        std::string fault;
        for (int i = 0; i < editCount && fault.empty(); ++i) {
            DoSomething();
            if (looksClosely)
                fault = CompareEntities();
            if (fault.empty() && i % 50 == 49)
                fault = FindFault();
        }
        return fault.empty() ? FindFault() : fault;
    }

    const std::vector<std::string>& Diary() const { return _diary; }

private:
    using Action = void (Builder::*)();

    template<class T> const T& Any(const std::vector<T>& items) {
        return items[static_cast<size_t>(_random.Next(static_cast<int32_t>(items.size())))];
    }
    bool Happens(int oneIn) { return _random.Next(oneIn) == 0; }
    int Between(int from, int to) { return from + _random.Next(to - from + 1); }

    LevelDefinition& Definition() { return *_context->definition; }

    Coordinate AnyCell() {
        // Mostly where something is already.
        if (!Happens(4) && !Definition().Tiles().empty())
            return Any(Definition().Tiles())->coordinate;
        return {Between(-1, Definition().gridSize.x), Between(-1, Definition().gridSize.y)};
    }
    TileObjectPtr AnyObject() {
        if (Definition().Tiles().empty())
            return std::make_shared<TileObject>("ground", "none");
        const auto& objects = Any(Definition().Tiles())->objects;
        return Any(objects);
    }
    std::optional<PositionalMovement> AnyMovement() {
        if (Happens(4))
            return {};
        PositionalMovement movement(Happens(2) ? Coordinate(Between(-5, 5), 0) : Coordinate(0, Between(-5, 5)));
        movement.speed = Between(0, 3);
        return movement;
    }

    void Open(std::shared_ptr<Level> level) {
        LeaveScene();
        _context = std::make_unique<BuilderContext>();
        _context->level = std::move(level);
        _context->definition = std::move(*_context->level->LoadLevelDefinition());
        _context->undo.onAddOperation.AddForever([this](UndoableOperation& step) {
            _diary.push_back("    step: " + step.Description());
            _states.resize(++_doneCount);
            _states.push_back(Fingerprint());
        });
        EnterScene();
        _states = {Fingerprint()};
        _doneCount = 0;
        _firstJson = Json();
    }

    void EnterScene() {
        LeaveScene();
        _manager.emplace(*_context, _game, _random.Next(1 << 30));
        _manager->BuildEntities();
        _hands.emplace(*_manager, _random, _names, _diary);
    }

    void LeaveScene() {
        _hands.reset();
        _manager.reset();
    }

    // A change of the theme is no step.
    template<class Function> auto WithoutTheme(Function function) {
        const Theme theme = std::exchange(Definition().theme, Theme::Forest);
        auto result = function();
        Definition().theme = theme;
        return result;
    }
    int32_t Fingerprint() {
        return WithoutTheme([this] { return Definition().GetHashCode(); });
    }
    std::string Json() {
        return WithoutTheme([this] { return Definition().ToJson(); });
    }

    // -- What somebody does

    void DoSomething() {
        static constexpr std::pair<int, Action> Actions[] = {
            {40, &Builder::DoOperation}, {12, &Builder::Drag},    {40, &Builder::UseHands}, {20, &Builder::UseCards},
            {5, &Builder::UseEraser},    {20, &Builder::UseMenu}, {8, &Builder::UndoSome},  {5, &Builder::RedoSome},
            {1, &Builder::ChangeTheme},  {1, &Builder::TryLevel}, {1, &Builder::Save},      {1, &Builder::Reload},
        };
        int total = 0;
        for (const auto& [weight, action] : Actions)
            total += weight;
        int chosen = _random.Next(total);
        for (const auto& [weight, action] : Actions) {
            chosen -= weight;
            if (chosen < 0) {
                (this->*action)();
                return;
            }
        }
    }

    std::unique_ptr<BuilderOperation> AnyOperation() {
        const TileObjectPtr object = AnyObject();
        switch (_random.Next(20)) {
        case 0:
        case 1:
        case 2:
        case 3:
        case 4:
            return Placing();
        case 5:
        case 6:
            return std::make_unique<EraseOperation>(*object);
        case 7:
            return std::make_unique<RotateOperation>(*object, 90.f * static_cast<float>(_random.Next(4)));
        case 8:
            return std::make_unique<SetSpeedOperation>(*object, _random.Next(4));
        case 9:
            return std::make_unique<SetStartFeatureMaskOperation>(*object, _random.Next(16));
        case 10:
            return MovementOperations::SetMovement(_manager->GetEditedLevel(), *object, AnyMovement());
        case 11:
            return std::make_unique<SetLinkedObjectIdsOperation>(
                *AnyOf(ObstacleType::Lever),
                Happens(3) ? std::vector<std::string>() : std::vector{AnyObject()->id, AnyObject()->id});
        case 12:
            return std::make_unique<LinkHolesOperation>(AnyOf(ObstacleType::Hole)->id, AnyOf(ObstacleType::Hole)->id);
        case 13:
            return std::make_unique<ToggleLinkedGroundIdsOperation>(*AnyGround(), AnyGround()->id, AnyMovement());
        case 14:
            return std::make_unique<SetContainedObjectOperation>(*object, AnyContent());
        case 15:
            return std::make_unique<SetIdOperation>(*AnyOf(ObstacleType::PortalGround),
                                                    Happens(5) ? object->id : "realm." + object->id);
        case 16:
            return MovingTiles();
        case 17:
            return std::make_unique<EraseUnlinkedHolesOperation>();
        case 18:
            return ToggledLink(*object);
        default:
            return std::make_unique<SetMusicNoteOperation>(
                *object, Happens(2) ? std::nullopt : std::optional<int32_t>(_random.Next(12)));
        }
    }

    std::unique_ptr<BuilderOperation> Placing() {
        static const std::vector<std::string> Linking = {"hole", "hole", "ground", "lever_wood",
                                                         "portal_ground_kingdom"};
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(Any(Happens(3) ? Linking : _names));
        object->startCoordinate = AnyCell();
        if (Happens(3))
            object->SetStartDirection(static_cast<Direction>(Between(1, 4)));
        if (Happens(4))
            object->positionalMovement = AnyMovement();
        return std::make_unique<PlaceOperation>(*object, Happens(5));
    }

    // Of a rectangle that somebody drags, perhaps beyond the edge.
    std::unique_ptr<BuilderOperation> MovingTiles() {
        const Coordinate from = AnyCell();
        const Coordinate way(Between(-3, 3), Between(-3, 3));
        std::vector<Coordinate> cells;
        std::vector<Tile> tiles;
        for (int i = Between(1, 9); i-- > 0;) {
            const Coordinate cell = from + Coordinate(i % 3, i / 3);
            cells.push_back(cell);
            if (const auto& tile = Definition().TileAtCoordinate(cell))
                tiles.push_back({cell + way, tile->objects});
        }
        if (Happens(4))
            return std::make_unique<PlaceTilesOperation>(tiles); // a copy
        return std::make_unique<ReplaceTilesOperation>(std::move(cells), tiles);
    }

    std::unique_ptr<BuilderOperation> ToggledLink(const TileObject& object) {
        const KindRule* rule = KindRules::LinkRule(_manager->GetEditedLevel(), object);
        GroupedBuilderOperation::Operations operations;
        for (int i = 0; i < 20 && rule && operations.empty(); ++i) {
            const TileObjectPtr other = AnyObject();
            if (rule->CanLink(_manager->GetEditedLevel(), object, *other))
                operations = rule->ToggleLink(_manager->GetEditedLevel(), object, *other);
        }
        return std::make_unique<GroupedBuilderOperation>(std::move(operations));
    }

    std::optional<ContainedTileObject> AnyContent() {
        if (Happens(3))
            return {};
        return ContainedTileObject{.id = TileObject::GenerateId(_random), .name = Any(_names), .startFeatureMask = {}};
    }
    // One that isn't there, when the level has none.
    TileObjectPtr AnyOf(ObstacleType type) {
        std::vector<TileObjectPtr> objects;
        for (const auto& [object, container] : Definition().TileObjects(false)) {
            if (object->IsObstacleType(type))
                objects.push_back(object);
        }
        return objects.empty() ? std::make_shared<TileObject>("none", "none") : Any(objects);
    }
    TileObjectPtr AnyGround() {
        for (int i = 0; i < 10; ++i) {
            if (const TileObjectPtr object = AnyObject(); object->IsGround())
                return object;
        }
        return AnyObject();
    }

    void DoOperation() {
        auto operation = AnyOperation();
        _diary.push_back(operation->Description());
        _manager->Do(std::move(operation));
    }

    void Drag() {
        _diary.push_back("drag");
        BuilderManager::Gesture gesture = _manager->Begin();
        for (int i = Between(0, 6); i > 0; --i) {
            const auto operation = AnyOperation();
            _diary.push_back("    " + operation->Description());
            gesture.Apply(*operation);
            if (Happens(5)) {
                _diary.push_back("    from the beginning");
                gesture.Restart();
            }
        }
        if (Happens(3)) {
            _diary.push_back("    in vain");
            gesture.Cancel();
        } else if (Happens(3)) {
            Undo();
        } else {
            gesture.Commit("drag");
        }
    }

    // -- With the pointer

    void UseHands() {
        for (int i = Between(1, 20); i > 0; --i)
            _hands->DoSomething();
    }
    void UseCards() {
        if (Happens(2)) {
            const std::string& name = Any(_names);
            _diary.push_back("take " + name);
            _hands->hand.TakeNew(name);
        }
        Point(_hands->hand);
        if (Happens(4))
            _hands->hand.Rotate(static_cast<Direction>(Between(1, 4)));
        if (Happens(3))
            _hands->hand.PutBack();
    }
    void UseEraser() { Point(_hands->eraser); }

    // One of the object's options, and the editor that it opens.
    void UseMenu() {
        if (Definition().Tiles().empty())
            return;
        const TileObjectPtr object = AnyObject();
        const auto options = ObjectOptions::Of(_manager->GetEditedLevel(), *object);
        const TileObjectOption option = Any(options).type;
        _diary.push_back("option " + std::to_string(static_cast<int>(option)) + " of " + object->ToString());
        if (auto operation = ObjectOptions::Choose(_manager->GetEditedLevel(), *object, option))
            _manager->Do(std::move(operation));
        else
            UseEditor(ObjectOptions::EditorOf(option), option, object->id);
    }

    void UseEditor(OptionEditor kind, TileObjectOption option, const std::string& id) {
        switch (kind) {
        case OptionEditor::Speed:
            SpeedEditor(*_manager, id, option).Choose(Between(1, 3));
            break;
        case OptionEditor::Path: {
            PathEditor editor(*_manager, id);
            for (int i = Between(1, 4); i > 0; --i)
                Point(editor);
            editor.ChooseSpeed(Between(1, 3));
            break;
        }
        case OptionEditor::Links: {
            LinkEditor editor(*_manager, id);
            for (int i = Between(1, 4); i > 0; --i) {
                Point(editor);
                if (const auto choices = editor.Choices(); !choices.empty())
                    editor.ToggleLink(Any(choices).objectId);
            }
            break;
        }
        case OptionEditor::Contents: {
            ContentsEditor editor(*_manager, id);
            editor.Choose(Any(editor.Names()));
            if (Happens(4))
                editor.Remove();
            break;
        }
        case OptionEditor::Family: {
            FamilyEditor editor(*_manager, id);
            editor.Choose(Any(editor.Names()));
            break;
        }
        case OptionEditor::Notes:
            NoteEditor(*_manager, id).Toggle(_random.Next(12));
            break;
        default: // what leads elsewhere is chosen on a screen
            break;
        }
    }

    void Point(BuilderTool& tool) {
        BuilderPointer pointer;
        pointer.isTouch = Happens(2);
        pointer.alt = Happens(10);
        pointer.button = static_cast<BuilderPointer::Button>(Happens(5) ? _random.Next(3) : 0);
        const auto moveTo = [this, &pointer](Coordinate cell) {
            pointer.cell = cell;
            pointer.isOverInterface = Happens(10);
            _diary.push_back("    to " + cell.Description() + (pointer.isOverInterface ? ", not over the level" : ""));
        };
        moveTo(AnyCell());
        if (!pointer.isTouch)
            tool.Hover(pointer);
        tool.Press(pointer);
        const bool isDrag = Happens(2);
        if (isDrag) {
            tool.BeginDrag(pointer);
            for (int i = Between(0, 4); i > 0; --i) {
                moveTo(AnyCell());
                tool.Drag(pointer);
                if (Happens(20))
                    Undo();
            }
        } else if (Happens(5)) {
            _diary.push_back("    for a while");
            tool.LongPress(pointer);
        }
        _diary.push_back(isDrag ? "    end of the drag" : "    click");
        tool.Release(pointer);
        if (isDrag)
            tool.EndDrag(pointer);
        else
            tool.Click(pointer);
    }

    void Undo() {
        _diary.push_back("undo");
        const bool canUndo = _manager->CanUndo();
        _manager->Undo();
        _doneCount -= canUndo && _doneCount > 0 ? 1 : 0;
    }
    void UndoSome() {
        for (int i = Between(1, 5); i > 0; --i)
            Undo();
    }
    void RedoSome() {
        for (int i = Between(1, 5); i > 0; --i) {
            _diary.push_back("redo");
            _doneCount += _manager->CanRedo() ? 1 : 0;
            _manager->Redo();
        }
    }
    void ChangeTheme() {
        Definition().theme = Any(std::vector{Theme::Forest, Theme::Hell, Theme::Snow});
        _diary.push_back("theme " + std::string(NameOf(Definition().theme)));
        _manager->BuildEntities();
    }
    void TryLevel() {
        _diary.push_back("try the level");
        if (_manager->FinalizeLevelDefinition())
            return;
        LeaveScene();
        if (const auto failure = _game.Load(_context->level, {.randomSeed = 1}))
            ADD_FAILURE() << failure->message;
        for (int i = 0; i < 40; ++i)
            _game.Tick();
        EnterScene();
    }
    void Save() {
        _diary.push_back("save");
        if (_manager->FinalizeLevelDefinition())
            return;
        _context->savedHash = _context->level->definitionHash;
        EXPECT_FALSE(_manager->HasChanges());
    }
    void Reload() {
        _diary.push_back("reload");
        if (!_manager->FinalizeLevelDefinition())
            Open(_context->level);
    }

    // -- What must be true

    std::string FindFault() {
        _hands->Rest();
        if (const std::string fault = CompareEntities(); !fault.empty())
            return fault;
        OrderedMap<int32_t> counts = Definition().ObjectCountByName();
        for (const std::string& name : _names) {
            if (_manager->EntityCount(name) != counts[name])
                return "the count of " + name + " is wrong";
        }
        if (const std::string fault = FindLooseLink(); !fault.empty())
            return fault;
        return TravelInTime();
    }

    std::string FindLooseLink() {
        const LevelDefinition& definition = Definition();
        const auto isThere = [&definition](const std::string& id) {
            return definition.TileObjectWithId(id, false) != nullptr;
        };
        for (const auto& [object, container] : definition.TileObjects(false)) {
            if (!std::ranges::all_of(object->linkedObjectIds, isThere))
                return object->ToString() + " is linked to nothing";
        }
        for (const auto& [id, group] : definition.LinkedGroundGroupById()) {
            if (group.groundObjectIds.size() < 2 || !std::ranges::all_of(group.groundObjectIds, isThere))
                return "a group of ground misses one: " + group.Description();
        }
        for (const IdPair& pair : definition.LinkedHoleIdPairs()) {
            if (!isThere(pair.id1) || !isThere(pair.id2))
                return "a pair misses a hole: " + ToJson(pair);
        }
        return "";
    }

    std::string CompareEntities() {
        _fresh.Manager().EditEnvironment(_context->level, _context->definition);
        const auto actual = Describe(_game.Environment());
        const auto expected = Describe(_fresh.Environment());
        for (const auto& [id, text] : expected) {
            const auto entity = actual.find(id);
            if (entity == actual.end())
                return "no entity " + text;
            if (entity->second != text)
                return "an entity is\n" + entity->second + "\ninstead of\n" + text;
        }
        return actual.size() == expected.size() ? "" : "there are too many entities";
    }

    std::string TravelInTime() {
        const std::string lastJson = Json();
        const size_t now = _doneCount;
        for (; _doneCount > 0; --_doneCount) {
            if (Fingerprint() != _states[_doneCount])
                return "undo leads to another state before step " + std::to_string(_doneCount);
            _manager->Undo();
        }
        if (_manager->CanUndo() || Json() != _firstJson)
            return "undoing all doesn't give the first level";
        for (; _doneCount < now; ++_doneCount) {
            if (Fingerprint() != _states[_doneCount])
                return "redo leads to another state after step " + std::to_string(_doneCount);
            _manager->Redo();
        }
        if (Json() != lastJson)
            return "redoing all doesn't give the last level";
        return CompareEntities();
    }

    Random _random;
    Scene _scene;
    LevelGame _game{_scene};
    LevelGame _fresh{_scene};
    std::vector<std::string> _names = LocalBuilderItemManager::EntityNames();
    std::unique_ptr<BuilderContext> _context;
    std::optional<BuilderManager> _manager;
    std::optional<RandomHands> _hands;
    std::vector<std::string> _diary;

    // After each step, beginning with the level as it was opened.
    std::vector<int32_t> _states;
    size_t _doneCount = 0;
    std::string _firstJson;
};

std::vector<std::shared_ptr<Level>> ReadLevels() {
    std::vector<std::shared_ptr<Level>> levels;
    for (const std::string& name : Resources::List("levels", ".json"))
        levels.push_back(std::make_shared<Level>(std::move(*ReadRecord<Level>(*Resources::PathOf(name)))));
    Random random(1);
    for (const Theme theme : ThemeHelper::AllThemes) {
        for (const int32_t dimension : {6, 15, 15, 30})
            levels.push_back(std::make_shared<Level>(LevelFactory::TemplateLevel(random, dimension, theme)));
    }
    return levels;
}

TEST(RandomEdits, AreUndoneExactlyAndShownAsTheyAre) {
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    int32_t first = 1;
    int32_t last = 12;
    int editCount = 150;
    if (const char* range = std::getenv("WARREN_RANDOM_EDITS"))
        ASSERT_EQ(std::sscanf(range, "%d-%dx%d", &first, &last, &editCount), 3);

    const auto levels = ReadLevels();
    for (int32_t seed = first; seed <= last; ++seed) {
        if (Builder(seed, levels).Build(editCount, false).empty())
            continue;
        Builder again(seed, levels);
        const std::string fault = again.Build(editCount, true);
        std::string diary;
        for (const std::string& line : again.Diary())
            diary += line + "\n";
        FAIL() << "With seed " << seed << ":\n" << diary << fault;
    }
}

} // namespace
} // namespace warren
