#pragma once

namespace warren {

class App;

// Adds the screens and the console for administrators to the app.
void AddAdmin(App& app);

} // namespace warren
