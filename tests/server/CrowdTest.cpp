#include "ClientFixture.h"
#include "client/EmailReader.h"

#include "backend/records/GiftCode.h"
#include "backend/records/Notification.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Social.h"
#include "backend/records/UserLevelSession.h"

#include <algorithm>
#include <deque>
#include <set>

// Many players behind one address, as in a school. No player may block the others.
namespace warren {
namespace {

struct CrowdTest : ClientTest {
    struct Guest : TestClient {
        Guest(int port, size_t number) : TestClient(port, "the device of guest " + std::to_string(number)) {
            id = LogInAsGuest().user.id;
        }
        std::string id;
    };

    Guest& Come() { return guests.emplace_back(backend->Port(), guests.size()); }

    // Visits the level, and reports the changes to the player's record.
    static int Play(Guest& guest, const std::string& path, const std::string& changes) {
        const auto play = guest.Send("GET", path).As<PlayLevelResponse>();
        return guest.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, changes).status;
    }

    int64_t Ask(Sql sql) {
        Database data(folder.Path() / "backend.sqlite");
        int64_t number = 0;
        data.Transaction([&] {
            Rows rows = data.Select(sql);
            number = rows.Next() ? rows.Integer(0) : 0;
        });
        return number;
    }

    std::deque<Guest> guests;
};

// Requests without a login have no disk quota, so the number of their stored responses is limited.
TEST_F(CrowdTest, StoresFewResponsesWithoutALogin) {
    TestClient stranger(backend->Port(), "the device of nobody");
    for (int i = 0; i < 1100; ++i)
        stranger.Send("POST", "/users/forgotPassword", R"({"email":"ada@example.org"})",
                      {{"Request-Id", std::to_string(i)}});
    EXPECT_LE(Ask("SELECT count(*) FROM answers"), 1000);
}

// Each winner's vote counts, even if all winners share an IP address.
TEST_F(CrowdTest, CountsTheVoteOfEachWinner) {
    const auto rating = [this] { return Ask("SELECT rating FROM visitedLevels WHERE level = 'half_baked'"); };
    const int64_t before = rating();
    const auto vote = [&](const char* changes) { EXPECT_EQ(Play(Come(), "/levels/shared/VAUVN4", changes), 200); };
    vote(R"({"rating":-1})");
    EXPECT_EQ(rating(), before) << "votes without a win must not count";
    for (int i = 0; i < 8; ++i)
        vote(R"({"wonAt":"now","rating":1})");
    EXPECT_EQ(rating(), before + 8);
    EXPECT_EQ(Play(guests.back(), "/levels/shared/VAUVN4", R"({"rating":-1})"), 200);
    EXPECT_EQ(rating(), before + 6) << "a changed vote must replace the earlier one";
    guests.back().Send("POST", "/users/deleteAccount", "{}");
    EXPECT_EQ(rating(), before + 7);
}

TEST_F(CrowdTest, GetsTenDifferentRandomLevels) {
    Guest& visitor = Come();
    std::set<std::string> drawn;
    for (int i = 0; i < 10; ++i)
        drawn.insert(visitor.Send("GET", "/levels/communityPlay?filter=random").As<PlayLevelResponse>().level.id);
    EXPECT_EQ(drawn.size(), 10);
}

TEST_F(CrowdTest, SharesThePrizesOfARaffle) {
    constexpr int Raffles = 20;
    const Guest& lucky = Come();
    const Guest& other = Come();
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        for (int i = 0; i < Raffles; ++i) {
            const std::string raffle = "past_" + std::to_string(i);
            data.Run("INSERT INTO raffleTickets (raffle, user, tickets) VALUES (?1, ?2, 5), (?1, ?3, 1)", raffle,
                     lucky.id, other.id);
            data.Run("INSERT INTO content (kind, id, position, published) VALUES ('raffle', ?, 0, ?)", raffle,
                     R"({"endAt":"2001-01-01T00:00:00Z","prizes":[)"
                     R"({"inventoryItem":{"itemClass":"rabbit","sourceInfo":{"skinName":"marigold"}}},)"
                     R"({"inventoryItem":{"itemClass":"rabbit","sourceInfo":{"skinName":"clover"}}}]})");
        }
    });
    EXPECT_EQ(guests.front().Send("GET", "/notifications/pageContent").status, 200);
    EXPECT_EQ(Ask("SELECT count(*) FROM claims GROUP BY user ORDER BY 1"), Raffles);
    EXPECT_EQ(Ask("SELECT count(*) FROM claims"), 2 * Raffles);
}

TEST_F(CrowdTest, KeepsALimitedNumberOfEmails) {
    const auto signUp = [](Guest& guest, const std::string& name) {
        const std::string json = R"({"usernameDisplay":")" + name + R"(","password":"correct horse","email":")";
        EXPECT_EQ(guest.Send("POST", "/users/signup", json + name + R"(@example.org"})").status, 200);
    };
    Guest& first = Come();
    signUp(first, "first");
    const std::string many = Come().id;
    const auto letter = EmailFile(folder.Path(), "confirm-" + first.id);
    EXPECT_TRUE(std::filesystem::exists(letter));
    constexpr int64_t Most = 50'000;
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        data.Run("UPDATE letters SET writtenAt = writtenAt - 60");
        data.Run("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?2) "
                 "INSERT INTO letters (token, user, purpose, writtenAt, email) "
                 "SELECT i, ?1, 'confirm', unixepoch() - 30, 'x' FROM n",
                 many, Most - 1);
    });
    signUp(Come(), "last");
    EXPECT_FALSE(std::filesystem::exists(letter));
    EXPECT_EQ(Ask("SELECT count(*) FROM letters"), Most);
}

// An administrator forwards and deletes each e-mail immediately, so the next request writes a new one.
TEST_F(CrowdTest, CantRequestEndlessEmailsForAnAccount) {
    const std::string ada = raw.SignUp("ada@example.org", folder.Path());
    int letters = 0;
    while (letters < 30 && raw.Send("POST", "/users/forgotPassword", R"({"email":"ada@example.org"})").status == 200) {
        ++letters;
        std::filesystem::remove(EmailFile(folder.Path(), "password-" + ada));
    }
    EXPECT_GE(letters, 5) << "players must be able to request a lost e-mail again";
    EXPECT_LT(letters, 30);
}

TEST_F(CrowdTest, CanTipTheSameLevel) {
    constexpr int Pupils = 40;
    const int64_t before = Ask("SELECT total(json ->> 'initialUses') FROM claims WHERE user = 'moss'");
    for (int i = 0; i < Pupils; ++i)
        Come();
    Ask("UPDATE users SET data = json_set(data, '$.inventory.gold', 100) WHERE deviceToken IS NOT NULL");
    for (Guest& guest : guests)
        EXPECT_EQ(Play(guest, "/levels/shared/VAUVN4", R"({"builderTip":100})"), 200);
    EXPECT_EQ(Ask("SELECT total(json ->> 'initialUses') FROM claims WHERE user = 'moss'"), before + 100 * Pupils);
}

TEST_F(CrowdTest, DoesntReplaceOtherPlayersRounds) {
    raw.SignUp(Admin, folder.Path());
    ASSERT_EQ(raw.LogIn(Admin, "correct horse").status, 200);
    const std::string rounds = "/userLevelSessions/level/half_baked";
    const auto leaveRound = [&rounds](Guest& guest, size_t size = 10) {
        const auto play = guest.Send("GET", "/levels/shared/VAUVN4").As<PlayLevelResponse>();
        UserLevelReplay round;
        round.jsonReplay = R"({"rest":")" + std::string(size, 'x') + "\"}";
        return guest.Send("POST", rounds, ToJson(UserLevelSession(play.level.definitionHash, {round}))).status;
    };
    Guest& friendly = Come();
    EXPECT_EQ(friendly.Send("POST", rounds, "{}").status, 400) << "the player has never opened the level";
    EXPECT_EQ(leaveRound(friendly), 200);
    for (int i = 0; i < 6; ++i)
        EXPECT_EQ(leaveRound(Come(), 600'000), 200) << "long rounds must be accepted";
    for (int i = 0; i < 9; ++i) {
        Guest& eager = Come();
        for (int round = 0; round < 10; ++round)
            EXPECT_EQ(leaveRound(eager), 200);
    }
    const auto seen = raw.Send("GET", rounds).As<SessionsResponse>().sessions;
    EXPECT_EQ(seen.size(), 50u);
    EXPECT_EQ(std::ranges::count(seen, friendly.id, [](const auto& session) { return session.user->id; }), 1);
    const auto isLong = [](const auto& session) { return session.replays[0].jsonReplay.size() > 600'000; };
    EXPECT_EQ(std::ranges::count_if(seen, isLong), 5) << "six long rounds would make the list too large";
    EXPECT_EQ(seen.front().user->id, guests.back().id) << "the newest round must come first";
}

TEST_F(CrowdTest, DoesntHideNotificationsOfOtherTypes) {
    const std::string id = raw.LogInAsGuest().user.id;
    EXPECT_EQ(Come().Send("POST", "/userFollows/follow/" + id).status, 200);
    Notification sale;
    sale.type = NotificationType::ItemSaleExpired;
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        data.Run("INSERT INTO notifications (user, type, json) VALUES (?, ?, ?)", id, static_cast<int64_t>(sale.type),
                 ToJson(sale));
    });
    const auto look = [this] {
        return raw.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
    };
    EXPECT_EQ(look().notifications.size(), 2u);
    guests.front().Send("DELETE", "/userFollows/unfollow/" + id);
    guests.front().Send("POST", "/userFollows/follow/" + id);
    EXPECT_EQ(look().notifications.size(), 2u) << "following again must not create another notification";
    for (int i = 0; i < 110; ++i)
        EXPECT_EQ(Come().Send("POST", "/userFollows/follow/" + id).status, 200);
    for (int visit = 0; visit < 3; ++visit) {
        const auto page = look();
        EXPECT_EQ(page.notifications.size(), 50u);
        EXPECT_TRUE(page.hasMore);
    }
    EXPECT_EQ(Ask("SELECT count(*) FROM notifications WHERE isSeen = 0"), 0)
        << "three visits must have shown all notifications";
    EXPECT_EQ(std::ranges::count(look().notifications, NotificationType::ItemSaleExpired, &Notification::type), 1);
}

TEST_F(CrowdTest, CantGuessGiftCodes) {
    const auto redeem = [](Guest& guest, const std::string& code) {
        return guest.Send("POST", "/giftCodes/redeem", ToJson(RedeemCodeRequest{code})).status;
    };
    Guest& thief = Come();
    int guesses = 0;
    while (guesses < 500 && redeem(thief, "guess" + std::to_string(guesses)) == 400)
        ++guesses;
    EXPECT_GE(guesses, 10) << "a few mistyped codes must be allowed";
    EXPECT_LT(guesses, 500);
    EXPECT_EQ(redeem(Come(), Backend(In(folder).data).CreateGiftCode("hint_5")), 200);
}

TEST_F(CrowdTest, CantUseInvisibleCharactersInNames) {
    Guest& guest = Come();
    constexpr const char* Reversing = "\u202E";
    const std::string name = std::string(Reversing) + "\u200BÄda 兎\u2069";
    EXPECT_EQ(guest.Send("PUT", "/users", R"({"usernameDisplay":")" + name + "\"}").As<User>().usernameDisplay,
              "Äda 兎");
    EXPECT_EQ(guest
                  .Send("POST", "/levels/v2",
                        R"({"level":{"jsonDefinition":"{}","gridSize":{"x":5,"y":5},"name":")" + name + "\"}}")
                  .As<Level>()
                  .name,
              "Äda 兎");
    EXPECT_EQ(guest
                  .Send("POST", "/levels/v2",
                        R"({"level":{"jsonDefinition":"{}","gridSize":{"x":5,"y":5},"name":"Up\n\n\tand down"}})")
                  .As<Level>()
                  .name,
              "Up   and down");
    Ask("UPDATE levels SET published = json_set(published, '$.name', char(8238) || 'stored before') "
        "WHERE id = 'half_baked'");
    const std::string page = guest.Send("GET", "/l/VAUVN4").body;
    EXPECT_NE(page.find("stored before"), page.npos);
    EXPECT_EQ(page.find(Reversing), page.npos);
}

} // namespace
} // namespace warren
