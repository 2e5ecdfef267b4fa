#pragma once

namespace warren {

class App;

// Adds the kingdom, the levels of other players and the menu to the app.
void AddGame(App& app);

} // namespace warren
