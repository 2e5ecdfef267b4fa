#pragma once

namespace warren {

class EntityView;
class LevelEntity;
class LevelView;

// Shows an entity that isn't in a level, e.g. on a card or in the player's hand. It looks as it does in a level after
// its spawn animation, but gets no ticks and has no neighbours.
EntityView& ShowOutsideLevel(LevelView& view, LevelEntity& entity);

} // namespace warren
