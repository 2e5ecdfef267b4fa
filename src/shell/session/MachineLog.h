#pragma once

namespace warren {

struct Screen;

// Writes down which game runs on what: whoever reads a player's log has neither before him.
void LogMachine(const Screen& screen);

} // namespace warren
