#pragma once

namespace warren {

class EffectComponent;
class LevelEntity;

// Whether the effect would pass on to the other, of the same element, if their entities touched now.
bool IsCatching(const EffectComponent& source, const EffectComponent& target);

// What keeps the effects of one entity from another although they touch.

bool IsShotOf(const LevelEntity& projectile, const LevelEntity& shooter);

// The projectile is still outside the shield that protects the entity.
bool IsShieldedFromShot(const LevelEntity& entity, const LevelEntity& projectile);

// Whether the effects of `source` get to the entity: where one of them lies flat, they must share ground.
bool DoEffectsReach(const LevelEntity& entity, const LevelEntity& source, bool isSourceEffectFlat);

} // namespace warren
