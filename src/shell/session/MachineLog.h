#pragma once

namespace warren {

struct Screen;

// Logs the game's version and details of the device, which help to understand the logs of players.
void LogMachine(const Screen& screen);

} // namespace warren
