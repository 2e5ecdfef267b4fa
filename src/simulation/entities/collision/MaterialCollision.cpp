/*
 * Finds the particles and sound for two colliding materials in a fixed table. Both materials are
 * first normalised, gold to metal and then into enum order, so that one row serves both orders of
 * a pair. The results are views of string literals and stay valid for the whole run.
 */
#include "simulation/entities/collision/MaterialCollision.h"

#include <algorithm>
#include <iterator>

namespace warren {

namespace {

// The softer material must not come after the harder one in MaterialType, or the lookup can't find
// the row.
struct MaterialPair {
    MaterialType softer;
    MaterialType harder;
    MaterialCollision collision;
};

// Has no sound, because the entity that bumps into something already plays one.
constexpr MaterialCollision Bump = {"BumpParticles", ""};

constexpr MaterialPair MaterialCollisionPairs[] = {
    {MaterialType::Player, MaterialType::Bomb, Bump},
    {MaterialType::Player, MaterialType::Wood, Bump},
    {MaterialType::Player, MaterialType::Stone, Bump},
    {MaterialType::Player, MaterialType::Metal, Bump},
    {MaterialType::Player, MaterialType::Holy, Bump},
    {MaterialType::Player, MaterialType::Ice, Bump},
    {MaterialType::Ground, MaterialType::Ground, {"DustCollisionParticles", "collision_ground"}},
    {MaterialType::Wood, MaterialType::Wood, {"WoodCollisionParticles", "collision_wood"}},
    {MaterialType::Wood, MaterialType::Stone, {"WoodCollisionParticles", "collision_wood_stone"}},
    {MaterialType::Wood, MaterialType::Metal, {"WoodCollisionParticles", "collision_wood_metal"}},
    {MaterialType::Stone, MaterialType::Stone, {"StoneCollisionParticles", "collision_stone"}},
    {MaterialType::Stone, MaterialType::Metal, {"SparkCollisionParticles", "collision_stone_metal"}},
    {MaterialType::Metal, MaterialType::Metal, {"SparkCollisionParticles", "collision_metal"}},
    {MaterialType::Metal, MaterialType::Holy, {"HolyCollisionParticles", "collision_holy"}},
    {MaterialType::Metal, MaterialType::Ice, {"IceCollisionParticles", "collision_ice"}},
};

// Gold looks and sounds like other metals when it is hit.
MaterialType WithoutGold(MaterialType material) {
    return material == MaterialType::Gold ? MaterialType::Metal : material;
}

} // namespace

MaterialCollision MaterialCollisionOf(MaterialType a, MaterialType b) {
    // Gold and Wood become Metal and Wood, then Wood and Metal, which finds
    // "collision_wood_metal". The braces matter: this form of minmax returns copies, while the one
    // with two arguments would return references to temporaries.
    const auto [softer, harder] = std::minmax({WithoutGold(a), WithoutGold(b)});
    const auto row = std::ranges::find_if(MaterialCollisionPairs, [softer, harder](const MaterialPair& entry) {
        return entry.softer == softer && entry.harder == harder;
    });
    // A pair without a row, such as Player and Player, yields empty particles and an empty sound.
    return row == std::end(MaterialCollisionPairs) ? MaterialCollision() : row->collision;
}

} // namespace warren
