#pragma once

#include "core/Coordinate.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/ContainedTileObject.h"
#include "level/Movement.h"
#include "level/StartFeature.h"
#include "level/TileObjectKind.h"
#include "level/TilesetInfo.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Random;

struct TileObject;
using TileObjectPtr = std::shared_ptr<TileObject>;

// An object placed in a level. The level, the object's entity and the builder share it.
//
// Its kind comes from the catalogue by name, and is never stored. Once it is in a level, change `id`, `linkedObjectIds`
// and `containedObject` only through the LevelDefinition, which has an index of them.
struct TileObject : TileObjectKind {
    std::string id;
    std::string name;
    Coordinate startCoordinate; // the coordinate of its tile; never stored
    std::optional<int32_t> musicNote;
    std::optional<float> startRotation; // in degrees, clockwise from north
    std::optional<uint32_t> startFeatureMask;
    std::optional<PositionalMovement> positionalMovement; // ignored for ground that belongs to a group
    std::optional<RotationalMovement> rotationalMovement;
    std::optional<ContainedTileObject> containedObject;
    std::vector<std::string> linkedObjectIds; // what a switch drives, or the partner of a hole
    std::optional<int32_t> speed;
    std::optional<TilesetInfo> tilesetInfo;
    OrderedMap<std::string> metadata; // data of the running game, such as the player's id; never stored

    TileObject() = default;
    TileObject(std::string_view entityName, std::string_view objectId) : id(objectId), name(entityName) {}

    using IsIdUsed = std::function<bool(std::string_view id)>;

    // Returns six random characters for which `isUsed` is false.
    static std::string GenerateId(Random& random, const IsIdUsed& isUsed = {});
    const std::string& AssignRandomId(Random& random, const IsIdUsed& isUsed = {});

    // The first three characters of the id, in upper case.
    std::string ShortId() const;

    float StartRotation() const { return startRotation.value_or(0); }
    Direction StartDirection() const { return DirectionHelper::DirectionFromRotation(StartRotation()); }
    void SetStartDirection(Direction direction) { startRotation = DirectionExtensions::ToDegrees(direction); }

    // Chained setters: each changes the object and returns it.
    TileObject& WithStartRotation(float degrees);
    TileObject& WithStartFeatureAttributes(uint32_t mask); // replaces the whole mask
    TileObject& WithOffState();                            // clears all other start features
    TileObject& WithRotationalMovement(int32_t movementSpeed, bool isClockwise);
    TileObject& WithRotationalMovement(const RotationalMovement& movement);
    TileObject& WithPositionalMovement(int32_t movementSpeed, int32_t x, int32_t y);
    TileObject& WithPositionalMovement(const PositionalMovement& movement);
    TileObject& WithStartCoordinate(int32_t x, int32_t y);
    TileObject& WithStartCoordinate(Coordinate coordinate);

    uint32_t StartFeatureMask() const { return startFeatureMask.value_or(0); }
    int32_t Speed() const { return speed.value_or(0); }

    // Invalid movements and contents count as missing.
    bool HasPositionalMovement() const { return positionalMovement && positionalMovement->IsValid(); }
    bool HasRotationalMovement() const { return rotationalMovement && rotationalMovement->IsValid(); }
    const PositionalMovement* GetPositionalMovement() const {
        return HasPositionalMovement() ? &*positionalMovement : nullptr;
    }
    const RotationalMovement* GetRotationalMovement() const {
        return HasRotationalMovement() ? &*rotationalMovement : nullptr;
    }
    const ContainedTileObject* GetContainedObject() const {
        return containedObject && containedObject->IsValid() ? &*containedObject : nullptr;
    }

    // False if the contained object has no id, because it can't be released then.
    bool HasContainedObject() const { return containedObject && !containedObject->id.empty(); }

    bool HasStartFeatures() const { return StartFeatureMask() != 0; }
    bool HasStartFeature(StartFeature feature) const { return StartFeatureMask() & static_cast<uint32_t>(feature); }
    bool BeginsInEngineOffState() const { return HasStartFeature(StartFeature::EngineOffState); }

    // Creates the object that this container holds, on the container's cell. Null if the container is empty.
    TileObjectPtr ContainedObjectAsTileObject() const;

    // Copies the object without invalid movements and contents.
    TileObjectPtr Clone() const;

    // Copies only the name and the kind.
    TileObjectPtr ShallowCopy() const;

    std::string ToString() const;
    int32_t GetHashCode() const;

    // An object without an id is equal only to itself.
    bool operator==(const TileObject& other) const;
};

template<> Record<TileObject> Describe();

// Sorts by row, column and layer.
bool PrecedesByCoordinate(const TileObject& a, const TileObject& b);

} // namespace warren
