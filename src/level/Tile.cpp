/*
 * Finds, adds and removes the objects of one cell. The lookups share FirstObject, so the order of
 * the list decides which of several matches is returned. Both Remove overloads look the object up
 * and then pass it to Take, which erases it. The order also counts for equality, so two tiles with
 * the same objects in a different order are unequal until SortObjects brings them into line.
 */
#include "level/Tile.h"

#include "core/ListExtensions.h"
#include "core/Logger.h"
#include "engine/RecordJson.h"

#include <algorithm>

namespace warren {

namespace {

template<class Test> const TileObjectPtr& FirstObject(const Tile& tile, Test test) {
    // Lets the function return a reference even without a match. Otherwise the reference points
    // into the list, so adding or erasing objects can invalidate it.
    static const TileObjectPtr None;
    const auto found =
        std::ranges::find_if(tile.objects, [&test](const TileObjectPtr& object) { return test(*object); });
    return found == tile.objects.end() ? None : *found;
}

// Takes `object` by value, because a reference might refer to the element that is erased.
TileObjectPtr Take(Tile& tile, TileObjectPtr object) {
    // Looks for the pointer itself, which must be in the list, because erasing the end iterator is
    // undefined.
    tile.objects.erase(std::ranges::find(tile.objects, object));
    return object;
}

} // namespace

const TileObjectPtr& Tile::ObjectForType(TileObjectType type) const {
    return FirstObject(*this, [type](const TileObject& object) { return object.type == type; });
}

const TileObjectPtr& Tile::ObjectInLayer(TileLayer layer) const {
    return FirstObject(*this, [layer](const TileObject& object) { return object.layer == layer; });
}

const TileObjectPtr& Tile::ObjectForObstacleType(ObstacleType type) const {
    return FirstObject(*this, [type](const TileObject& object) { return object.IsObstacleType(type); });
}

const TileObjectPtr& Tile::ObjectSimilarTo(const TileObject& other) const {
    return FirstObject(*this, [&other](const TileObject& object) {
        // Gives a copy of the kind the candidate's layer, so that only type, subtype, material and
        // element decide.
        TileObjectKind kind = other.Kind();
        kind.layer = object.layer;
        return kind == object.Kind();
    });
}

bool Tile::HasSolidGround() const {
    const TileObjectPtr& ground = GroundObject();
    return ground && ground->IsGroundType(GroundType::Solid);
}

bool Tile::Contains(const TileObject& object) const {
    return FirstObject(*this, [&object](const TileObject& other) { return other.id == object.id; }) != nullptr;
}

// The object is shared, so its new coordinate is seen by all its holders. It must not be null.
void Tile::Insert(const TileObjectPtr& object) {
    object->startCoordinate = coordinate;
    objects.push_back(object);
}

// Needs full equality, unlike Contains: a copy with the same id but another rotation is not found.
TileObjectPtr Tile::Remove(const TileObject& object) {
    const TileObjectPtr& found = FirstObject(*this, [&object](const TileObject& other) { return other == object; });
    if (found)
        return Take(*this, found);

    LogError(*this, "TileObject does not exist in Tile: " + ToJson(object) + "\nActual tile: " + ToJson(*this));
    return nullptr;
}

TileObjectPtr Tile::Remove(TileLayer layer) {
    const TileObjectPtr& found = ObjectInLayer(layer);
    if (found)
        return Take(*this, found);

    LogError(*this, "TileObject does not exist in Layer: " + std::string(NameOf(layer)));
    return nullptr;
}

void Tile::SortObjects() {
    std::ranges::stable_sort(objects, {}, [](const TileObjectPtr& object) { return object->layer; });
}

std::string Tile::ToString() const {
    return coordinate.Description() + ", " + std::to_string(objects.size()) + " objects";
}

int32_t Tile::GetHashCode() const {
    SequenceHash hash;
    hash.Add(coordinate.GetHashCode());
    hash.Add(ListExtensions::GetSequenceHashCode(objects, &TileObject::GetHashCode));
    return hash.Value();
}

bool Tile::operator==(const Tile& other) const {
    // Compares the objects themselves, because comparing the shared pointers would only compare
    // addresses.
    const auto areEqual = [](const TileObjectPtr& a, const TileObjectPtr& b) { return *a == *b; };
    return coordinate == other.coordinate && std::ranges::equal(objects, other.objects, areEqual);
}

template<> Record<Tile> Describe() {
    return {
        {"coordinate", &Tile::coordinate, Field::Required},
        {"objects", &Tile::objects},
    };
}

} // namespace warren
