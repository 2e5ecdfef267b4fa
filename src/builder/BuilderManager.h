#pragma once

#include "builder/BuilderContext.h"
#include "builder/BuilderEntities.h"
#include "builder/BuilderValidation.h"
#include "builder/EditedLevel.h"
#include "builder/operations/BuilderOperation.h"
#include "core/SharedRandom.h"
#include "engine/Event.h"
#include "engine/Reproducible.h"
#include "engine/TextMap.h"
#include "level/LevelChange.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace warren {

class LevelGame;

// Edits a level: does and undoes, keeps the entities of a game in step with the definition, and knows the rules that no
// single kind can know. It borrows the visit and the game, and lives as long as the builder's scene.
class BuilderManager {
public:
    // Made in advance, so that painting land never has to.
    static constexpr std::string_view PrePooledEntityNames[] = {"ground", "ground_breakable", "ground_breakable_ice",
                                                                "ground_ice"};

    // The seed decides on the ids of new objects.
    BuilderManager(BuilderContext& context, LevelGame& game, int32_t seed = SharedRandom::NewSeed());
    BuilderManager(const BuilderManager&) = delete;
    BuilderManager& operator=(const BuilderManager&) = delete;
    ~BuilderManager();

    BuilderContext& Context() { return _context; }
    LevelDefinition& Definition() const { return *_context.definition; }
    EditedLevel& GetEditedLevel() { return _edited; }

    // Whatever the definition says, anew: before the first edit, and after a change of the theme.
    void BuildEntities();

    // -- Edits

    // Done and recorded. What changes nothing leaves no step.
    void Do(std::unique_ptr<BuilderOperation> operation);

    // A change that takes more than a moment, such as a drag. The definition may be changed at will meanwhile, and is
    // shown with `ShowChanges`. Committed, the difference is one step; destroyed without that, nothing has happened.
    class Gesture {
    public:
        Gesture(Gesture&& other) noexcept;
        Gesture& operator=(Gesture&&) = delete;
        ~Gesture();

        void Apply(BuilderOperation& operation); // and shows it
        void TakeUp(const TileObject& object);   // into somebody's hand
        void Restart();                          // back to the beginning, to be changed anew
        void Commit(std::string description);
        void Cancel();
        bool IsOpen() const { return _manager != nullptr; }

        bool isQuiet = false;  // see `BuilderEntities`
        bool isInHand = false; // a part of the level, which isn't itself without it

        // Set by a gesture that goes on after an edit of something else: that comes first in the history, and this does
        // all of its own again, on top of it.
        std::function<void()> repeat;

    private:
        friend BuilderManager;
        explicit Gesture(BuilderManager& manager);
        void ApplyBeneath(BuilderOperation& operation);

        BuilderManager* _manager; // null when it is over
        LevelSnapshot _before;
    };
    // At most one is open. Whoever begins another one, does something else, undoes or saves ends it as if it were
    // committed.
    Gesture Begin();

    // Everything of another state of the level, as one step. The theme comes with it, for good.
    void TakeOver(const LevelDefinition& other);

    // Entities of objects that are new land with their animation; those of changed ones are simply there.
    void ShowChanges();

    // The player holds a part of the level. It will go somewhere, or back.
    bool IsHandFull() const { return _gesture && _gesture->isInHand; }

    bool CanUndo() const;
    bool CanRedo() const;
    void Undo();
    void Redo();

    // -- What may be placed

    // Ids of the catalogue. The scene fills it with what the player owns.
    std::set<std::string, std::less<>> unlockedBuilderItemIds;

    bool IsBuilderItemAvailable(std::string_view entityName) const;
    bool IsBuilderItemForSale(std::string_view entityName) const; // to those who don't own it yet
    int PlacementsLeft(std::string_view entityName) const;        // of its whole group
    bool HasReachedPlacementLimit(std::string_view entityName) const { return PlacementsLeft(entityName) <= 0; }
    int EntityCount(std::string_view entityName) const; // contained ones included

    // -- Saving

    // Ends what is open, and takes away what has lost its ground. The first error, or none: then the level has the
    // definition's JSON, hash and counts.
    std::optional<BuilderValidationError> FinalizeLevelDefinition();
    // What that will take away, since the theme has changed.
    std::optional<BuilderValidationError> FindSunkObject() const { return warren::FindSunkObject(_edited); }
    bool HasChanges() const { return _context.HasChanges(); }

    Event<> onChange;                                  // after every edit, undo and redo, and each step of a gesture
    Event<std::string_view, int> onEntityCountUpdated; // of objects of a name
    Event<const std::string&> onNoteChanged;           // of a ground, to another one: its id

private:
    void EndGesture();
    LevelChange FindChange();
    void Show(const LevelChange& change);
    void Record(LevelChange change, std::string description);
    void Count(const Tile* tile, int step, std::set<std::string>& changedNames);

    BuilderContext& _context;
    LevelGame& _game;
    BuilderEntities _entities;
    Random _random;
    EditedLevel _edited;
    Gesture* _gesture = nullptr;
    LevelSnapshot _shown; // by the entities
    TextMap<int> _countByName;
};

} // namespace warren
