#pragma once

namespace warren {

// What the program knows of its player and of his backend, until the next start: his files stay.
void ForgetPlayer();

} // namespace warren
