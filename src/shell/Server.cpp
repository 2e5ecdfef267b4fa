#include "shell/Server.h"

namespace warren {

// Not in the header: all clients would be compiled again wherever one is asked.
Server::Server(SceneObject& object) : _object(object) {}

} // namespace warren
