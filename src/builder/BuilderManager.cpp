/*
 * Carries edits from the level definition to the entities. An edit changes the definition first;
 * FindChange then compares it with the snapshot `_shown`, Record turns the difference into an undo
 * step, and Show brings the snapshot, the entities and the counts up to date before it raises the
 * events. An open gesture goes the same way, but its own changes are recorded only by Commit, and
 * `_gesture` points to it until it ends. `_shown` must match what the entities show, because the
 * next difference is taken from it.
 */
#include "builder/BuilderManager.h"

#include "backend/Env.h"
#include "builder/BuilderStep.h"
#include "builder/operations/PlaceOperation.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <algorithm>
#include <array>
#include <limits>
#include <span>
#include <utility>

namespace warren {

namespace {

// Limits how many objects of a group of kinds a level can have.
struct EntityLimit {
    std::span<const std::string_view> entityNames;
    int limit;
};

constexpr std::string_view Gold[] = {"gold"};
constexpr EntityLimit EntityLimits[] = {{Gold, 3}};

// Id of the cell's ground if the edit has given it another musical note. Otherwise empty, also for new ground.
std::string GroundWithOtherNote(const LevelChange::Cell& cell) {
    const TileObjectPtr before = cell.before ? cell.before->GroundObject() : nullptr;
    const TileObjectPtr after = cell.after ? cell.after->GroundObject() : nullptr;
    const bool isSame = before && after && before->id == after->id;
    return isSame && after->musicNote && after->musicNote != before->musicNote ? after->id : std::string();
}

} // namespace

// `_edited` is bound to the definition object itself, so the context must keep this object while
// the manager exists.
BuilderManager::BuilderManager(BuilderContext& context, LevelGame& game, int32_t seed)
    : _context(context), _game(game), _entities(game.Environment()), _random(seed),
      _edited{.definition = *context.definition,
              .templates = *game.Environment().entityPool,
              .random = _random,
              .isKingdomLevel = context.level->isKingdom} {
    constexpr int MostPrePooled = 200; // entities of each kind
    const Coordinate size = Definition().gridSize;
    // A grid of 10 by 10 cells asks for 100 idle entities of each kind, one of 30 by 30 for 200
    // instead of 900.
    for (const std::string_view name : PrePooledEntityNames)
        game.Environment().entityPool->EnsureIdleCount(name, std::min(size.x * size.y, MostPrePooled));
    onChange.AddForever([&context] { context.unsavedEdits.OnChange(); });
}

// Cancelling also detaches the gesture, which its caller owns and which may outlive the manager.
BuilderManager::~BuilderManager() {
    if (_gesture)
        _gesture->Cancel();
}

void BuilderManager::BuildEntities() {
    EndGesture();
    _context.level->theme = Definition().theme;
    _game.Manager().EditEnvironment(_context.level, _context.definition);
    _game.Environment().LogSyncedUpdateComponentCounts();
    _shown = LevelSnapshot(Definition());
    _countByName.clear();
    for (const auto& [name, count] : Definition().ObjectCountByName())
        _countByName[name] = count;
    onChange.Raise();
}

// -- Edits

void BuilderManager::Do(std::unique_ptr<BuilderOperation> operation) {
    // A gesture that can repeat its changes stays open. Another one is committed first, so that
    // the new step holds only this operation's changes.
    if (_gesture && _gesture->repeat)
        return _gesture->ApplyBeneath(*operation);
    EndGesture();
    operation->Apply(_edited);
    const LevelChange change = FindChange();
    Record(change, operation->Description());
    Show(change);
}

void BuilderManager::ReplaceContent(const LevelDefinition& other) {
    Gesture gesture = Begin();
    // The change leads from the other content to the current one, so undoing it on the definition
    // yields the other content.
    LevelSnapshot(other).ChangeTo(Definition()).Undo(Definition());
    gesture.Commit("Take over");
    if (std::exchange(Definition().theme, other.theme) != other.theme)
        BuildEntities();
}

void BuilderManager::ShowChanges() {
    Show(FindChange());
}

// Sorts the tiles of the definition as a side effect, and leaves `_shown` alone: Show has to apply
// the result.
LevelChange BuilderManager::FindChange() {
    Definition().SortTiles();
    return _shown.ChangeTo(Definition());
}

void BuilderManager::Show(const LevelChange& change) {
    if (change.IsEmpty())
        return;
    _shown.Apply(change);
    // Commit and Cancel clear `_gesture` beforehand, so the last update of a quiet gesture isn't
    // quiet.
    _entities.isQuiet = _gesture && _gesture->isQuiet;
    _entities.Follow(change, std::exchange(_edited.droppedIds, {}));

    std::set<std::string> changedNames;
    // Moving an object to another cell counts it down once and up once: the total stays the same,
    // but its name is still reported.
    for (const LevelChange::Cell& cell : change.cells) {
        Count(cell.before.get(), -1, changedNames);
        Count(cell.after.get(), 1, changedNames);
    }
    for (const std::string& name : changedNames)
        onEntityCountUpdated.Raise(name, EntityCount(name));
    for (const LevelChange::Cell& cell : change.cells) {
        if (const std::string id = GroundWithOtherNote(cell); !id.empty())
            onNoteChanged.Raise(id);
    }
    onChange.Raise();
}

void BuilderManager::Record(LevelChange change, std::string description) {
    if (!change.IsEmpty()) {
        _context.undoManager.AddOperation(
            std::make_unique<BuilderStep>(_context.definition, std::move(change), std::move(description)));
    }
}

bool BuilderManager::CanUndo() const {
    return _gesture || _context.undoManager.CanUndo();
}

bool BuilderManager::CanRedo() const {
    return !_gesture && _context.undoManager.CanRedo();
}

void BuilderManager::Undo() {
    EndGesture();
    _context.undoManager.Undo();
    ShowChanges();
}

void BuilderManager::Redo() {
    if (!CanRedo())
        return;
    _context.undoManager.Redo();
    ShowChanges();
}

// -- Gestures

void BuilderManager::EndGesture() {
    if (_gesture)
        _gesture->Commit("Gesture");
}

BuilderManager::Gesture BuilderManager::Begin() {
    EndGesture();
    return Gesture(*this);
}

// Direct changes that aren't shown yet go into `_before`, so they belong to the time before the
// gesture and Cancel keeps them.
BuilderManager::Gesture::Gesture(BuilderManager& manager) : _manager(&manager), _before(manager._shown) {
    _before.Apply(manager.FindChange());
    manager._gesture = this;
}

// Redirects the manager to the new object. The old one counts as ended, so its destructor reverts
// nothing.
BuilderManager::Gesture::Gesture(Gesture&& other) noexcept
    : isQuiet(other.isQuiet), isInHand(other.isInHand), repeat(std::move(other.repeat)),
      _manager(std::exchange(other._manager, nullptr)), _before(std::move(other._before)) {
    if (_manager)
        _manager->_gesture = this;
}

BuilderManager::Gesture::~Gesture() {
    Cancel();
}

void BuilderManager::Gesture::Apply(BuilderOperation& operation) {
    if (!_manager)
        return;
    operation.Apply(_manager->_edited);
    _manager->ShowChanges();
}

void BuilderManager::Gesture::TakeUp(const TileObject& object) {
    if (!_manager)
        return;
    isInHand = true;
    _manager->_entities.takenUpId = object.id;
    EraseOperation taking(object);
    Apply(taking);
    _manager->_entities.takenUpId.clear();
}

// Reverts only the definition. The entities follow at the next ShowChanges, so changes that are
// reverted and made again in between don't touch them.
void BuilderManager::Gesture::Restart() {
    if (_manager)
        _before.ChangeTo(_manager->Definition()).Undo(_manager->Definition());
}

// Records another edit as an undo step before this gesture, and then applies the gesture's changes again on top of it.
void BuilderManager::Gesture::ApplyBeneath(BuilderOperation& operation) {
    Restart();
    operation.Apply(_manager->_edited);
    _manager->Definition().SortTiles();
    const LevelChange change = _before.ChangeTo(_manager->Definition());
    // The edit now belongs to the state before the gesture. Otherwise Commit would record it a
    // second time, and Cancel would revert it.
    _before.Apply(change);
    _manager->Record(change, operation.Description());
    repeat();
    _manager->ShowChanges();
}

void BuilderManager::Gesture::Commit(std::string description) {
    BuilderManager* manager = std::exchange(_manager, nullptr);
    if (!manager)
        return;
    manager->_gesture = nullptr;
    // What the entities still lack, which can be less than the whole gesture. If a drag has shown
    // an object in one cell and then moved it on, the step leads from the start to the last cell,
    // but Show only makes the last move.
    const LevelChange unseen = manager->FindChange();
    manager->Record(_before.ChangeTo(manager->Definition()), std::move(description));
    manager->Show(unseen);
}

void BuilderManager::Gesture::Cancel() {
    if (!_manager)
        return;
    Restart();
    BuilderManager* manager = std::exchange(_manager, nullptr);
    manager->_gesture = nullptr;
    manager->ShowChanges();
}

// -- Limits

bool BuilderManager::IsBuilderItemAvailable(std::string_view entityName) const {
    if (_edited.isKingdomLevel)
        return true;
    const auto item = LocalBuilderItemManager::GetBuilderItem(entityName);
    return item && (!item->unlockPrice || item->unlockPrice->IsFree() ||
                    unlockedBuilderItemIds.find(item->id) != unlockedBuilderItemIds.end());
}

bool BuilderManager::IsBuilderItemForSale(std::string_view entityName) const {
    return !IsBuilderItemAvailable(entityName) && LocalBuilderItemManager::IsBuilderItemUnlockable(entityName);
}

int BuilderManager::PlacementsLeft(std::string_view entityName) const {
    // Kinds outside all groups keep this maximum. With two gold objects in the level, 3 - 2 = 1 is
    // left; a level above the limit gives a negative number.
    int left = std::numeric_limits<int>::max();
    for (const EntityLimit& limit : EntityLimits) {
        if (std::ranges::find(limit.entityNames, entityName) == limit.entityNames.end())
            continue;
        int count = 0;
        for (const std::string_view name : limit.entityNames)
            count += static_cast<int>(Definition().TileObjectsWithName(name).size());
        left = std::min(left, limit.limit - count);
    }
    return left;
}

std::optional<BuilderValidationError> BuilderManager::FinalizeLevelDefinition() {
    // The removals go through Do, so the player can undo them, and they stay even if an error is
    // returned.
    Do(RemoveInvalidObjects(_edited));
    const bool validatesLevel = !_context.level->isLobby || Env::FromDefines() != Env::Type::Development;
    if (auto error = validatesLevel ? FindValidationError(_edited) : std::nullopt)
        return error;
    Definition().PopulateReferenceData();
    Definition().UpdateCachedData();
    _context.level->StoreLevelDefinition(Definition());
    return {};
}

// Reads the counts of the last update, so direct changes show up only after ShowChanges, whereas
// PlacementsLeft counts in the definition.
int BuilderManager::EntityCount(std::string_view entityName) const {
    const auto count = _countByName.find(entityName);
    return count == _countByName.end() ? 0 : count->second;
}

void BuilderManager::Count(const Tile* tile, int step, std::set<std::string>& changedNames) {
    if (!tile)
        return;
    const auto count = [&](const std::string& name) {
        const auto kind = LocalBuilderItemManager::FindKind(name);
        if (!kind || kind->type == TileObjectType::None)
            return; // objects of unknown kinds have no entity
        _countByName[name] += step;
        changedNames.insert(name);
    };
    for (const TileObjectPtr& object : tile->objects) {
        count(object->name);
        if (object->HasContainedObject())
            count(object->containedObject->name);
    }
}

} // namespace warren
