#pragma once

namespace warren {

class EntityView;
class LevelEntity;
class LevelView;

// Shows an entity that is in no level, as it will stand there once it has come to rest: on a card, or in the player's
// hand. No tick reaches it, and it has no neighbours.
EntityView& ShowOutsideLevel(LevelView& view, LevelEntity& entity);

} // namespace warren
