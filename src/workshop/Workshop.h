#pragma once

namespace warren {

class App;

// Adds the builder, and the pages for publishing levels, to the game.
void AddWorkshop(App& app);

} // namespace warren
