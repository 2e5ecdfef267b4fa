#pragma once

#include "engine/Task.h"

#include <functional>
#include <memory>

namespace warren {

struct BuilderContext;
class PulloutMenuScene;
class UnsavedEdits;

// What both scenes of a visit do about changes that the backend doesn't have.
namespace LevelSaving {

// Sends the level as it was finalized last, and tells the player how that went. Whatever goes wrong, it is still here.
// Several look after the game's own levels. False once another has saved the level since this visit has it: then the
// builder is told, and has his way when he tries again.
Task<bool> MayReplaceStored(std::shared_ptr<BuilderContext> visit);

Task<bool> Save(std::shared_ptr<BuilderContext> visit);

// The player is about to leave.
void Ask(PulloutMenuScene& scene, const BuilderContext& visit, std::function<void()> save,
         std::function<void()> discard);

// The player has just opened the level, and an earlier run that ended badly has left edits of it. Brought back, they
// are one step. All must live as long as the scene.
void OfferUnsavedEdits(PulloutMenuScene& scene, const BuilderContext& visit, UnsavedEdits& edits,
                       std::function<void()> onThemeChanged);

} // namespace LevelSaving

} // namespace warren
