// One player uses this game and a phone. The game must show what was changed on the phone.

#include "ReaderFixture.h"
#include "client/TestClient.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/LevelEditing.h"
#include "backend/records/Market.h"
#include "backend/records/UserData.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "server/Database.h"
#include "server/LocalBackend.h"

namespace warren {
namespace {

struct TwoDevicesTest : ReaderFixture {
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
        TestClient::Answer response = phone->Send(verb, path, json);
        EXPECT_EQ(response.status, 200) << path << " " << response.body;
        return response;
    }
    void BuyOnPhone(const std::string& product, int64_t price) {
        CreatePurchaseRequest wish;
        wish.purchase.storeProduct = product;
        wish.price = {price, CurrencyType::Gold};
        const auto begun = OnPhone("POST", "/purchases", ToJson(wish)).As<CreatePurchaseResponse>();
        OnPhone("PUT", "/purchases/" + begun.id + "/validate");
    }

    // Buys a rabbit, but doesn't equip it. The backend equips a purchased rabbit, so this reverts that.
    void BuyRabbitOnPhone() {
        BuyOnPhone("rabbit_clover", 150);
        Change("UPDATE users SET data = json_remove(data, '$.equippedRabbit')");
    }

    Level MakeTower() {
        Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
        level.name = "Tower";
        const auto made = Await(app->Client<ZBPRemoteLevelManager>().CreateLevel(level, nullptr));
        return made.success ? made.success->responseObject : Level();
    }
};

TEST_F(TwoDevicesTest, ReturningToAPageShowsChangesMadeElsewhere) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    const Level level = MakeTower();
    struct Case {
        const char* elsewhere;
        const PulloutPageData* page;
        std::string_view tab;
        std::function<void()> act;
        std::string before; // text that the page shows only before the change
        std::string after;  // text that the page shows only after the change
    };
    const PulloutPageData* profile = ZBPageData::ZBPProfilePageData();
    const std::vector<Case> cases = {
        {"buys a set", ZBPageData::BuilderUpgradesPageData(), "", [&] { BuyOnPhone("builderItem_crate_tnt", 90); },
         "TNT Crate", ""},
        {"spends his gold", PulloutPageData::Find("hints_page"), "",
         [&] { Change("UPDATE users SET data = json_set(data, '$.inventory.gold', 777)"); }, "", "777"},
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

TEST_F(TwoDevicesTest, AnOpenSheetIsUpdatedAfterChangesElsewhere) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    BuyRabbitOnPhone();
    ASSERT_NO_FATAL_FAILURE(OpenPage(ZBPageData::ZBPProfilePageData(), SubPageData::PlayerItemsPageData));
    ASSERT_TRUE(WaitUntil([&] { return Reads("#1"); })) << Texts();
    PulloutActionSheet& sheet = Menu().Page().ActionSheet();
    const auto isOpen = [&] { return Child<DisplayPanel>(sheet, "sheet").IsDisplayedOrDisplaying(); };
    Click(*FindText("#1"));
    BuyOnPhone("rabbit_clover", 150);
    ComeBack();
    ASSERT_TRUE(WaitUntil([&] { return Reads("#2"); })) << Texts();
    const Label& offer = Child<Label>(sheet.PrimaryButton(), "text");
    EXPECT_TRUE(isOpen() && offer.Shown() == "Hop with this one") << offer.Shown();

    std::string rabbit;
    {
        Database data(folder.Path() / "theirs" / "backend.sqlite");
        Rows rows = data.Select("SELECT id FROM inventoryItems WHERE json ->> '$.sourceInfo.numberId' = 1");
        ASSERT_TRUE(rows.Next());
        rabbit = rows.Text(0);
    }
    OnPhone("PUT", "/inventory/equipItem", R"({"inventoryItemId":")" + rabbit + "\"}");
    ComeBack();
    EXPECT_TRUE(WaitUntil([&] { return !sheet.PrimaryButton().Owner().IsActive(); }))
        << "the rabbit is in use already, so the button must disappear";
    EXPECT_TRUE(isOpen());

    Change("DELETE FROM inventoryItems WHERE json ->> '$.sourceInfo.numberId' = 1");
    ComeBack();
    EXPECT_TRUE(WaitUntil([&] { return !isOpen(); })) << "the sheet must close, because its rabbit was deleted";
}

TEST_F(TwoDevicesTest, ALanguageChangeDoesNotInterruptTyping) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    MakeTower();
    ASSERT_NO_FATAL_FAILURE(OpenPage(ZBPageData::ZBPProfilePageData(), SubPageData::MyLevelsPageData));
    const ScrollList& levels = Child<ScrollList>(*Tab(), "list");
    Click(Child<Button>(*levels.CellAt(0), "ToggleButton"));
    RunTicks(5);
    Click(Child<Button>(*levels.CellAt(0), "RenameButton"));
    const auto write = [this](char letter) {
        SDL_Event event = EventOf(SDL_TEXTINPUT);
        event.text.text[0] = letter;
        SDL_PushEvent(&event);
        RunTicks(3);
    };
    write('s');
    OnPhone("PUT", "/users", R"({"language":"de"})");
    ComeBack();
    EXPECT_TRUE(WaitUntil([&] { return app->LanguageCode() == "de"; }));
    RunTicks(30);
    write('!');
    PressKey(SDL_SCANCODE_RETURN);
    EXPECT_TRUE(WaitUntil([&] { return Told() == "Name gespeichert"; })) << Told();
    EXPECT_TRUE(Reads("s!")) << Texts();
}

// The game hasn't been reloaded, so the page still offers things that no longer exist.
TEST_F(TwoDevicesTest, OutdatedEntriesAreReportedAndRemoved) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    const Level level = MakeTower();
    BuyRabbitOnPhone();
    const auto answerSheet = [this] {
        RunTicks(20);
        Click(Menu().Page().ActionSheet().PrimaryButton());
    };

    ASSERT_NO_FATAL_FAILURE(OpenPage(ZBPageData::ZBPProfilePageData(), SubPageData::PlayerItemsPageData));
    ASSERT_TRUE(WaitUntil([&] { return Reads("#1"); })) << Texts();
    Click(*FindText("#1"));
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
    EXPECT_NE(Told(), "This level has been removed.") << "the player asked to delete the level, so this is no error";
}

} // namespace
} // namespace warren
