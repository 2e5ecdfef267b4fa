#pragma once

#include "level/TileLayer.h"

namespace warren {

class EntityView;
class LevelEntity;
class LevelView;

// Replaces the display of an entity until it leaves the level.
namespace LevelEntityDisplayHelper {

EntityView& AttachSkeletonDisplay(LevelView& levelView, const LevelEntity& entity);
// Same as AttachSkeletonDisplay(), because a figure knows how many sides it has.
EntityView& AttachDirectionalSkeletonDisplay(LevelView& levelView, const LevelEntity& entity);
// Keeps an existing sprite display unless `replace` is set.
EntityView& AttachSpriteDisplay(LevelView& levelView, const LevelEntity& entity, bool replace);

EntityView& AttachSpriteAnimationDisplay(LevelView& levelView, const LevelEntity& entity);

// Returns the layer in which the entity was drawn.
TileLayer DestroyDisplay(LevelView& levelView, const LevelEntity& entity);

// Call this when the rig's data has been replaced. Does nothing for an entity without a figure.
void UpdateDisplaySkeletonData(const LevelView& levelView, const LevelEntity& entity);

} // namespace LevelEntityDisplayHelper

} // namespace warren
