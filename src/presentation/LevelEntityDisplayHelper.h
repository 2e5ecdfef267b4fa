#pragma once

#include "level/TileLayer.h"

namespace warren {

class EntityView;
class LevelEntity;
class LevelView;

// Gives an entity of a level another display than that of its kind, until it leaves the level.
namespace LevelEntityDisplayHelper {

EntityView& AttachSkeletonDisplay(LevelView& levelView, const LevelEntity& entity);
// The same: a figure uses as many sides as are drawn of it.
EntityView& AttachDirectionalSkeletonDisplay(LevelView& levelView, const LevelEntity& entity);
// Without `replace` an entity that has such a display keeps it.
EntityView& AttachSpriteDisplay(LevelView& levelView, const LevelEntity& entity, bool replace);
EntityView& AttachSpriteAnimationDisplay(LevelView& levelView, const LevelEntity& entity);

// Returns the layer in which the entity was drawn.
TileLayer DestroyDisplay(LevelView& levelView, const LevelEntity& entity);

// Takes the present figure of its name. Nothing for an entity that is shown without one.
void UpdateDisplaySkeletonData(const LevelView& levelView, const LevelEntity& entity);

} // namespace LevelEntityDisplayHelper

} // namespace warren
