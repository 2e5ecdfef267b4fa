#pragma once

#include <string_view>

// What this device keeps for its players lies in a folder of each. There was a time when all of it lay together.
//
// A move is one rename, so it may be broken off anywhere. Nothing that he has in his folder already is replaced: the
// rest follows once that is gone.
namespace warren::FileMigration {

// At each login, what says that it is his. That of others waits for them.
void TakeUp();

// The first edits didn't say whose they are: they go to whoever opens the level.
void TakeUpEdits(std::string_view levelId);

} // namespace warren::FileMigration
