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

// Edits a level: carries out and undoes operations, updates the entities, and enforces limits that concern several
// kinds. Borrows the context and the game, and lives as long as the builder's scene.
class BuilderManager {
public:
    // Entities created in advance, so that painting land doesn't stutter.
    static constexpr std::string_view PrePooledEntityNames[] = {"ground", "ground_breakable", "ground_breakable_ice",
                                                                "ground_ice"};

    // `seed` determines the ids of new objects.
    BuilderManager(BuilderContext& context, LevelGame& game, int32_t seed = SharedRandom::NewSeed());
    BuilderManager(const BuilderManager&) = delete;
    BuilderManager& operator=(const BuilderManager&) = delete;
    ~BuilderManager();

    BuilderContext& Context() { return _context; }
    LevelDefinition& Definition() const { return *_context.definition; }
    EditedLevel& GetEditedLevel() { return _edited; }

    // Recreates all entities: call before the first edit, and after the theme has changed.
    void BuildEntities();

    // -- Edits

    // Carries out the operation as one undo step. If it changes nothing, there is no step.
    void Do(std::unique_ptr<BuilderOperation> operation);

    // An edit that takes a while, such as a drag. Until it ends, the definition may be changed freely;
    // `ShowChanges` updates the entities. `Commit` records the difference as one undo step; without it, the
    // destructor reverts everything.
    class Gesture {
    public:
        Gesture(Gesture&& other) noexcept;
        Gesture& operator=(Gesture&&) = delete;
        ~Gesture();

        void Apply(BuilderOperation& operation); // also updates the entities
        void TakeUp(const TileObject& object);   // removes an object that the player now holds
        void Restart();                          // reverts all changes, but stays open
        void Commit(std::string description);
        void Cancel();
        bool IsOpen() const { return _manager != nullptr; }

        bool isQuiet = false;  // suppresses animations, clouds and sounds
        bool isInHand = false; // the player holds a part of the level, which is incomplete without it

        // If set, another edit doesn't end the gesture: the edit is recorded first, and `repeat` then applies the
        // gesture's changes again on top of it.
        std::function<void()> repeat;

    private:
        friend BuilderManager;
        explicit Gesture(BuilderManager& manager);
        void ApplyBeneath(BuilderOperation& operation);

        BuilderManager* _manager; // null after the gesture has ended
        LevelSnapshot _before;
    };
    // Only one gesture can be open. Another gesture, edit, undo or save commits it.
    Gesture Begin();

    // Replaces the level's content by another one, as one undo step. Undo doesn't restore the theme.
    void ReplaceContent(const LevelDefinition& other);

    // Updates the entities after direct changes of the definition.
    void ShowChanges();

    // Whether the player holds an object of the level. The level lacks this object until the player puts it down.
    bool IsHandFull() const { return _gesture && _gesture->isInHand; }

    bool CanUndo() const;
    bool CanRedo() const;
    void Undo();
    void Redo();

    // -- Limits

    // Catalogue ids of the objects that the player owns. Set by the scene.
    std::set<std::string, std::less<>> unlockedBuilderItemIds;

    bool IsBuilderItemAvailable(std::string_view entityName) const;
    bool IsBuilderItemForSale(std::string_view entityName) const; // the player can buy it, but hasn't yet
    // How many more objects of the kind the level can have. Kinds of the same group share one limit.
    int PlacementsLeft(std::string_view entityName) const;
    bool HasReachedPlacementLimit(std::string_view entityName) const { return PlacementsLeft(entityName) <= 0; }
    int EntityCount(std::string_view entityName) const; // includes contained objects

    // -- Saving

    // Commits an open gesture and removes invalid objects. Returns the first error; if there is none, stores the
    // definition's JSON, hash and counts in the level.
    std::optional<BuilderValidationError> FinalizeLevelDefinition();
    // The first object that FinalizeLevelDefinition() would remove because it can't float in the current theme.
    std::optional<BuilderValidationError> FindObjectThatCannotFloat() const {
        return warren::FindObjectThatCannotFloat(_edited);
    }
    bool HasChanges() const { return _context.HasChanges(); }

    Event<> onChange; // raised after every edit, undo and redo, and after each step of a gesture
    Event<std::string_view, int> onEntityCountUpdated; // raised with the name of the kind and its new count
    Event<const std::string&> onNoteChanged;           // raised with the id of a ground whose musical note has changed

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
    LevelSnapshot _shown; // the level as the entities show it
    TextMap<int> _countByName;
};

} // namespace warren
