#pragma once

namespace warren {

class EffectComponent;
class LevelEntity;

// Whether `source` would spread to `target` if their entities touched now. Both must be effects of the same element.
bool IsCatching(const EffectComponent& source, const EffectComponent& target);

// The following conditions can keep an effect from spreading between entities that touch.

bool IsShotOf(const LevelEntity& projectile, const LevelEntity& shooter);

// Whether the projectile is still outside the shield that protects the entity.
bool IsShieldedFromShot(const LevelEntity& entity, const LevelEntity& projectile);

// Whether the effects of `source` can reach the entity. If only one of the two entities is flat, they must stand on the
// same ground. Exception: a flat `source` needs no shared ground if `isSourceEffectFlat` is false.
bool DoEffectsReach(const LevelEntity& entity, const LevelEntity& source, bool isSourceEffectFlat);

} // namespace warren
