#pragma once

namespace warren {

class App;

// The builder's screens and publishing, for the program that puts the game together.
void AddWorkshop(App& app);

} // namespace warren
