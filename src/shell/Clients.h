#pragma once

namespace warren {

class SceneObject;

// Adds all clients of the backend to an object that exists as long as the program. `App::Client` finds them.
void AddClients(SceneObject& object);

} // namespace warren
