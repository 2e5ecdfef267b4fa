#pragma once

namespace warren {

class LevelEntity;

// What keeps the effects of one entity from another although they touch.

bool IsShotOf(const LevelEntity& projectile, const LevelEntity& shooter);

// The projectile is still outside the shield that protects the entity.
bool IsShieldedFromShot(const LevelEntity& entity, const LevelEntity& projectile);

// Whether the effects of `source` get to the entity: where one of them lies flat, they must share ground.
bool DoEffectsReach(const LevelEntity& entity, const LevelEntity& source, bool isSourceEffectFlat);

} // namespace warren
