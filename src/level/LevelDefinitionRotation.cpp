/*
 * Turns and mirrors a whole level around a pivot cell. Rotate builds one Turn and uses it both for
 * cells, relative to the pivot, and for movement vectors, relative to the origin, while TurnObject
 * also adjusts each object's own heading. The tiles leave the index before anything moves and
 * return to it at their new cells, and the cached data is refreshed last.
 */
#include "core/Direction.h"
#include "engine/StableMath.h"
#include "level/LevelDefinition.h"

namespace warren {

namespace {

// A counter-clockwise rotation around a cell, followed by mirroring at the axes through that cell.
struct Turn {
    int32_t sin;
    int32_t cos;
    bool mirrorX;
    bool mirrorY;

    Turn(int degrees, bool x, bool y) : mirrorX(x), mirrorY(y) {
        const double radians = degrees * 0.017453292519943295;
        // Rounding removes the floating-point residue: the cosine of 90 degrees comes out near
        // 6e-17 and becomes 0. Only multiples of 90 give a real rotation, since 45 degrees would
        // round both values to 1.
        sin = StableMath::ToInt(StableMath::RoundHalfToEven(StableMath::Sin(radians)));
        cos = StableMath::ToInt(StableMath::RoundHalfToEven(StableMath::Cos(radians)));
    }

    Coordinate Apply(Coordinate cell, Coordinate pivot) const {
        // The offsets are 64-bit so that the subtraction can't overflow. With 90 degrees (sin 1,
        // cos 0), the offset (1, 0) becomes (0, 1), so east turns to north; mirrorY would then
        // make it (0, -1).
        const int64_t x = int64_t(cell.x) - pivot.x;
        const int64_t y = int64_t(cell.y) - pivot.y;
        const int64_t turnedX = x * cos - y * sin;
        const int64_t turnedY = x * sin + y * cos;
        return pivot + Coordinate(static_cast<int32_t>(mirrorX ? -turnedX : turnedX),
                                  static_cast<int32_t>(mirrorY ? -turnedY : turnedY));
    }
};

// An object's own rotation is measured clockwise from north, so the counter-clockwise `degrees` are subtracted from it.
void TurnObject(TileObject& object, const Turn& turn, int degrees) {
    if (object.startRotation)
        object.startRotation = DirectionExtensions::ClampRotation(*object.startRotation - static_cast<float>(degrees));

    // Read after the turn, because mirroring follows the rotation. Mirroring in x swaps 90 and
    // 270, mirroring in y swaps 0 and 180, and a heading along the mirror axis stays.
    const float rotation = object.StartRotation();
    if (turn.mirrorX && (rotation == 90 || rotation == 270))
        object.startRotation = 360 - rotation;
    if (turn.mirrorY && (rotation == 0 || rotation == 180))
        object.startRotation = 180 - rotation;
    if (turn.mirrorX && object.tilesetInfo && !object.tilesetInfo->directionsString.empty())
        object.tilesetInfo->MirrorX();

    // A vector is a displacement, so it turns around the origin and not the pivot. One mirror
    // reverses the sense of a rotation; two together equal a half turn and keep it.
    if (object.HasPositionalMovement())
        object.positionalMovement->vector = turn.Apply(object.positionalMovement->vector, {});
    else if (object.HasRotationalMovement() && turn.mirrorX != turn.mirrorY)
        object.rotationalMovement->isClockwise = !object.rotationalMovement->IsClockwise();
}

} // namespace

void LevelDefinition::Rotate(Coordinate pivot, int degrees, bool mirrorX, bool mirrorY) {
    const Turn turn(degrees, mirrorX, mirrorY);

    // Every tile is removed before the first one moves. Otherwise a moved tile could take the
    // index entry of a tile still waiting at that cell, and removing the waiting one would then
    // erase the newcomer.
    for (const auto& tile : tiles)
        _index.Remove(*tile);
    for (const auto& tile : tiles) {
        tile->coordinate = turn.Apply(tile->coordinate, pivot);
        for (const TileObjectPtr& object : tile->objects) {
            object->startCoordinate = tile->coordinate;
            TurnObject(*object, turn, degrees);
        }
        _index.Add(tile);
    }

    if (mirrorX) {
        for (SpriteNameCoordinate& sand : sandSpriteNameCoordinates) {
            sand.coordinate = turn.Apply(sand.coordinate, pivot);
            sand.spriteName = DirectionExtensions::MirrorXDirectionString(sand.spriteName);
        }
    }

    for (auto& [id, group] : linkedGroundGroupById) {
        if (group.positionalMovement && group.positionalMovement->IsValid())
            group.positionalMovement->vector = turn.Apply(group.positionalMovement->vector, {});
    }
    UpdateCachedData();
}

} // namespace warren
