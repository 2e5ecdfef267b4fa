// One player, his game here and a phone: what he does there is seen here.

#include "AuthorFixture.h"
#include "client/TestClient.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/LevelEditing.h"
#include "backend/records/Market.h"
#include "backend/records/UserData.h"
#include "core/SharedRandom.h"
#include "core/TransformExtensions.h"
#include "level/LevelFactory.h"
#include "server/Database.h"
#include "server/LocalBackend.h"

namespace warren {
namespace {

struct TwoDevicesTest : AuthorFixture {
    std::unique_ptr<LocalBackend> backend;
    std::unique_ptr<TestClient> phone;

    ~TwoDevicesTest() override { Close(); }

    void Begin() {
        LocalBackend::Settings settings;
        settings.data.folder = folder.Path() / "theirs";
        backend = std::make_unique<LocalBackend>(settings);
        Start(backend->Url());
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        phone = std::make_unique<TestClient>(backend->Port(), ServerContext::Instance().deviceToken);
        phone->cookie = ServerContext::Instance().cookie;
        Change("UPDATE users SET data = json_set(data, '$.inventory.gold', 2000)");
        ComeBack();
        ASSERT_TRUE(WaitUntil([] { return UserData::Current().inventory.gold == 2000; }));
    }

    void Change(Sql sql) {
        Database data(folder.Path() / "theirs" / "backend.sqlite");
        data.Transaction([&] { data.Run(sql); });
    }
    TestClient::Answer OnPhone(const std::string& verb, const std::string& path, const std::string& json = "") {
        TestClient::Answer answer = phone->Send(verb, path, json);
        EXPECT_EQ(answer.status, 200) << path << " " << answer.body;
        return answer;
    }
    void BuyOnPhone(const std::string& product, int64_t price) {
        CreatePurchaseRequest wish;
        wish.purchase.storeProduct = product;
        wish.price = {price, CurrencyType::Gold};
        const auto begun = OnPhone("POST", "/purchases", ToJson(wish)).As<CreatePurchaseResponse>();
        OnPhone("PUT", "/purchases/" + begun.id + "/validate");
    }

    Level MakeTower() {
        Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
        level.name = "Tower";
        const auto made = Await(app->Client<ZBPRemoteLevelManager>().CreateLevel(level, nullptr));
        return made.success ? made.success->responseObject : Level();
    }

    void ComeBack() {
        for (const Uint8 change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED}) {
            SDL_Event event = EventOf(SDL_WINDOWEVENT);
            event.window.event = change;
            SDL_PushEvent(&event);
            RunTicks(3);
        }
    }
    PulloutMenu& Menu() { return program->GetScene().Find<PulloutMenuScene>()->Menu(); }
    void OpenPage(const PulloutPageData* page, std::string_view tab = {}) {
        auto& scene = *program->GetScene().Find<PulloutMenuScene>();
        scene.DisplayPulloutMenu(page);
        if (!tab.empty())
            static_cast<TabbedPageContent*>(scene.Menu().Page().PageContent())->SelectSubPageData(tab);
        RunTicks(3);
        ASSERT_TRUE(WaitUntil([this] { return !Menu().IsLoading(); }));
        RunTicks(3);
    }
    PulloutPageContent* Tab() {
        return static_cast<TabbedPageContent*>(Menu().Page().PageContent())->CurrentSubPageContent();
    }
    std::string Told() {
        const NotificationPanel& toast = Menu().Page().Toast();
        return toast.IsDisplayedOrDisplaying() ? toast.Text().Shown() : std::string();
    }
    // All that he can read there.
    std::string Texts() {
        std::string texts;
        for (const SceneObject* part : TransformExtensions::Descendants(Menu().Page().PageContent()->Owner())) {
            const Label* label = part->IsActiveInHierarchy() ? part->GetComponent<Label>() : nullptr;
            texts += label ? label->Shown() + "\n" : "";
        }
        return texts;
    }
    bool Reads(std::string_view text) { return Texts().find(text) != std::string::npos; }
};

TEST_F(TwoDevicesTest, WhoComesBackToAPageSeesWhatHeHasDoneElsewhere) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    const Level level = MakeTower();
    struct Case {
        const char* elsewhere;
        const PulloutPageData* page;
        std::string_view tab;
        std::function<void()> act;
        std::string before; // to be read, and then no more
        std::string after;  // the other way round
    };
    const PulloutPageData* profile = ZBPageData::ZBPProfilePageData();
    const std::vector<Case> cases = {
        {"buys a set", ZBPageData::BuilderUpgradesPageData(), "", [&] { BuyOnPhone("builderItem_crate_tnt", 90); },
         "TNT Crate", ""},
        {"spends his gold", PulloutPageData::Find("hints_page"), "",
         [&] { Change("UPDATE users SET data = json_set(data, '$.inventory.gold', 7)"); }, "", "7/50"},
        {"renames", profile, SubPageData::MyLevelsPageData,
         [&] { OnPhone("PUT", "/levels/" + level.id, R"({"level":{"name":"Castle"}})"); }, "Tower", "Castle"},
        {"deletes", profile, SubPageData::MyLevelsPageData, [&] { OnPhone("DELETE", "/levels/" + level.id); }, "Castle",
         ""},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.elsewhere);
        ASSERT_NO_FATAL_FAILURE(OpenPage(each.page, each.tab));
        EXPECT_TRUE(each.before.empty() || Reads(each.before)) << Texts();
        EXPECT_TRUE(each.after.empty() || !Reads(each.after)) << Texts();
        each.act();
        ComeBack();
        EXPECT_TRUE(WaitUntil([&] {
            return (each.before.empty() || !Reads(each.before)) && (each.after.empty() || Reads(each.after));
        })) << Texts();
    }
}

// He hasn't turned away from the page, so it still offers what isn't there any more.
TEST_F(TwoDevicesTest, WhatIsNoLongerSoIsSaidAndGoesFromThePage) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    const Level level = MakeTower();
    BuyOnPhone("rabbit_clover", 150);
    const auto answerSheet = [this] {
        RunTicks(20);
        Click(Menu().Page().ActionSheet().PrimaryButton());
    };

    ASSERT_NO_FATAL_FAILURE(OpenPage(ZBPageData::ZBPProfilePageData(), SubPageData::PlayerItemsPageData));
    ASSERT_TRUE(WaitUntil([&] { return Reads("#1"); })) << Texts();
    RunTicks(40); // the list is asked for once more
    const auto parts = TransformExtensions::Descendants(Child<ScrollList>(*Tab(), "list").Owner());
    const auto number = std::ranges::find_if(parts, [](const SceneObject* part) {
        const auto* label = part->GetComponent<Label>();
        return label && label->Shown() == "#1" && part->IsActiveInHierarchy();
    });
    ASSERT_NE(number, parts.end());
    Click(*(*number)->GetComponent<Label>());
    RunTicks(20);
    Change("DELETE FROM inventoryItems");
    answerSheet();
    EXPECT_TRUE(WaitUntil([&] { return Told() == "This is no longer yours."; })) << Told();
    EXPECT_TRUE(WaitUntil([&] { return !Reads("#1"); })) << Texts();

    ASSERT_NO_FATAL_FAILURE(OpenPage(ZBPageData::ZBPProfilePageData(), SubPageData::MyLevelsPageData));
    const ScrollList& levels = Child<ScrollList>(*Tab(), "list");
    Click(Child<Button>(*levels.CellAt(0), "ToggleButton"));
    RunTicks(5);
    Click(Child<Button>(*levels.CellAt(0), "DeleteButton"));
    OnPhone("DELETE", "/levels/" + level.id);
    answerSheet();
    EXPECT_TRUE(WaitUntil([&] { return !Reads("Tower"); }));
    EXPECT_NE(Told(), "This level has been removed.") << "as he wished";
}

} // namespace
} // namespace warren
