// Edits levels at random. Afterwards, undoing everything must restore the original level, and redoing everything the
// edited one. At any time, the entities must be the same as if the level had just been opened.
//
//     WARREN_RANDOM_EDITS=1-1000x1000 build/sanitize/tests/builder_tests --gtest_filter='RandomEdits.*'
//
// makes 1000 edits with each of the seeds 1 to 1000. A failure names the seed and lists the edits.

#include "LevelFaults.h"
#include "RandomHands.h"
#include "RandomOperations.h"

#include "builder/BuilderManager.h"
#include "builder/editors/ChoiceEditors.h"
#include "builder/editors/LinkedObjectsEditor.h"
#include "builder/editors/PositionalMovementEditor.h"
#include "builder/options/ObjectOptions.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "level/LevelFactory.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <functional>
#include <span>

namespace warren {
namespace {

// Runs one random session on one level. The seed decides each choice, so a second Builder with the
// same seed and levels repeats the edits. The undo history lives in the context, while the manager
// and the tools are rebuilt around it whenever the scene is left and entered again. `_states` and
// `_doneCount` mirror that history, so that the checks can tell which state each undo or redo
// should lead to.
class Builder {
public:
    Builder(int32_t seed, const std::vector<std::shared_ptr<Level>>& levels) : _random(seed) {
        // Works on a copy of the level, because saving changes it and the list is shared by all
        // seeds.
        Open(std::make_shared<Level>(*_chance.Any(levels)));
    }

    // Makes random edits and describes the first fault; empty if there is none. `looksClosely` checks the entities
    // after each edit, to find the one that causes the fault.
    std::string Build(int editCount, bool looksClosely) {
        std::string fault;
        for (int i = 0; i < editCount && fault.empty(); ++i) {
            DoSomething();
            // The comparison takes no numbers from `_random`, so a close look doesn't alter the
            // edits that follow.
            if (looksClosely)
                fault = CompareEntities();
            // The full check walks through the whole history, so it runs after every 50th edit,
            // when i is 49, 99 and so on, and once more at the end.
            if (fault.empty() && i % 50 == 49)
                fault = FindFault();
        }
        return fault.empty() ? FindFault() : fault;
    }

    const std::vector<std::string>& Diary() const { return _diary; }

private:
    using Action = void (Builder::*)();

    LevelDefinition& Definition() { return *_context->definition; }

    void Open(std::shared_ptr<Level> level) {
        // The manager and the tools refer to the old context, so they have to go before it is
        // replaced.
        LeaveScene();
        auto definition = level->LoadLevelDefinition();
        _context = std::make_unique<BuilderContext>(std::move(level), std::move(*definition));
        _context->undoManager.onAddOperation.AddForever([this](UndoableOperation& step) {
            _diary.push_back("    step: " + step.Description());
            // Drops the states that can no longer be redone. With states 0 to 4 and two steps
            // undone, the count is 2. A new step makes it 3, the states 0 to 2 remain, and the new
            // one gets index 3.
            _states.resize(++_doneCount);
            _states.push_back(Fingerprint());
        });
        EnterScene();
        // Taken after the scene is entered, so that anything this does to the definition belongs
        // to the starting state.
        _states = {Fingerprint()};
        _doneCount = 0;
        _firstJson = Json();
    }

    void EnterScene() {
        LeaveScene();
        // The manager comes first, as the tools below keep working with it. It gets the existing
        // context, so the steps made before the scene was left can still be undone.
        _manager.emplace(*_context, _game, _random.Next(1 << 30));
        _manager->BuildEntities();
        _operations.emplace(*_manager, _random, _names);
        _hands.emplace(*_manager, _random, _names, _diary);
    }

    void LeaveScene() {
        // The tools go before the manager that they were built on.
        _operations.reset();
        _hands.reset();
        _manager.reset();
    }

    // Calls the function while the level has a fixed theme. Comparisons must ignore the theme, because its changes
    // can't be undone.
    template<class Function> auto WithoutTheme(Function function) {
        const Theme theme = std::exchange(Definition().theme, Theme::Forest);
        auto result = function();
        Definition().theme = theme;
        return result;
    }
    // A hash is kept for each step, whereas the full text is compared just for the first and the
    // last state.
    int32_t Fingerprint() {
        return WithoutTheme([this] { return Definition().GetHashCode(); });
    }
    std::string Json() {
        return WithoutTheme([this] { return Definition().ToJson(); });
    }

    // -- Random actions

    void DoSomething() {
        static constexpr std::pair<int, Action> Actions[] = {
            {40, &Builder::DoOperation}, {12, &Builder::Drag},    {40, &Builder::UseHands}, {20, &Builder::UseCards},
            {5, &Builder::UseEraser},    {20, &Builder::UseMenu}, {8, &Builder::UndoSome},  {5, &Builder::RedoSome},
            {1, &Builder::ChangeTheme},  {1, &Builder::TryLevel}, {1, &Builder::Save},      {1, &Builder::Reload},
        };
        int total = 0;
        for (const auto& [weight, action] : Actions)
            total += weight;
        // The weights add up to 154. If 45 is chosen, subtracting 40 leaves 5, and subtracting 12
        // makes it negative, so the action is Drag.
        int chosen = _random.Next(total);
        for (const auto& [weight, action] : Actions) {
            chosen -= weight;
            if (chosen < 0) {
                (this->*action)();
                return;
            }
        }
    }

    void DoOperation() {
        auto operation = _operations->Any();
        // The description is needed before the operation is moved away. It also puts the operation
        // ahead of the step that it records in the diary.
        _diary.push_back(operation->Description());
        _manager->Do(std::move(operation));
    }

    void Drag() {
        _diary.push_back("drag");
        BuilderManager::Gesture gesture = _manager->Begin();
        for (int i = _chance.Between(0, 6); i > 0; --i) {
            const auto operation = _operations->Any();
            _diary.push_back("    " + operation->Description());
            gesture.Apply(*operation);
            if (_chance.Happens(5)) {
                _diary.push_back("    from the beginning");
                gesture.Restart();
            }
        }
        if (_chance.Happens(3)) {
            _diary.push_back("    in vain");
            gesture.Cancel();
        } else if (_chance.Happens(3)) {
            // Undoes while the gesture is still open. The gesture then goes out of scope with
            // neither a commit nor a cancellation, which must not disturb the history.
            Undo();
        } else {
            gesture.Commit("drag");
        }
    }

    // -- Actions with the pointer

    void UseHands() {
        for (int i = _chance.Between(1, 20); i > 0; --i)
            _hands->DoSomething();
    }
    void UseCards() {
        if (_chance.Happens(2)) {
            const std::string& name = _chance.Any(_names);
            _diary.push_back("take " + name);
            _hands->hand.TakeNew(name);
        }
        // If no new card was taken, the hand is used with whatever earlier actions left in it.
        Point(_hands->hand);
        if (_chance.Happens(4))
            _hands->hand.Rotate(static_cast<Direction>(_chance.Between(1, 4)));
        if (_chance.Happens(3))
            _hands->hand.PutBack();
    }
    void UseEraser() { Point(_hands->eraser); }

    // Chooses a random option of an object, and uses the editor that it opens.
    void UseMenu() {
        // Without tiles there is no object to choose from.
        if (Definition().Tiles().empty())
            return;
        const TileObjectPtr object = _operations->AnyObject();
        const auto options = ObjectOptions::Of(_manager->GetEditedLevel(), *object);
        const TileObjectOption option = _chance.Any(options).type;
        _diary.push_back("option " + std::to_string(static_cast<int>(option)) + " of " + object->ToString());
        // There is no operation if the option is disabled or needs an editor. In that case the
        // matching editor is tried, and kinds that the switch doesn't handle do nothing.
        if (auto operation = ObjectOptions::Choose(_manager->GetEditedLevel(), *object, option))
            _manager->Do(std::move(operation));
        else
            UseEditor(ObjectOptions::EditorOf(option), option, object->id);
    }

    void UseEditor(OptionEditor kind, TileObjectOption option, const std::string& id) {
        switch (kind) {
        case OptionEditor::Speed:
            SpeedEditor(*_manager, id, option).Choose(_chance.Between(1, 3));
            break;
        case OptionEditor::Path: {
            PositionalMovementEditor editor(*_manager, id);
            for (int i = _chance.Between(1, 4); i > 0; --i)
                Point(editor);
            editor.ChooseSpeed(_chance.Between(1, 3));
            break;
        }
        case OptionEditor::Links: {
            LinkedObjectsEditor editor(*_manager, id);
            for (int i = _chance.Between(1, 4); i > 0; --i) {
                Point(editor);
                // The choices are read again after each use of the pointer, which may have changed
                // them, and nothing can be picked from an empty list.
                if (const auto choices = editor.Choices(); !choices.empty())
                    editor.ToggleLink(_chance.Any(choices).objectId);
            }
            break;
        }
        case OptionEditor::Contents: {
            ContentsEditor editor(*_manager, id);
            editor.Choose(_chance.Any(editor.Names()));
            if (_chance.Happens(4))
                editor.Remove();
            break;
        }
        case OptionEditor::Family: {
            FamilyEditor editor(*_manager, id);
            editor.Choose(_chance.Any(editor.Names()));
            break;
        }
        case OptionEditor::Notes:
            NoteEditor(*_manager, id).Toggle(_random.Next(12));
            break;
        default: // the other editors open a modal, which needs a scene
            break;
        }
    }

    // Sends the events in a fixed order: a mouse hovers first, then come the press, a drag or
    // possibly a long press, the release, and finally the end of the drag or a click. A long press
    // is thus followed by a click as well.
    void Point(BuilderTool& tool) {
        BuilderPointer pointer;
        pointer.isTouch = _chance.Happens(2);
        pointer.alt = _chance.Happens(10);
        pointer.button = static_cast<BuilderPointer::Button>(_chance.Happens(5) ? _random.Next(3) : 0);
        const auto moveTo = [this, &pointer](Coordinate cell) {
            pointer.cell = cell;
            // Decided anew for each movement, so a drag can leave the level and come back to it.
            pointer.isOverInterface = _chance.Happens(10);
            _diary.push_back("    to " + cell.Description() + (pointer.isOverInterface ? ", not over the level" : ""));
        };
        moveTo(_operations->AnyCell());
        if (!pointer.isTouch)
            tool.Hover(pointer);
        tool.Press(pointer);
        const bool isDrag = _chance.Happens(2);
        if (isDrag) {
            tool.BeginDrag(pointer);
            for (int i = _chance.Between(0, 4); i > 0; --i) {
                moveTo(_operations->AnyCell());
                tool.Drag(pointer);
                // The tool has to cope with a level that changes under it in the middle of a drag.
                if (_chance.Happens(20))
                    Undo();
            }
        } else if (_chance.Happens(5)) {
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
        // Has to be asked before the undo, since afterwards the answer would concern the next
        // step. RedoSome asks beforehand for the same reason.
        const bool canUndo = _manager->CanUndo();
        _manager->Undo();
        // The count is unsigned, so it must not be lowered below zero.
        _doneCount -= canUndo && _doneCount > 0 ? 1 : 0;
    }
    void UndoSome() {
        for (int i = _chance.Between(1, 5); i > 0; --i)
            Undo();
    }
    void RedoSome() {
        for (int i = _chance.Between(1, 5); i > 0; --i) {
            _diary.push_back("redo");
            _doneCount += _manager->CanRedo() ? 1 : 0;
            _manager->Redo();
        }
    }
    void ChangeTheme() {
        Definition().theme = _chance.Any(std::vector{Theme::Forest, Theme::Hell, Theme::Snow});
        _diary.push_back("theme " + std::string(NameOf(Definition().theme)));
        // The theme is set without an operation, so the entities have to be rebuilt by hand to
        // match it.
        _manager->BuildEntities();
    }
    void TryLevel() {
        _diary.push_back("try the level");
        // A level with an error can't be played, so there is nothing to try.
        if (_manager->FinalizeLevelDefinition())
            return;
        // Playing uses the same game as the builder, so the manager has to let go of it first.
        // Afterwards EnterScene replaces the played entities with those of the edited level.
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
        // Uses the hash that the level carries after it was finalized. The stored definition is
        // loaded again below to prove that the hash belongs to it.
        _context->OnSaved(_context->level->definitionHash);
        EXPECT_FALSE(_manager->HasChanges());
        EXPECT_EQ((*_context->level->LoadLevelDefinition())->GetHashCode(), _context->level->definitionHash)
            << "with a wrong hash, the level would count as changed";
    }
    void Reload() {
        _diary.push_back("reload");
        // Opening the level starts a new history, so later checks go back no further than this
        // point. The pointer is passed by value, which keeps the level alive while its context is
        // replaced.
        if (!_manager->FinalizeLevelDefinition())
            Open(_context->level);
    }

    // -- Checks

    std::string FindFault() {
        _hands->Rest();
        // The entities are compared before the history is travelled, because undoing and redoing
        // could repair a fault that the edits have caused.
        if (const std::string fault = CompareEntities(); !fault.empty())
            return fault;
        // A copy that can be changed, because looking up a name that the level lacks adds it with
        // a count of zero.
        OrderedMap<int32_t> counts = Definition().ObjectCountByName();
        for (const std::string& name : _names) {
            if (_manager->EntityCount(name) != counts[name])
                return "the count of " + name + " is wrong";
        }
        if (const std::string fault = FindLooseLink(Definition()); !fault.empty())
            return fault;
        return TravelInTime();
    }

    // Compares the entities with those of a newly opened level.
    std::string CompareEntities() {
        // The second game gets its entities from the current definition alone, so a difference
        // means that the edits failed to update the first game.
        _fresh.Manager().EditEnvironment(_context->level, _context->definition);
        return FindDifference(_game.Environment(), _fresh.Environment());
    }

    std::string TravelInTime() {
        const std::string lastJson = Json();
        // Redoing stops at this step, so steps that were already undone before the check stay
        // undone and the edits can continue from the same place.
        const size_t now = _doneCount;
        for (; _doneCount > 0; --_doneCount) {
            // With three steps done, this compares the states 3, 2 and 1 before undoing each step.
            // State 0 is left to the comparison of the full text below.
            if (Fingerprint() != _states[_doneCount])
                return "undo leads to another state before step " + std::to_string(_doneCount);
            _manager->Undo();
        }
        // If something can still be undone, the history holds more steps than were reported when
        // they were added.
        if (_manager->CanUndo() || Json() != _firstJson)
            return "undoing all doesn't give the first level";
        for (; _doneCount < now; ++_doneCount) {
            // Compares the state before each redo, so the states 0, 1 and 2 for three steps. The
            // last one is covered by the text afterwards.
            if (Fingerprint() != _states[_doneCount])
                return "redo leads to another state after step " + std::to_string(_doneCount);
            _manager->Redo();
        }
        if (Json() != lastJson)
            return "redoing all doesn't give the last level";
        return CompareEntities();
    }

    // The order of the members matters: `_chance` needs the random numbers and both games need the
    // scene. Destruction runs backwards, so the tools go before the manager, and the manager
    // before its context and game.
    Random _random;
    Chance _chance{_random};
    Scene _scene;
    LevelGame _game{_scene};
    LevelGame _fresh{_scene};
    std::vector<std::string> _names = LocalBuilderItemManager::EntityNames();
    std::unique_ptr<BuilderContext> _context;
    std::optional<BuilderManager> _manager;
    std::optional<RandomOperations> _operations;
    std::optional<RandomHands> _hands;
    std::vector<std::string> _diary;

    // Hash of the level after each step, beginning with the level as it was opened.
    std::vector<int32_t> _states;
    // Index of the current state in `_states`; later entries belong to steps that can be redone.
    size_t _doneCount = 0;
    std::string _firstJson;
};

std::vector<std::shared_ptr<Level>> ReadLevels() {
    std::vector<std::shared_ptr<Level>> levels;
    for (const std::string& name : Resources::List("levels", ".json"))
        levels.push_back(std::make_shared<Level>(std::move(*ReadRecord<Level>(*Resources::PathOf(name)))));
    // A fixed seed gives the same templates in each run, which a Builder needs to repeat its
    // edits. It also lets the two templates of size 15 differ, as they draw different numbers.
    Random random(1);
    for (const Theme theme : ThemeHelper::AllThemes) {
        for (const int32_t dimension : {6, 15, 15, 30})
            levels.push_back(std::make_shared<Level>(LevelFactory::TemplateLevel(random, dimension, theme)));
    }
    return levels;
}

TEST(RandomEdits, UndoRestoresTheLevelAndEntitiesMatchIt) {
    // Has to come first, because each Builder reads the names of the entities when it is created.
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
        // The first run skips the comparison after each edit to save time. After a fault, the same
        // seed runs again with a close look, so that the diary ends soon after the edit that broke
        // the entities.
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
