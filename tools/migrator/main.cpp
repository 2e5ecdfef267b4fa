// Gives the levels of a backend the hash of this version: migrator [SERVER_URL]
//
// Its exit code says how that went; see LevelMigratorScene.h. WARREN_TEST_EMAIL and WARREN_TEST_PASSWORD name an
// administrator.

#include "admin/unattended/LevelMigratorScene.h"
#include "engine/SceneObject.h"

int main(int count, char** words) {
    using namespace warren;
    return UnattendedScene::Run(count > 1 ? words[1] : "", [](SceneObject& object) -> UnattendedScene& {
        return object.AddComponent<LevelMigratorScene>();
    });
}
