#pragma once

#include "backend/records/PlayLevel.h"
#include "engine/Task.h"

namespace warren {

class App;

// Who gets a level again that he has won has won all that others have built.
namespace AllLevelsWon {

// He is told so. False when he stays where he is, or builds a level himself, instead of playing that one once more.
Task<bool> PlaysOnceMore(App& app, CommunityPlayLevelResponse known);

} // namespace AllLevelsWon

} // namespace warren
