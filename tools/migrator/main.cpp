// Updates the hashes of a backend's levels to this version of the game.

#include "admin/unattended/LevelMigratorScene.h"
#include "core/CommandLine.h"
#include "engine/SceneObject.h"

namespace {

constexpr const char* Usage =
    "usage: migrator [SERVER_URL]\n"
    "WARREN_TEST_EMAIL and WARREN_TEST_PASSWORD name an administrator of the server. The exit "
    "code is 0 when all levels are done.";

} // namespace

int main(int count, char** words) {
    using namespace warren;
    return RunProgram(Usage, count, words, [](CommandLine line) {
        // Without an argument the list is empty, so Run gets an empty URL instead of server[0].
        const std::vector<std::string> server = line.TakeRest(1);
        // Run calls the inner function with the object that is to carry the scene, and what Run
        // returns is handed back to RunProgram.
        return UnattendedScene::Run(server.empty() ? "" : server[0], [](SceneObject& object) -> UnattendedScene& {
            return object.AddComponent<LevelMigratorScene>();
        });
    });
}
