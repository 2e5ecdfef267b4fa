#pragma once

namespace warren {

class LevelEntity;

// Entities shrink while they enter a hole or a portal, and grow when they come out.
namespace Passage {

// The size at which the entity is drawn, from 0 (invisible) to 1 (full size). `tickProgress` is
// LevelView::TickProgress().
float SizeOf(const LevelEntity& entity, float tickProgress);

// Whether the entity stands in a portal, open or closed.
bool StandsInPortal(const LevelEntity& entity);

} // namespace Passage

} // namespace warren
