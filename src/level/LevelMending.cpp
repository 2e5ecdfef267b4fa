/*
 * Checks the content of a level and repairs it in place. Mender first rejects impossible sizes,
 * before it has changed anything, and then mends the theme, tiles, ids, ground groups and settings
 * in that order, because later steps rely on earlier ones. Note collects what was repaired in one
 * text, which is returned with the result.
 */
#include "level/LevelMending.h"

#include "engine/TextMap.h"
#include "level/LevelDefinition.h"

#include <algorithm>
#include <string_view>

namespace warren {

namespace {

constexpr int32_t MusicNoteCount = 12;

class Mender {
public:
    Mender(LevelContent& content, const FindKind& findKind) : _content(content), _findKind(findKind) {}

    LevelMending Mend() {
        if (std::optional<Failure> failure = CheckSize())
            return {std::move(failure), {}};

        // Has to look at the theme before the next step replaces it.
        if (NameOf(_content.theme).empty())
            Note(1, "unknown theme");
        _content.theme = MendTheme(_content.theme);

        const auto isOutside = [this](const std::shared_ptr<Tile>& tile) {
            const Coordinate cell = tile->coordinate;
            return cell.x < 0 || cell.x >= _content.gridSize.x || cell.y < 0 || cell.y >= _content.gridSize.y;
        };
        // Goes before MendIds, so that an object on a dropped tile can't claim an id and force a
        // new one on an object that stays.
        Note(std::erase_if(_content.tiles, isOutside), "tile outside the grid");

        MendIds();
        MendGroups();
        MendSettings();
        return {{}, std::move(_changes)};
    }

private:
    std::optional<Failure> CheckSize() const {
        if (std::optional<Failure> failure = CheckGridSize(_content.gridSize))
            return failure;
        size_t objectCount = 0;
        // Counts the objects on all tiles, including tiles outside the grid, which are still
        // present here. Objects contained in others aren't counted.
        for (const auto& tile : _content.tiles)
            objectCount += tile->objects.size();
        if (objectCount > LevelDefinition::MaxObjects)
            return Failure{std::to_string(objectCount) + " objects are too many"};
        return {};
    }

    // If several objects have the same id, the first one keeps the id and all links to it. The others get new ids,
    // which are the same each time the level is read, because replays refer to objects by id.
    void MendIds() {
        TextSet used;
        size_t duplicateCount = 0;
        // Empty ids are left alone and may repeat. The counter is shared by all ids: "c", "c",
        // "d", "d" become "c", "c-1", "d", "d-2". The loop goes on while a new id is itself taken.
        const auto mend = [&used, &duplicateCount](std::string& id) {
            if (id.empty() || used.insert(id).second)
                return;
            std::string fresh;
            do {
                fresh = id + "-" + std::to_string(++duplicateCount);
            } while (!used.insert(fresh).second);
            id = std::move(fresh);
        };

        for (const auto& tile : _content.tiles) {
            for (const TileObjectPtr& object : tile->objects)
                mend(object->id);
        }
        // Contained objects have a pass of their own after all the objects on tiles, so they can't
        // take an id away from one of those.
        for (const auto& tile : _content.tiles) {
            for (const TileObjectPtr& object : tile->objects) {
                if (object->containedObject)
                    mend(object->containedObject->id);
            }
        }
        Note(duplicateCount, "id used twice");
    }

    // Removes everything but ground from ground groups, because the game lets entities hop from one member to the next.
    void MendGroups() {
        if (_content.linkedGroundGroupById.IsEmpty())
            return;
        // The set holds views into the ids of the objects, so no id may change while it is in use.
        // It also needs the unique ids from MendIds: with duplicates, a ground would be dropped
        // for sharing its id with something else.
        std::unordered_set<std::string_view, TextHash> notGroundIds;
        for (const auto& tile : _content.tiles) {
            for (const TileObjectPtr& object : tile->objects) {
                // An object whose name has no known kind stays in its group. A contained object is
                // taken out whatever its kind is.
                const auto kind = _findKind(object->name);
                if (kind && !kind->IsGround())
                    notGroundIds.insert(object->id);
                if (object->containedObject)
                    notGroundIds.insert(object->containedObject->id);
            }
        }
        size_t count = 0;
        for (auto& [groupId, group] : _content.linkedGroundGroupById)
            count +=
                std::erase_if(group.groundObjectIds, [&](const std::string& id) { return notGroundIds.contains(id); });
        Note(count, "no ground in a group of grounds");
    }

    void MendSettings() {
        for (const auto& tile : _content.tiles) {
            for (const TileObjectPtr& object : tile->objects)
                MendSettings(*object);
        }
        for (auto& [id, group] : _content.linkedGroundGroupById)
            MendMovement(group.positionalMovement);
        // The counters run over all objects and groups first, so each kind of repair appears once
        // in the text.
        Note(_movementCount, "movement that can't be");
        Note(_noteCount, "unknown music note");
    }

    void MendSettings(TileObject& object) {
        // Impossible movements are removed and counted first. Those without effect are then
        // dropped without a count, so they don't appear among the changes.
        MendMovement(object.positionalMovement);
        // Removes movements without effect. They aren't saved, but would change the hash until the level is saved.
        if (!object.HasPositionalMovement())
            object.positionalMovement.reset();
        if (!object.HasRotationalMovement())
            object.rotationalMovement.reset();
        // Valid notes are 0 to 11; any other value is removed, not moved into the range.
        if (object.musicNote && (*object.musicNote < 0 || *object.musicNote >= MusicNoteCount)) {
            object.musicNote.reset();
            ++_noteCount;
        }
    }

    void MendMovement(std::optional<PositionalMovement>& movement) {
        constexpr int32_t Farthest = LevelDefinition::MaxGridSide;
        if (!movement)
            return;
        const Coordinate way = movement->vector;
        // A duration of 0 counts as an unknown speed only if the movement is otherwise valid. The
        // distance is checked in either case.
        const bool hasUnknownSpeed = movement->IsValid() && movement->TickDuration() == 0;
        // The limits are inclusive: a component of exactly Farthest, in either direction, is kept.
        if (hasUnknownSpeed || way.x < -Farthest || way.x > Farthest || way.y < -Farthest || way.y > Farthest) {
            movement.reset();
            ++_movementCount;
        }
    }

    // A count of 0 adds nothing, so the text stays empty if nothing was repaired. Otherwise it
    // reads like "1 x unknown theme, 2 x id used twice".
    void Note(size_t count, const char* change) {
        if (count > 0)
            _changes += (_changes.empty() ? "" : ", ") + std::to_string(count) + " x " + change;
    }

    // Both references belong to the caller of MendLevel, so a Mender must not outlive that call.
    LevelContent& _content;
    const FindKind& _findKind;
    size_t _movementCount = 0;
    size_t _noteCount = 0;
    std::string _changes;
};

} // namespace

std::optional<Failure> CheckGridSize(Coordinate size) {
    constexpr int32_t MaxSide = LevelDefinition::MaxGridSide;
    if (size.x < 1 || size.y < 1 || size.x > MaxSide || size.y > MaxSide)
        return Failure{"a grid of " + std::to_string(size.x) + " x " + std::to_string(size.y) + " is impossible"};
    return {};
}

LevelMending MendLevel(LevelContent& content, const FindKind& findKind) {
    return Mender(content, findKind).Mend();
}

Theme MendTheme(Theme theme) {
    return std::ranges::find(ThemeHelper::AllThemes, theme) == ThemeHelper::AllThemes.end() ? Theme::Forest : theme;
}

} // namespace warren
