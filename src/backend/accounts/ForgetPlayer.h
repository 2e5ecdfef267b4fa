#pragma once

namespace warren {

// Clears what the program has in memory about the player and the backend. The player's files stay.
void ForgetPlayer();

} // namespace warren
