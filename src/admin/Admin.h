#pragma once

namespace warren {

class App;

// The screens of those who look after the game's content, for the program that puts the game together.
void AddAdmin(App& app);

} // namespace warren
