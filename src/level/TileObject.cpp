/*
 * Implements the placed object: its ids, chained setters, copies, hash, comparison and stored
 * fields. Optional parts are mostly read through accessors that replace a missing value by 0 or an
 * invalid part by null, so that comparison treats these as the same. The kind is looked up in the
 * catalogue or copied from another object, and is not among the stored fields. The static
 * GenerateId creates the ids, and AssignRandomId stores them in the object.
 */
#include "level/TileObject.h"

#include "core/StringExtensions.h"
#include "engine/Record.h"
#include "engine/Reproducible.h"
#include "level/LocalBuilderItemManager.h"

#include <tuple>

namespace warren {

namespace {

constexpr int IdLength = 6;

// Empty text counts as 0, the same value that a missing optional part gets below.
int32_t HashOf(const std::string& text) {
    return text.empty() ? 0 : StringHash(text);
}

template<class Part> int32_t HashOf(const std::optional<Part>& part) {
    return part ? part->GetHashCode() : 0;
}

// Two missing parts are equal, and a missing part differs from a present one. Only two present
// parts are compared by value.
template<class Part> bool AreEqual(const Part* a, const Part* b) {
    return a && b ? *a == *b : a == b;
}

} // namespace

std::string TileObject::GenerateId(Random& random, const IsIdUsed& isUsed) {
    std::string id = StringExtensions::RandomAlphaNumericString(IdLength, random);
    // Draws again until an id is free. Without a test the first id is taken; a test that rejects
    // every id would keep this loop running forever.
    while (isUsed && isUsed(id))
        id = StringExtensions::RandomAlphaNumericString(IdLength, random);
    return id;
}

const std::string& TileObject::AssignRandomId(Random& random, const IsIdUsed& isUsed) {
    return id = GenerateId(random, isUsed);
}

std::string TileObject::ShortId() const {
    // An id with fewer than three characters is used whole, so an empty id gives an empty result.
    std::string shortId = id.substr(0, 3);
    // Changes only the letters a to z, independent of the locale: "a7xK2p" becomes "A7X".
    for (char& c : shortId)
        c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    return shortId;
}

TileObject& TileObject::WithStartRotation(float degrees) {
    startRotation = degrees;
    return *this;
}

TileObject& TileObject::WithStartFeatureAttributes(uint32_t mask) {
    startFeatureMask = mask;
    return *this;
}

TileObject& TileObject::WithOffState() {
    return WithStartFeatureAttributes(static_cast<uint32_t>(StartFeature::OffState));
}

TileObject& TileObject::WithRotationalMovement(int32_t movementSpeed, bool isClockwise) {
    return WithRotationalMovement(RotationalMovement{{movementSpeed}, isClockwise});
}

TileObject& TileObject::WithRotationalMovement(const RotationalMovement& movement) {
    rotationalMovement = movement;
    return *this;
}

TileObject& TileObject::WithPositionalMovement(int32_t movementSpeed, int32_t x, int32_t y) {
    PositionalMovement movement(Coordinate{x, y});
    movement.speed = movementSpeed;
    return WithPositionalMovement(movement);
}

TileObject& TileObject::WithPositionalMovement(const PositionalMovement& movement) {
    positionalMovement = movement;
    return *this;
}

TileObject& TileObject::WithStartCoordinate(int32_t x, int32_t y) {
    return WithStartCoordinate(Coordinate{x, y});
}

TileObject& TileObject::WithStartCoordinate(Coordinate coordinate) {
    startCoordinate = coordinate;
    return *this;
}

TileObjectPtr TileObject::ContainedObjectAsTileObject() const {
    if (!HasContainedObject())
        return nullptr;

    // Each call creates a new object, which takes over the id, name and start features of the
    // contents. The container itself is not changed, so it still holds them.
    auto object = std::make_shared<TileObject>(containedObject->name, containedObject->id);
    object->WithStartFeatureAttributes(containedObject->StartFeatureMask()).WithStartCoordinate(startCoordinate);
    // If the catalogue doesn't know the name, the object keeps the default kind, with type and
    // layer None.
    if (const auto kind = LocalBuilderItemManager::FindKind(object->name))
        object->SetKind(*kind);
    return object;
}

TileObjectPtr TileObject::Clone() const {
    // Copies every member first, including the id and the metadata, and then drops the invalid
    // parts. The copy thus has the same id as the original; call AssignRandomId on it if both are
    // to be in one level.
    auto copy = std::make_shared<TileObject>(*this);
    if (!HasPositionalMovement())
        copy->positionalMovement.reset();
    if (!HasRotationalMovement())
        copy->rotationalMovement.reset();
    if (!GetContainedObject())
        copy->containedObject.reset();
    return copy;
}

TileObjectPtr TileObject::ShallowCopy() const {
    // The empty id means that the copy equals no other object, not even the one it was made from.
    auto copy = std::make_shared<TileObject>(name, "");
    copy->SetKind(Kind());
    return copy;
}

std::string TileObject::ToString() const {
    const std::string rotation = startRotation ? FloatExtensions::ToString(*startRotation) : "";
    return "[" + id + "] [name: " + name + "] [startCoordinate: " + startCoordinate.Description() +
           "] [rotation: " + rotation + "]";
}

int32_t TileObject::GetHashCode() const {
    // Combines the linked ids into one value first, which then enters the main hash as a single
    // entry.
    SequenceHash links;
    for (const std::string& linkedId : linkedObjectIds)
        links.Add(HashOf(linkedId));

    // Hashes of stored levels exist, so adding or dropping a value here, or changing a number it
    // uses, makes new results differ from them.
    SequenceHash hash;
    hash.Add(HashOf(id));
    hash.Add(HashOf(name));
    hash.Add(startCoordinate.GetHashCode());
    hash.Add(musicNote ? *musicNote : StringHash("null")); // not 0 if there is none, because 0 is the first note
    hash.Add(FloatHash(StartRotation()));
    hash.Add(static_cast<int32_t>(StartFeatureMask()));
    hash.Add(HashOf(positionalMovement));
    hash.Add(HashOf(rotationalMovement));
    hash.Add(HashOf(containedObject));
    hash.Add(links.Value());
    hash.Add(static_cast<int32_t>(type));
    hash.Add(subType);
    hash.Add(static_cast<int32_t>(materialType));
    hash.Add(static_cast<int32_t>(elementalType));
    hash.Add(static_cast<int32_t>(layer));
    hash.Add(Speed());
    hash.Add(HashOf(tilesetInfo));
    return hash.Value();
}

bool TileObject::operator==(const TileObject& other) const {
    // Needed for more than speed: without it, an object with no id or no name would not even equal
    // itself.
    if (this == &other)
        return true;
    // A missing rotation equals 0 and a missing feature mask equals 0, because the accessors are
    // compared. Speed and music note are compared as optionals, so there a missing value differs
    // from 0. The metadata is left out.
    return !id.empty() && id == other.id && !name.empty() && name == other.name &&
           startCoordinate == other.startCoordinate && musicNote == other.musicNote &&
           StartRotation() == other.StartRotation() && StartFeatureMask() == other.StartFeatureMask() &&
           AreEqual(GetPositionalMovement(), other.GetPositionalMovement()) &&
           AreEqual(GetRotationalMovement(), other.GetRotationalMovement()) &&
           AreEqual(GetContainedObject(), other.GetContainedObject()) && linkedObjectIds == other.linkedObjectIds &&
           Kind() == other.Kind() && speed == other.speed && tilesetInfo == other.tilesetInfo;
}

// The coordinate and kind are not listed, so whoever reads an object has to set them: Tile::Insert
// sets the coordinate, and SetKind the kind.
template<> Record<TileObject> Describe() {
    return {
        {"id", &TileObject::id},
        {"name", &TileObject::name},
        {"musicNote", &TileObject::musicNote},
        {"startRotation", &TileObject::startRotation, Field::OmitEmpty},
        {"startFeatureMask", &TileObject::startFeatureMask, Field::OmitEmpty},
        {"positionalMovement", &TileObject::positionalMovement, Field::When<&TileObject::HasPositionalMovement>},
        {"rotationalMovement", &TileObject::rotationalMovement, Field::When<&TileObject::HasRotationalMovement>},
        {"containedObject", &TileObject::containedObject},
        {"linkedObjectIds", &TileObject::linkedObjectIds, Field::OmitEmpty},
        {"speed", &TileObject::speed},
        {"tilesetInfo", &TileObject::tilesetInfo},
    };
}

// The layer decides only within one cell, where Terrain (2) comes before Middle (4). For two
// objects in the same cell and layer, neither precedes the other.
bool PrecedesByCoordinate(const TileObject& a, const TileObject& b) {
    return std::tie(a.startCoordinate, a.layer) < std::tie(b.startCoordinate, b.layer);
}

} // namespace warren
