// The screens of those who look after the game, as somebody meets them who doesn't.

#include "app/AppFixture.h"

#include "admin/Admin.h"
#include "admin/toolkit/AdminManagerScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"

namespace warren {
namespace {

struct ManagerScenesTest : AppTest {
    void AddRooms(App& game) override {
        AppTest::AddRooms(game);
        AddAdmin(game);
    }
};

TEST_F(ManagerScenesTest, WhoIsNoAdministratorIsAskedToLogInAndSeesNothing) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    for (const char* name : {"KingdomManagerScene", "StoreManagerScene", "RewardManagerScene",
                             "BuilderItemManagerScene", "BuilderGroupManagerScene"}) {
        app->Transitioner().TransitionToScene(name);
        const auto open = [&] {
            return !app->Transitioner().IsTransitioning() && app->Transitioner().SceneName() == name;
        };
        ASSERT_TRUE(WaitUntil(open)) << name;
        RunTicks(30);
        const auto& scene = *program->GetScene().Find<AdminManagerScene>();
        EXPECT_TRUE(scene.IsPulloutMenuDisplayed()) << name;
        EXPECT_EQ(scene.Menu().CurrentPageData(), ZBPageData::LoginPageData()) << name;
        EXPECT_EQ(Child<ScrollList>(*scene.GetCanvas().Owner().GetComponent<Element>(), "list").Count(), 0) << name;
    }
}

} // namespace
} // namespace warren
