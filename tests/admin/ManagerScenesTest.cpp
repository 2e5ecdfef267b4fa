// Those who look after the game, in their screens.

#include "app/AppFixture.h"

#include "admin/Admin.h"
#include "admin/toolkit/AdminManagerScene.h"
#include "engine/Files.h"
#include "engine/graphics/Image.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/TextField.h"

namespace warren {
namespace {

struct ManagerScenesTest : AppTest {
    ManagerScenesTest() {
        width = 1280;
        height = 720;
    }

    void AddRooms(App& game) override {
        AppTest::AddRooms(game);
        AddAdmin(game);
    }

    void Open(const std::string& sceneName) {
        app->Transitioner().TransitionToScene(sceneName);
        ASSERT_TRUE(WaitUntil([this] { return !app->Transitioner().IsTransitioning() && Screen(); }));
    }
    AdminManagerScene* Screen() { return program->GetScene().Find<AdminManagerScene>(); }
};

TEST_F(ManagerScenesTest, Look) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    for (const char* name : {"KingdomManagerScene", "StoreManagerScene", "RewardManagerScene", "BuilderItemManagerScene", "BuilderGroupManagerScene"}) {
        Open(name);
        RunTicks(60);
        (void)WritePng(std::string("/tmp/lead/admin_") + name + ".png", program->TakePicture());
    }
}

} // namespace
} // namespace warren
