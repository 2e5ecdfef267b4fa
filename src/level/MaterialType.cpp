/*
 * Ranks materials by hardness and derives asset names from them. The comparisons of objects first
 * check that both have a hardness, then compare the ranks. Metal and gold share a rank, so neither
 * is harder than the other, but each is harder or equal.
 */
#include "level/MaterialType.h"

#include "core/Logger.h"
#include "level/TileObject.h"

namespace warren::MaterialTypeExtensions {

namespace {

bool AreComparable(const TileObject* a, const TileObject* b) {
    if (IsHardnessComparable(a) && IsHardnessComparable(b))
        return true;

    // Null is allowed here and appears as empty text in the warning.
    const auto text = [](const TileObject* object) { return object ? object->ToString() : std::string(); };
    Logger::Warn("MaterialType", "Cannot compare hardness: " + text(a) + " to " + text(b));
    return false;
}

} // namespace

int HardnessByMaterialType(MaterialType material) {
    switch (material) {
    case MaterialType::Wood:
        return 1;
    case MaterialType::Stone:
        return 2;
    case MaterialType::Metal:
    case MaterialType::Gold:
        return 3;
    default:
        return 0;
    }
}

bool IsHardnessComparable(const TileObject* object) {
    return object && HardnessByMaterialType(object->materialType) > 0;
}

bool IsHarderThan(const TileObject* a, const TileObject* b) {
    // AreComparable() must come first: it rules out null before the materials are read.
    return AreComparable(a, b) && HardnessByMaterialType(a->materialType) > HardnessByMaterialType(b->materialType);
}

bool IsHarderOrEqualTo(const TileObject* a, const TileObject* b) {
    return AreComparable(a, b) && HardnessByMaterialType(a->materialType) >= HardnessByMaterialType(b->materialType);
}

bool IsSoftish(MaterialType material) {
    return material == MaterialType::Player || material == MaterialType::Enemy || material == MaterialType::Bomb;
}

std::string ToAssetName(MaterialType material) {
    std::string name(NameOf(material));
    if (!name.empty())
        name[0] = static_cast<char>(name[0] + ('a' - 'A'));
    return name;
}

std::string DestroySoundResourcePath(MaterialType material) {
    // For wood, this gives "Audio/SoundFX/Materials/wood_destroy".
    return "Audio/SoundFX/Materials/" + ToAssetName(material) + "_destroy";
}

} // namespace warren::MaterialTypeExtensions
