#pragma once

namespace warren {

class SceneObject;

// All clients of the backend, as components of one object that lives as long as the program. `App::Client` finds them.
void AddClients(SceneObject& object);

} // namespace warren
