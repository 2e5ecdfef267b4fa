#pragma once

#include "engine/Task.h"

#include <functional>
#include <memory>

namespace warren {

struct BuilderContext;
class PulloutMenuScene;

// What both scenes of a visit do about changes that the backend doesn't have.
namespace LevelSaving {

// Sends the level as it was finalized last, and tells the player how that went. Whatever goes wrong, it is still here.
Task<bool> Save(std::shared_ptr<BuilderContext> visit);

// The player is about to leave.
void Ask(PulloutMenuScene& scene, const BuilderContext& visit, std::function<void()> save,
         std::function<void()> discard);

} // namespace LevelSaving

} // namespace warren
