// From an empty level to one that others play.

#include "app/AppFixture.h"

#include "app/community/CommunityPlayScene.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "builder/operations/PlaceOperation.h"
#include "level/LocalBuilderItemManager.h"
#include "shell/BuilderWays.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Toggle.h"
#include "ui/pullout/PulloutPage.h"
#include "workshop/Workshop.h"
#include "workshop/builder/ZBPBuilderScene.h"
#include "workshop/publishing/MyLevelsPageContent.h"
#include "workshop/publishing/ValidationScene.h"

namespace warren {
namespace {

struct PublishingTest : AppTest {
    PublishingTest() {
        width = 640;
        height = 360;
    }

    void AddRooms(App& game) override {
        AppTest::AddRooms(game);
        AddWorkshop(game);
    }

    // Null until the scene is open.
    template<class T> T* Open() {
        return app->Transitioner().IsTransitioning() ? nullptr : program->GetScene().Find<T>();
    }

    // The rabbit's way leads past the gold to the portal.
    void BuildLevel(int goldCount) {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        (void)app->Builder()->CreateLevel();
        ASSERT_TRUE(WaitUntil([this] { return Open<ZBPBuilderScene>(); })) << Message();
        BuilderManager& manager = Open<ZBPBuilderScene>()->Manager();
        const Coordinate rabbit = manager.Definition().TileObjectWithName("rabbit").object->startCoordinate;
        for (int i = 1; i <= goldCount; ++i) {
            const TileObjectPtr gold = LocalBuilderItemManager::GetTileObject("gold");
            gold->startCoordinate = {rabbit.x + i, rabbit.y};
            manager.Do(std::make_unique<PlaceOperation>(*gold));
        }
        RunTicks(5);
        PressKey(SDL_SCANCODE_P);
        ASSERT_TRUE(WaitUntil([this] { return Open<ValidationScene>(); })) << ToastText();
        RunTicks(30);
    }

    void Walk(std::initializer_list<SDL_Scancode> keys) {
        for (const SDL_Scancode key : keys)
            PressKey(key, 12);
    }

    std::string Question() {
        const auto* displayer = ModalDisplayer::TopMostDisplayer(program->GetScene());
        const Modal* modal = displayer ? displayer->DisplayedModal() : nullptr;
        return modal ? modal->Owner().name : std::string();
    }
};

TEST_F(PublishingTest, ALevelIsWonByItsAuthorPublishedAndFoundAmongHisLevels) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3));
    Walk({SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT,
          SDL_SCANCODE_LEFT, SDL_SCANCODE_UP, SDL_SCANCODE_UP});
    ASSERT_TRUE(WaitUntil([this] { return Question() == "TagLevelModal"; })) << ToastText();
    RunTicks(20);
    Modal& tags = *Open<ValidationScene>()->Modals().DisplayedModal();
    Click(tags.ActionButton());
    EXPECT_EQ(ToastText(), "Choose one first");
    Click(*Child<ToggleGroup>(tags, "tags").Toggles()[1]);
    Click(tags.ActionButton());
    ASSERT_TRUE(WaitUntil([this] { return Question() == "LevelPublishedModal"; })) << ToastText();

    RunTicks(20);
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
    RunTicks(40);
    PressKey(SDL_SCANCODE_B);
    ASSERT_TRUE(WaitUntil([this] { return Open<ZBPBuilderScene>(); }));
    EXPECT_TRUE(Open<ZBPBuilderScene>()->Manager().CanUndo()) << "the history goes along";
    EXPECT_FALSE(Open<ZBPBuilderScene>()->Manager().HasChanges());
    RunTicks(40);
    while (!Question().empty()) // it is published: he is warned
        PressKey(SDL_SCANCODE_ESCAPE, 20);

    auto& scene = *Open<ZBPBuilderScene>();
    scene.DisplayPulloutMenu();
    auto* profile = PulloutMenuExtensions::LoadPage<ProfilePageContent>(scene.Menu(), ZBPageData::ZBPProfilePageData());
    ASSERT_TRUE(profile);
    SubPageContent& levels = *profile->SelectSubPageData(SubPageData::MyLevelsPageData);
    ScrollList& list = Child<ScrollList>(levels, "list");
    ASSERT_TRUE(WaitUntil([&] { return list.CellAt(0) != nullptr; })) << ToastText();
    RunTicks(30);
    Click(Child<Button>(*list.CellAt(0), "ToggleButton"));
    RunTicks(5);
    Click(Child<Button>(*list.CellAt(0), "StatsButton"));
    ASSERT_TRUE(WaitUntil([&] { return Child<Label>(*list.CellAt(0), "number").Shown() == "0"; }));
    Click(Child<Button>(*list.CellAt(0), "ReplaysButton"));
    const Label& toast = scene.Menu().Page().Toast().Text();
    EXPECT_TRUE(WaitUntil([&] { return toast.Shown() == "There is nothing to watch yet"; })) << toast.Shown();
}

TEST_F(PublishingTest, WithoutAllItsGoldAWinProvesNothing) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(2));
    Walk({SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, SDL_SCANCODE_UP,
          SDL_SCANCODE_UP});
    ASSERT_TRUE(WaitUntil([this] { return Open<ValidationScene>()->Manager().gameState->HasEnded(); }));
    ASSERT_TRUE(WaitUntil([this] { return !Open<ValidationScene>()->Manager().gameState->HasEnded(); }));
    EXPECT_EQ(Question(), "");
}

} // namespace
} // namespace warren
