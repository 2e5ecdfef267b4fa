/*
 * Brings the entities of the builder's environment in line with an edit. Follow turns the change
 * into a map of cells, each with the lowest object that is out of date, removes the entities from
 * there upwards, and then creates them anew. Objects found on both sides of the change are
 * restored without the effects of placing or erasing; the others are placed or erased with sounds
 * and log lines, unless `isQuiet` is set. All lookups between the two sides go by object id.
 */
#include "builder/BuilderEntities.h"

#include "core/Logger.h"
#include "engine/RecordJson.h"
#include "level/LevelChange.h"
#include "level/LevelDefinition.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <ranges>
#include <utility>

namespace warren {

namespace {

using Ids = std::unordered_set<std::string_view, TextHash>;

// A cell whose entities are out of date, from `firstObject` upwards.
struct CellToShow {
    // Both pointers are borrowed from the change or the definition, which must outlive the map.
    const Tile* before; // null if the cell had no tile
    const Tile* after;
    // An index into the tile's objects. If it equals their number, nothing in that tile has to be
    // redone.
    size_t firstObject;
};
using CellsToShow = std::map<Coordinate, CellToShow>;

// Returns the index of the lowest object that differs. Going from a, b, c to a, x, c gives 1, so c
// is redone as well. Going from a, b to a, b, c gives 2, so only c is added. If either tile is
// missing, everything counts as different.
size_t FirstDifference(const Tile* before, const Tile* after) {
    if (!before || !after)
        return 0;
    const auto areEqual = [](const TileObjectPtr& a, const TileObjectPtr& b) { return AreFieldsEqual(*a, *b); };
    const auto difference = std::ranges::mismatch(before->objects, after->objects, areEqual);
    return static_cast<size_t>(difference.in1 - before->objects.begin());
}

template<class Objects> void AddObjects(Objects& objects, const Tile* tile) {
    if (!tile)
        return;
    for (const TileObjectPtr& object : tile->objects)
        objects[object->id] = object.get();
}

// Objects that look different because of a changed link: grounds whose group or its movement changed, and holes whose
// pair has another index, and thus another colour.
Ids FindRelinked(const LevelChange::Links& links) {
    // The set holds views, so it must not outlive the strings behind them.
    Ids ids;
    const auto addGroups = [&ids](const LinkContext& from, const LinkContext& other) {
        for (const auto& [groupId, group] : from.linkedGroundGroupById) {
            const LinkedGroundGroup* same = other.linkedGroundGroupById.Find(groupId);
            if (!same || !(*same == group))
                ids.insert(group.groundObjectIds.begin(), group.groundObjectIds.end());
        }
    };
    // Pairs are compared by position. If the pairs P, Q shrink to Q alone, P differs from Q at
    // index 0 and index 1 is out of range, so the holes of both pairs are found: Q has moved up to
    // index 0.
    const auto addPairs = [&ids](const std::vector<IdPair>& from, const std::vector<IdPair>& other) {
        for (size_t i = 0; i < from.size(); ++i) {
            if (i >= other.size() || from[i] != other[i])
                std::ranges::copy(from[i].ToArray(), std::inserter(ids, ids.end()));
        }
    };
    addGroups(links.before, links.after);
    // Each call only walks its first argument. The swapped calls find what exists only after the
    // change, such as a new group or a ground that has joined one.
    addGroups(links.after, links.before);
    addPairs(links.before.linkedHoleIdPairs, links.after.linkedHoleIdPairs);
    addPairs(links.after.linkedHoleIdPairs, links.before.linkedHoleIdPairs);
    return ids;
}

CellsToShow FindCellsToShow(const LevelChange& change, const LevelDefinition& definition) {
    CellsToShow cells;
    for (const auto& [coordinate, before, after] : change.cells)
        cells[coordinate] = {before.get(), after.get(), FirstDifference(before.get(), after.get())};
    if (!change.links)
        return cells;

    for (const std::string_view id : FindRelinked(*change.links)) {
        const TileObjectPtr object = definition.TileObjectWithId(id, false);
        // The old links can name objects that the edit has removed. They have no place in the
        // current definition.
        if (!object)
            continue;
        const Tile* tile = definition.TileAtCoordinate(object->startCoordinate).get();
        // Keeps the entry of a cell that the edit itself changed, with its two different tiles.
        // For another cell, the same tile serves as before and after, and the index starts at the
        // number of objects, meaning nothing to redo, until it is lowered below.
        CellToShow& cell = cells.try_emplace(tile->coordinate, tile, tile, tile->objects.size()).first->second;
        const auto place = std::ranges::find(tile->objects, object) - tile->objects.begin();
        // If the first difference is at 4 and a relinked hole is at 2, the cell is redone from 2.
        // That index fits both tiles, as they are equal below the first difference.
        cell.firstObject = std::min(cell.firstObject, static_cast<size_t>(place));
    }
    return cells;
}

// Plays the sound of a new object, unless its spawn animation plays it later, when the object touches the ground.
void PlayLandingSound(const LevelEntity& entity) {
    if (!entity.groundedComponent)
        Cues::PlaySound(entity, "landing_light");
    else if (!entity.skeletonAnimationComponent || !entity.skeletonAnimationComponent->isSpawning)
        Cues::PlaySound(entity, "landing_heavy");
}

} // namespace

void BuilderEntities::Follow(const LevelChange& change, const std::unordered_set<std::string>& droppedIds) {
    const CellsToShow cells = FindCellsToShow(change, _environment.Definition());
    Objects before;
    Objects after;
    // Collects the objects of all cells before touching any entity. An object that moved to
    // another cell is therefore found on both sides, and is restored instead of being erased and
    // placed.
    for (const auto& [coordinate, cell] : cells) {
        AddObjects(before, cell.before);
        AddObjects(after, cell.after);
    }

    // All removals come before the first addition, so the old entity of a moved object is gone
    // before one with the same id is created. Cells are walked backwards here and objects from the
    // top down, the reverse of the order in which they are added.
    for (const auto& [coordinate, cell] : cells | std::views::reverse) {
        if (cell.before)
            Remove(*cell.before, cell.firstObject, after, droppedIds);
    }
    for (const auto& [coordinate, cell] : cells) {
        if (cell.after)
            Add(*cell.after, cell.firstObject, before);
    }
}

void BuilderEntities::Remove(const Tile& tile, size_t firstObject, const Objects& after,
                             const std::unordered_set<std::string>& droppedIds) {
    bool isCloudy = false;
    // The decrement in the condition keeps the unsigned index from wrapping: with 3 objects and
    // `firstObject` 1, it visits 2 and 1. If `firstObject` equals the size, the loop doesn't run.
    for (size_t i = tile.objects.size(); i-- > firstObject;) {
        const std::string& id = tile.objects[i]->id;
        LevelEntity* entity = _environment.EntityWithObjectId(id);
        if (!entity)
            continue; // unknown kinds have no entity
        // Checked first, so an object that is taken up makes its own sound even when `isQuiet` is
        // set, and is never treated as erased.
        if (id == takenUpId) {
            Cues::PlaySound(*entity, "take_up");
        } else if (!isQuiet && !after.contains(id)) {
            const bool isDropped = droppedIds.contains(id);
            Logger::Info("EntityPlacer", (isDropped ? "Dropping " : "Erasing ") + entity->tileObject->ToString());
            if (isDropped)
                Cues::Tell(Cue::Kind::Decal, *entity, "ripple");
            Cues::PlaySound(*entity, "erase");
            // True only for the first erased object, so a tile gets one cloud however many of its
            // objects vanish.
            if (!std::exchange(isCloudy, true))
                Cues::SpawnParticles(*entity, "RemoveCloudParticles");
        }
        // Runs after the cues, which still need the entity. Unchanged objects above the first
        // difference are removed, too; Add recreates them.
        _environment.RemoveEntity(*entity);
    }
}

void BuilderEntities::Add(const Tile& tile, size_t firstObject, const Objects& before) {
    for (size_t i = firstObject; i < tile.objects.size(); ++i) {
        const TileObject& object = *tile.objects[i];
        const auto former = before.find(object.id);
        // A quiet addition has no former object, so the object is compared with itself and no
        // change of features is found.
        if (isQuiet || former != before.end()) {
            Restore(object, former == before.end() ? object : *former->second);
        } else {
            Logger::Info("EntityPlacer", "Placing " + object.ToString());
            // Passes a clone, so that the entity doesn't share its object with the edited
            // definition.
            _environment.AddLevelEntities({object.Clone()});
            if (const LevelEntity* entity = _environment.EntityWithObjectId(object.id))
                PlayLandingSound(*entity);
        }
    }
}

// Recreates an entity. It starts with the former start features and then changes, so that the player sees the
// difference.
void BuilderEntities::Restore(const TileObject& object, const TileObject& before) {
    const TileObjectPtr copy = object.Clone();
    // Features are only compared if the kind of object stayed the same; after a change of name,
    // the entity starts directly with its new features.
    const bool hasNewFeatures =
        !isQuiet && object.name == before.name && object.StartFeatureMask() != before.StartFeatureMask();
    if (hasNewFeatures)
        copy->startFeatureMask = before.startFeatureMask;
    _environment.RestoreLevelEntities({copy});
    // Without new features, the entity isn't looked up and the function ends here.
    const LevelEntity* entity = hasNewFeatures ? _environment.EntityWithObjectId(copy->id) : nullptr;
    if (!entity)
        return;
    // Sets the new mask on the same copy that the environment was given, and does so before the
    // options are notified, so that they can read the new value.
    copy->startFeatureMask = object.startFeatureMask;
    entity->ForEach<IStartFeatureOption>([](IStartFeatureOption& option) { option.OnStartFeatureUpdated(); });
}

} // namespace warren
