// Walks through the portals of the kingdom, by keyboard.

#include "LobbyFixture.h"

#include "app/items/InventoryHeader.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/navigation/ZBPSceneTransitioner.h"
#include "backend/accounts/UserPreferences.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/messages/LevelMessages.h"
#include "server/Database.h"
#include "server/HttpServer.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "simulation/entities/ground/PortalComponent.h"
#include "ui/Child.h"
#include "ui/Label.h"

#include <cmath>

namespace warren {
namespace {

// Each test begins in a level that can be played, and goes to the lobbies from there.
struct LobbyPortalsTest : LobbyTest {
    void SetUp() override {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    }

    // The reference is valid until the game leaves this lobby; after a return the scene must be
    // fetched again.
    KingdomLobbyScene& GoToKingdomLobby() {
        (void)app->Navigator().PlayKingdomLobby();
        EXPECT_TRUE(WaitUntil([this] { return Lobby<KingdomLobbyScene>() != nullptr; }));
        return *Lobby<KingdomLobbyScene>();
    }

    // The lobby must have a portal with this id, since the result of the search is used unchecked.
    static bool IsOpen(LobbyScene& lobby, std::string_view portalId) {
        return lobby.Manager().Environment().EntityWithObjectId(portalId)->portalComponent->IsOpen();
    }

    // The rabbit's position relative to the portal.
    static Coordinate StepsFrom(LobbyScene& lobby, std::string_view portalId) {
        const LevelEnvironment& environment = lobby.Manager().Environment();
        // One cell south of the portal is (0, -1), one cell north is (0, 1), and on the portal it
        // is (0, 0).
        return *NearestCoordinate(environment.localPlayer) -
               environment.EntityWithObjectId(portalId)->tileObject->startCoordinate;
    }
};

TEST_F(LobbyPortalsTest, LeadIntoAPackAndBackThroughTheSamePortals) {
    KingdomLobbyScene& kingdom = GoToKingdomLobby();
    EXPECT_EQ(StepsFrom(kingdom, "realm.forest"), Coordinate(0, -1));
    EXPECT_TRUE(kingdom.Manager().replayModule.replay.IsEmpty())
        << "the automatic step out of the portal must not be recorded as the player's";
    ASSERT_TRUE(WalkInto(kingdom, "realm.forest"));

    ASSERT_TRUE(WaitUntil([this] { return Lobby<RealmLobbyScene>() != nullptr; }));
    RealmLobbyScene& realm = *Lobby<RealmLobbyScene>();
    EXPECT_EQ(realm.RealmId(), "forest");
    // Found by name, as its id isn't known beforehand. The id is kept as text, because it is
    // needed again below, in a later visit to the same lobby.
    const std::string kingdomPortal = realm.Manager().Environment().EntityWithName("portal_ground_kingdom")->Id();
    // This portal is left to the north, into the realm, while those in the kingdom are left to the
    // south.
    EXPECT_EQ(StepsFrom(realm, kingdomPortal), Coordinate(0, 1));
    ASSERT_TRUE(WalkInto(realm, "level_pack.forest_pack_2"));

    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); }));
    EXPECT_EQ(KingdomContext::Instance().GetLevelPackIdForLevelId(PlayScene()->LevelId()), "forest_pack_2");

    // The key leads from the level to the lobby of its realm, where the rabbit must come out of
    // the portal by which it went in.
    Press(SDL_SCANCODE_K);
    ASSERT_TRUE(WaitUntil([this] { return Lobby<RealmLobbyScene>() != nullptr; }));
    EXPECT_EQ(StepsFrom(*Lobby<RealmLobbyScene>(), "level_pack.forest_pack_2"), Coordinate(0, -1));
    ASSERT_TRUE(WalkInto(*Lobby<RealmLobbyScene>(), kingdomPortal));
    EXPECT_TRUE(WaitUntil([this] { return Lobby<KingdomLobbyScene>() != nullptr; }));
}

TEST_F(LobbyPortalsTest, DontOverlapThePlayersNameWithThatOfThePortal) {
    // Gives the player a name of their own, to be shown over the rabbit.
    User user = User::Current();
    user.usernameDisplay = "Clover";
    User::SetCurrent(user);
    (void)app->Navigator().PlayRealmLobby("community");
    ASSERT_TRUE(WaitUntil([this] { return Lobby<RealmLobbyScene>() != nullptr; }));
    RunTicks(2);
    const RealmLobbyScene& lobby = *Lobby<RealmLobbyScene>();
    const LevelEnvironment& environment = lobby.Manager().Environment();
    // The position of a message is relative to its entity, so the height of the entity is added to
    // make the two names comparable.
    const auto heightOfNameOver = [&](const LevelEntity* entity) {
        return entity->WorldCenter().y + lobby.Messages().FindPermanentMessageDisplay(*entity)->Position().y;
    };
    // Half a tile must be between them: with the portal's name at height 3, the player's must be
    // above 3.5.
    EXPECT_GT(heightOfNameOver(environment.localPlayer),
              heightOfNameOver(environment.EntityWithName("portal_ground_kingdom")) + 0.5f);
}

TEST_F(LobbyPortalsTest, ShowTheNextRealmAsItOpens) {
    // Pretends that the player has just opened this realm. The lobby shows it in a cutscene and
    // then empties the field.
    KingdomContext::Instance().lastRealmIdUnlockedThisSession = "snow";
    (void)app->Navigator().PlayKingdomLobby();
    ASSERT_TRUE(WaitUntil([this] {
        // Looks for the scene directly, because Lobby gives null for as long as the cutscene is
        // queued. The open portal to another realm shows that the lobby has set its portals, so a
        // closed one for the snow means something.
        auto* lobby = program->GetScene().Find<KingdomLobbyScene>();
        return lobby && lobby->queuedCutscene && IsOpen(*lobby, "realm.hell");
    }));
    KingdomLobbyScene& kingdom = *program->GetScene().Find<KingdomLobbyScene>();
    EXPECT_FALSE(IsOpen(kingdom, "realm.snow"));
    // The player can't move during the cutscene.
    Press(SDL_SCANCODE_DOWN);
    EXPECT_EQ(StepsFrom(kingdom, "realm.forest"), Coordinate());

    // Lobby returns the scene again, so the cutscene is over: now the portal is open and the
    // rabbit has stepped out of its own.
    ASSERT_TRUE(WaitUntil([this] { return Lobby<KingdomLobbyScene>() != nullptr; }));
    EXPECT_TRUE(IsOpen(kingdom, "realm.snow"));
    EXPECT_EQ(StepsFrom(kingdom, "realm.forest"), Coordinate(0, -1));
    EXPECT_EQ(KingdomContext::Instance().lastRealmIdUnlockedThisSession, "");
}

// The constructor runs before SetUp, which opens the window with this size.
struct UprightLobbyTest : LobbyPortalsTest {
    UprightLobbyTest() {
        width = 380;
        height = 736;
    }
};

// The gate with the new gem and the present is outside the screen.
TEST_F(UprightLobbyTest, AnimationsOutsideTheScreenDontDelayThePlayer) {
    const auto& packs = KingdomContext::Instance().levelPackIndexById;
    RemoteRealmManager& realms = app->Client<RemoteRealmManager>();
    // Goes through a level first, so that the lobby is entered anew each time. An ASSERT in here
    // leaves just the lambda, hence the ASSERT_NO_FATAL_FAILURE around its calls.
    const auto visit = [this] {
        (void)app->Navigator().PlayKingdomLevel("sink_or_swim");
        ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "sink_or_swim"; }));
        (void)app->Navigator().PlayRealmLobby("forest");
        // Waits for the transition but not for a cutscene, which is what the test measures: 80
        // ticks later none may be queued, or Lobby gives null.
        ASSERT_TRUE(WaitUntil([this] {
            auto* lobby = program->GetScene().Find<RealmLobbyScene>();
            return lobby && !app->Transitioner().IsTransitioning();
        }));
        RunTicks(80);
        EXPECT_TRUE(Lobby<RealmLobbyScene>()) << "the player must be able to move";
    };
    const auto present = [this] {
        return Lobby<RealmLobbyScene>()->Manager().Environment().EntityWithObjectId("reward.forest_pack_1");
    };
    // Fetched before the wins are written below, so this answer can't contain them.
    ASSERT_TRUE(Await(realms.GetRealmProgress("forest", nullptr)).success);
    for (const std::string& level : packs.Find("forest_pack_1")->levels) {
        // Writes the wins straight into the server's database. The level serves as id, as level
        // and inside the JSON, so ?1 is used three times, and REPLACE copes with a level that
        // already has a row.
        Database(folder.Path() / "backend" / "backend.sqlite")
            .Run("INSERT OR REPLACE INTO userLevelData (id, user, level, json) VALUES (?1, ?2, ?1, "
                 "json_object('id', ?1, 'wonAt', '2026-01-01T00:00:00Z'))",
                 level, User::Current().id);
    }
    ASSERT_NO_FATAL_FAILURE(visit());
    EXPECT_TRUE(WaitUntil([&] { return present() != nullptr; }));
    ASSERT_NO_FATAL_FAILURE(visit());
    EXPECT_TRUE(present()) << "the present must still be there at the next visit";

    std::vector<std::string> gift;
    for (const auto& reward : KingdomContext::Instance().GetLevelPackProgress("forest_pack_1")->rewards)
        gift.push_back(reward.inventoryItem->id);
    RealmLobbyScene& lobby = *Lobby<RealmLobbyScene>();
    // The claim happens while the menu is open, as it would for a player, and the lobby must take
    // notice once the menu closes.
    lobby.DisplayPulloutMenu();
    KingdomContext::Instance().OnRewardsClaimed(gift);
    lobby.DismissPulloutMenu();
    RunTicks(2);
    EXPECT_FALSE(present()) << "a present that was claimed in the menu must disappear from the lobby";
}

TEST_F(LobbyPortalsTest, SendPlayersBackIfTheyCantEnter) {
    KingdomLobbyScene& kingdom = GoToKingdomLobby();
    // The lobby was entered with the real server. From here on, every request is answered with
    // 404.
    OutgoingResponse gone;
    gone.status = 404;
    gone.json = R"({"error":{"message":"It is gone."}})";
    const HttpServer server({}, [&gone](const IncomingRequest&) { return gone; });
    ServerContext::Instance().url = "http://127.0.0.1:" + std::to_string(server.Port());
    ASSERT_TRUE(WalkInto(kingdom, "realm.hell"));
    // The rabbit must be put back on the cell south of the portal, from where it can walk on.
    EXPECT_TRUE(WaitUntil([&] { return StepsFrom(kingdom, "realm.hell") == Coordinate(0, -1); }));
    EXPECT_NE(ToastText(), "");
}

TEST_F(LobbyPortalsTest, AddFoundGemToThePurse) {
    KingdomLobbyScene& kingdom = GoToKingdomLobby();
    const int32_t before = UserData::Current().inventory.gem;
    // A gem is no portal with a wall, so the way may enter its cell from any side.
    ASSERT_TRUE(WalkInto(kingdom, kingdom.Manager().Environment().EntityWithName("gem")->Id()));
    EXPECT_TRUE(WaitUntil([&] {
        // Searches for the purse in each tick, since it may not be there yet, and waits until its
        // label shows the new count.
        const InventoryHeader* purse = InventoryHeader::Find(program->GetScene());
        return purse && Child<Label>(*purse, "gems/count").Shown() == std::to_string(before + 1);
    }));
}

TEST_F(LobbyPortalsTest, OpenTheShopAtTheMarketStall) {
    const KingdomLobbyScene& kingdom = GoToKingdomLobby();
    const LevelEnvironment& environment = kingdom.Manager().Environment();
    const LevelEntity& stall = *environment.EntityWithName("building_rabbit_market");
    // WalkInto doesn't fit here: it insists that the rabbit reaches the last cell, while the stall
    // may open the menu first. Either of the two ends a step.
    for (const Direction step : WayInto(environment, stall)) {
        const Coordinate next = NearestCoordinate(environment.localPlayer)->CoordinateInDirection(step);
        Hop(step);
        ASSERT_TRUE(WaitUntil([&] {
            return kingdom.IsPulloutMenuDisplayed() ||
                   (NearestCoordinate(environment.localPlayer) == next && kingdom.Play().Game().IsPlayerAtRest());
        }));
    }
    EXPECT_EQ(kingdom.Menu().CurrentPageData(), ZBPageData::ItemsPageData());
}

TEST_F(LobbyPortalsTest, LeadAwayFromWithdrawnRealms) {
    // Takes the content back on the server while the game is running, so the game learns of it
    // with its next request.
    const auto withdraw = [this](const char* id) {
        Database(folder.Path() / "backend" / "backend.sqlite")
            .Run("UPDATE content SET published = NULL WHERE id = ?", id);
    };
    const auto hears = [this] {
        return WaitUntil([this] { return ToastText() == "This part of the kingdom is closed for now"; });
    };
    // The realm is entered before its pack is withdrawn, so the lobby still shows the portal.
    ASSERT_TRUE(WalkInto(GoToKingdomLobby(), "realm.forest"));
    ASSERT_TRUE(WaitUntil([this] { return Lobby<RealmLobbyScene>() != nullptr; }));
    withdraw("forest_pack_1");
    ASSERT_TRUE(WalkInto(*Lobby<RealmLobbyScene>(), "level_pack.forest_pack_1"));
    EXPECT_TRUE(hears());
    EXPECT_TRUE(std::ranges::none_of(UserAppSession::Current()->events, [](const UserAppSession::Event& event) {
        return event.label == "ENTERED_LEVEL_PACK_PORTAL";
    })) << "a closed pack must not be recorded as entered";
    // The player comes back to the realm, because just the pack is closed.
    ASSERT_TRUE(WaitUntil([this] { return Lobby<RealmLobbyScene>() != nullptr; }));
    // Now the realm itself goes. The second pack is still published, but there is no realm to
    // return to, so the player must land in the kingdom.
    withdraw("forest");
    ASSERT_TRUE(WalkInto(*Lobby<RealmLobbyScene>(), "level_pack.forest_pack_2"));
    EXPECT_TRUE(WaitUntil([this] { return Lobby<KingdomLobbyScene>() != nullptr; }));
    EXPECT_TRUE(hears());
}

TEST_F(LobbyPortalsTest, LeadOutOfADamagedRealm) {
    // Begins with a valid response and damages just the level in it, so that the failure comes
    // from building the lobby and not from the request.
    auto answer = Await(app->Client<RemoteRealmManager>().PlayLobby("forest", nullptr));
    ASSERT_TRUE(answer.success);
    answer.success->responseObject.level.jsonDefinition = R"({"tiles": 7})";
    // Tries the damaged level in both kinds of lobby. The plus turns the lambda into a function
    // pointer, so that both entries of the list have the same type.
    for (const auto enter :
         {ZBPSceneTransitioner::TransitionToRealmLobbyScene, +[](App& game, const PlayLevelResponse& response) {
              ZBPSceneTransitioner::TransitionToKingdomLobbyScene(game, response, false);
          }}) {
        enter(*app, answer.success->responseObject);
        EXPECT_TRUE(WaitUntil([this] {
            const auto* lobby = Lobby<KingdomLobbyScene>();
            // A lobby without a game state would be an empty scene, so its presence alone isn't
            // enough.
            return lobby && lobby->Manager().gameState;
        }));
    }
}

// The quests modal opens the present, and appears again afterwards.
TEST_F(LobbyPortalsTest, ShowThePresentForANewPlayerLevel) {
    const std::string gift = User::Current().id + ".level.2.gold";
    // Must be in the database before the lobby is entered. The id begins with the user's, which
    // ties the present to this player.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("INSERT INTO claims (id, user, json) VALUES (?1, ?2, json_object('id', ?1, 'itemClass', 'gold', "
             "'initialUses', 25, 'claimableUses', 25, 'levelReached', 2))",
             gift, User::Current().id);
    KingdomLobbyScene& lobby = GoToKingdomLobby();
    // Checks the name as well as the activity, since a modal can be displayed and yet hidden. The
    // ticks after it run in any case, so the next key meets a modal that is ready.
    const auto opens = [&](std::string_view name) {
        const bool isOpen = WaitUntil([&] {
            const Modal* modal = lobby.Modals().DisplayedModal();
            return modal && modal->Owner().name == name && modal->Owner().IsActiveInHierarchy();
        });
        RunTicks(15); // waits until the modal has its full size
        return isOpen;
    };
    PressKey(SDL_SCANCODE_Q);
    ASSERT_TRUE(opens("QuestsModal"));
    PressKey(SDL_SCANCODE_RETURN);
    ASSERT_TRUE(opens("RewardModal"));
    PressKey(SDL_SCANCODE_SPACE);
    // The cast relies on the name that opens has checked above.
    const auto& present = static_cast<const RewardModal&>(*lobby.Modals().DisplayedModal());
    ASSERT_TRUE(WaitUntil([&] { return present.IsComplete(); })) << ToastText();
    // The whole sum is compared, so the player must have had no gold before.
    EXPECT_EQ(UserData::Current().inventory.gold, 25);
    RunTicks(5);
    PressKey(SDL_SCANCODE_SPACE);
    ASSERT_TRUE(opens("QuestsModal"));
    // The reward modal was closed by Space, so Escape closes the last one, and none may be left.
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(lobby.Modals().DisplayedModal());
}

TEST_F(LobbyPortalsTest, LeadBackFromCommunityLevels) {
    EXPECT_TRUE(Await(app->Navigator().PlayCommunityLevel("recommended")).success);
    ASSERT_TRUE(WaitUntil([this] { return !app->Transitioner().IsTransitioning(); }));
    // The level was started without a walk through a portal, yet the rabbit must come out of the
    // one for the community.
    EXPECT_EQ(StepsFrom(GoToKingdomLobby(), "realm.community"), Coordinate(0, -1));
}

TEST_F(LobbyPortalsTest, InviteGuestsBeforeTheFirstCommunityLevel) {
    KingdomLobbyScene& kingdom = GoToKingdomLobby();
    ASSERT_TRUE(WalkInto(kingdom, "realm.community"));
    ASSERT_TRUE(WaitUntil([&] { return kingdom.Modals().DisplayedModal() != nullptr; }));
    RunTicks(10);
    // Accepts the invitation, which opens the page for a new account.
    PressKey(SDL_SCANCODE_RETURN);
    ASSERT_TRUE(WaitUntil([&] { return kingdom.IsPulloutMenuDisplayed(); }));
    EXPECT_EQ(kingdom.Menu().CurrentPageData(), ZBPageData::CreateAccountPageData());
    // Closing the page without an account counts as a refusal: the rabbit is put back in front of
    // the portal.
    kingdom.DismissPulloutMenu();
    EXPECT_TRUE(WaitUntil([&] { return StepsFrom(kingdom, "realm.community") == Coordinate(0, -1); }));
    RunTicks(20);
    ASSERT_TRUE(WalkInto(kingdom, "realm.community"));
    EXPECT_TRUE(WaitUntil([this] { return Lobby<RealmLobbyScene>() != nullptr; }))
        << "guests must be invited only once";
}

TEST_F(LobbyPortalsTest, StayClosedWithAMessageWithoutTheBackend) {
    // Nothing is expected to listen on port 1, so requests fail quickly. Without a current user,
    // the game would need the server to get one.
    ServerContext::Instance().url = "http://127.0.0.1:1";
    User::SetCurrent({});
    KingdomLobbyScene& kingdom = GoToKingdomLobby();
    EXPECT_NE(ToastText(), "");
    EXPECT_FALSE(IsOpen(kingdom, "realm.forest"));
    kingdom.DisplayPulloutMenu();
    EXPECT_EQ(kingdom.Menu().CurrentPageData(), ZBPageData::ZBPSettingsPageData())
        << "the menu must open the settings, because nobody can log in";
}

} // namespace
} // namespace warren
