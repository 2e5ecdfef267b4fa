#pragma once

namespace warren {

class App;

// The kingdom, the levels of other players and the menu, for the program that puts the game together.
void AddGame(App& app);

} // namespace warren
