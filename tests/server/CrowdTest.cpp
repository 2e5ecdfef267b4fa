#include "ClientFixture.h"
#include "client/LetterReader.h"

#include "backend/records/GiftCode.h"
#include "backend/records/Notification.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Social.h"
#include "backend/records/UserLevelSession.h"
#include "server/Letters.h"
#include "server/Mailbox.h"
#include "server/Persons.h"

#include <algorithm>
#include <deque>
#include <future>

// Anybody can be many guests. Together they get, give and decide no more than a few, and others notice nothing of them.
namespace warren {
namespace {

struct CrowdTest : ClientTest {
    static constexpr const char* Elsewhere = "127.0.0.9";

    struct Guest : TestClient {
        Guest(int port, int number, const std::string& address)
            : TestClient(port, "the device of guest " + std::to_string(number)) {
            MoveTo(address);
            id = LogInAsGuest().user.id;
        }
        std::string id;
    };

    Guest& Come(const std::string& address = "127.0.0.1") {
        return guests.emplace_back(backend->Port(), static_cast<int>(guests.size()), address);
    }

    // A visit to the level, and what the game says of it afterwards.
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

// Nobody's room would bound it, and it would take that of all others.
TEST_F(CrowdTest, LeavesLittleWithoutBeingAnybody) {
    TestClient stranger(backend->Port(), "the device of nobody");
    for (int i = 0; i < 1100; ++i)
        stranger.Send("POST", "/users/forgotPassword", R"({"email":"ada@example.org"})",
                      {{"Request-Id", std::to_string(i)}});
    EXPECT_LE(Ask("SELECT count(*) FROM answers"), 1000);
}

// However many there are of them in a school.
TEST_F(CrowdTest, HasAVoteForEachWhoHasWon) {
    const auto rating = [this] { return Ask("SELECT rating FROM visitedLevels WHERE level = 'half_baked'"); };
    const int64_t before = rating();
    const auto vote = [&](const char* changes) { EXPECT_EQ(Play(Come(), "/levels/shared/VAUVN4", changes), 200); };
    vote(R"({"rating":-1})");
    EXPECT_EQ(rating(), before) << "he hasn't won";
    for (int i = 0; i < 8; ++i)
        vote(R"({"wonAt":"now","rating":1})");
    EXPECT_EQ(rating(), before + 8);
    EXPECT_EQ(Play(guests.back(), "/levels/shared/VAUVN4", R"({"rating":-1})"), 200);
    EXPECT_EQ(rating(), before + 6) << "he has changed his mind";
    guests.back().Send("POST", "/users/deleteAccount", "{}");
    EXPECT_EQ(rating(), before + 7);
}

// A school has one network, and so has somebody with many addresses for one mailbox.
TEST_F(CrowdTest, OfAccountsIsOneUntilTheNextDayAndOfOneMailboxForGood) {
    for (int i = 0; i < 3; ++i) {
        Come().SignUp("pupil" + std::to_string(i) + "@example.org", folder.Path());
        Come(Elsewhere).SignUp((i % 2 == 0 ? "me+" : "m.e+") + std::to_string(i) + "@example.org", folder.Path());
    }
    const auto countPersons = [this] {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&data] { Persons::Part(data, "", "z"); });
        return Ask("SELECT count(DISTINCT house) FROM room JOIN users ON id = room.user WHERE email IS NOT NULL");
    };
    EXPECT_EQ(countPersons(), 2) << "all are new";
    Ask("UPDATE users SET user = json_set(user, '$.confirmedAt', '2026-01-01') WHERE email IS NOT NULL");
    EXPECT_EQ(countPersons(), 3 + 1);
}

TEST_F(CrowdTest, FillsNoListOfLevels) {
    const auto oldest = [](Guest& guest) { // how many come before it
        for (int place = 0;; ++place) {
            const auto play = guest.Send("GET", "/levels/communityPlay?filter=newest").As<PlayLevelResponse>();
            if (play.level.id == "my_first_level" || play.level.id.empty())
                return place;
        }
    };
    Guest& visitor = Come(Elsewhere);
    Guest& neighbour = Come();
    const int64_t others = Ask("SELECT count(*) FROM visitedLevels WHERE publishedAt IS NOT NULL") - 1;
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        data.Run("INSERT INTO room (user, house, bytes) SELECT DISTINCT owner, "
                 "(SELECT house FROM room WHERE user = ?), 0 FROM visitedLevels "
                 "WHERE owner <> (SELECT owner FROM visitedLevels WHERE level = 'my_first_level')",
                 neighbour.id);
    });
    EXPECT_GT(others, 6);
    EXPECT_EQ(oldest(visitor), 5);
    EXPECT_EQ(oldest(neighbour), others);

    data.Transaction([&] { // all of his class, and nearly all levels are the neighbour's
        data.Run("INSERT INTO room (user, house, bytes) SELECT owner, (SELECT house FROM room WHERE user = ?), 0 "
                 "FROM visitedLevels WHERE level = 'my_first_level'",
                 neighbour.id);
        data.Run("UPDATE visitedLevels SET owner = ? WHERE level <> 'my_first_level'", neighbour.id);
    });
    EXPECT_EQ(oldest(Come(Elsewhere)), 5) << "nobody takes the places of all";
}

TEST_F(CrowdTest, GetsNoNewPlacesByDeletingItsLevels) {
    Database data(folder.Path() / "backend.sqlite");
    const auto run = [&data](Sql sql, const auto&... values) { data.Transaction([&] { data.Run(sql, values...); }); };
    for (const std::string author : {"a guest", "one of his own", "always another guest"}) {
        Guest* guest = &Come();
        if (author == "one of his own")
            run("DELETE FROM room WHERE user = ?", guest->id);
        Guest& visitor = Come(Elsewhere);
        int ofOthers = 0;
        for (int i = 0; i < 9; ++i) {
            const std::string id = author + std::to_string(i);
            run("INSERT INTO levels (id, owner, sharingToken, json, published) SELECT ?1, ?2, ?1, json, "
                "json_set(published, '$.id', ?1, '$.publishedAt', '2999-01-01') FROM levels WHERE id = "
                "'my_first_level'",
                id, guest->id);
            const auto play = visitor.Send("GET", "/levels/communityPlay?filter=newest").As<PlayLevelResponse>();
            ofOthers += play.level.id != id ? 1 : 0;
            if (author == "always another guest") {
                run("DELETE FROM users WHERE id = ?", guest->id);
                guest = &Come();
            } else {
                run("DELETE FROM levels WHERE id = ?", id);
            }
        }
        EXPECT_EQ(ofOthers, 4) << author;
    }
}

TEST_F(CrowdTest, DrawsEachLevelOnceHoweverManyThereAre) {
    Guest& visitor = Come();
    std::set<std::string> drawn;
    for (int i = 0; i < 10; ++i)
        drawn.insert(visitor.Send("GET", "/levels/communityPlay?filter=random").As<PlayLevelResponse>().level.id);
    EXPECT_EQ(drawn.size(), 10);
}

TEST_F(CrowdTest, GivesNobodyMoreThanOneOfThemCanHaveFound) {
    const int64_t before = Ask("SELECT total(json ->> 'initialUses') FROM claims WHERE user = 'moss'");
    for (int i = 0; i < 40; ++i)
        Come();
    Come(Elsewhere);
    Ask("UPDATE users SET data = json_set(data, '$.inventory.gold', 100) WHERE deviceToken IS NOT NULL");
    int tips = 0;
    std::vector<Guest*> refused;
    for (Guest& guest : guests) {
        if (Play(guest, "/levels/shared/VAUVN4", R"({"builderTip":20})") == 200)
            ++tips;
        else
            refused.push_back(&guest);
    }
    EXPECT_GE(tips, 30 + 1) << "a school class, and somebody else";
    EXPECT_LE(tips, 33);
    Guest& neighbour = Come();
    neighbour.SignUp("neighbour@example.org", folder.Path());
    EXPECT_EQ(neighbour.LogIn("neighbour@example.org", "correct horse").status, 200);
    Ask("UPDATE users SET data = json_set(data, '$.inventory.gold', 200) WHERE email IS NOT NULL");
    for (Guest* guest : refused) // on a slow machine they may give a little more by now
        tips += Play(*guest, "/levels/shared/VAUVN4", R"({"builderTip":20})") == 200 ? 1 : 0;
    EXPECT_EQ(Play(neighbour, "/levels/shared/VAUVN4", R"({"builderTip":200})"), 400) << "an account is made as fast";
    const int ofOthers = tips;
    for (int i = 1; i <= 90; ++i) {
        Guest& guest = Come("127.0.2." + std::to_string(i));
        Ask("UPDATE users SET data = json_set(data, '$.inventory.gold', 20) WHERE deviceToken IS NOT NULL");
        tips += Play(guest, "/levels/shared/VAUVN4", R"({"builderTip":20})") == 200 ? 1 : 0;
    }
    EXPECT_EQ(tips, ofOthers + 90) << "nobody can use up what others may give";
    EXPECT_EQ(Ask("SELECT total(json ->> 'initialUses') FROM claims WHERE user = 'moss'"), before + 20 * tips);
}

TEST_F(CrowdTest, GivesNobodyMoreOnLaterDaysEither) {
    const auto tip = [](Guest& guest, int gold) {
        return Play(guest, "/levels/shared/VAUVN4", R"({"builderTip":)" + std::to_string(gold) + "}") == 200;
    };
    for (int i = 0; i < 10; ++i)
        Come();
    Guest& visitor = Come(Elsewhere);
    Guest& neighbour = Come();
    neighbour.SignUp("neighbour@example.org", folder.Path());
    EXPECT_EQ(neighbour.LogIn("neighbour@example.org", "correct horse").status, 200);
    Ask("UPDATE users SET data = json_set(data, '$.inventory.gold', 5000), "
        "memory = json_set(memory, '$.cameAt', unixepoch() - 1000000)");
    EXPECT_EQ(std::ranges::count_if(guests, [&](Guest& guest) { return &guest != &visitor && tip(guest, 900); }), 1);
    const auto play = visitor.Send("GET", "/levels/shared/VAUVN4").As<PlayLevelResponse>();
    const TestClient::Answer refused =
        visitor.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"builderTip":2500})");
    EXPECT_NE(refused.body.find("Days to go: 2."), std::string::npos) << refused.body;
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        data.Run("INSERT INTO userLevelData (id, user, level, json, openedAt) "
                 "SELECT users.id || levels.id, users.id, levels.id, '{\"wonAt\":\"then\"}', levels.rowid % 7 * 86400 "
                 "FROM users JOIN levels WHERE users.id IN (?, ?) AND levels.id <> 'half_baked'",
                 visitor.id, neighbour.id);
    });
    EXPECT_TRUE(tip(visitor, 5000)) << "he has played for a week";
    EXPECT_TRUE(tip(neighbour, 2500)) << "so has he, and isn't one of them any more";
    data.Transaction([&] { data.Run("DELETE FROM userLevelData"); });
    EXPECT_TRUE(tip(neighbour, 2500)) << "although the authors of what he won have left";
}

TEST_F(CrowdTest, HandsNobodyItsRabbitsForNearlyNothing) {
    Guest& guest = Come();
    Ask("UPDATE users SET data = json_set(data, '$.inventory.gold', 1200) WHERE deviceToken IS NOT NULL");
    const auto purchase = guest
                              .Send("POST", "/purchases",
                                    R"({"purchase":{"storeProduct":"rabbit_buzz"},)"
                                    R"("price":{"amount":1200,"currencyType":3}})")
                              .As<CreatePurchaseResponse>();
    EXPECT_EQ(guest.Send("PUT", "/purchases/" + purchase.id + "/validate", "{}").status, 200);
    const auto sell = [&](int gold) {
        const auto own = guest.Send("POST", "/market/inventoryItems", R"({"filter":{"userId":")" + guest.id + R"("}})")
                             .As<GetInventoryItemsResponse>();
        ListSaleRequest request;
        request.inventoryItemId = own.result.at(0).id;
        request.price.amount = gold;
        request.price.currencyType = CurrencyType::Gold;
        return guest.Send("POST", "/inventory/listSale", ToJson(request));
    };
    const TestClient::Answer refused = sell(10);
    EXPECT_EQ(refused.status, 400);
    EXPECT_NE(refused.body.find("Ask 1350 or more."), std::string::npos) << refused.body;
    EXPECT_EQ(sell(1350).status, 200);
}

TEST_F(CrowdTest, HidesNobodysOffersAtTheMarket) {
    Guest& many = Come();
    Guest& next = Come();
    Guest& other = Come(Elsewhere);
    const auto give = [this](const std::string& user, const std::string& id, int count, const std::string& price) {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            data.Run("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?3) "
                     "INSERT INTO inventoryItems (id, user, itemClass, rarity, json, price, currency, listedAt) "
                     "SELECT ?2 || i, ?1, 'ring', 0, json_object('id', ?2 || i, 'itemClass', 'ring', 'sourceInfo', "
                     "json('{\"skinName\":\"daisy\"}')), ?4, 3, iif(?4, '2999-01-01', NULL) FROM n",
                     user, id, count, price);
        });
    };
    give(many.id, "offered", 50, "5000");
    give(many.id, "kept", 1, "");
    give(next.id, "next", 1, "");
    give(other.id, "other", 1, "");
    const auto offer = [](Guest& guest, const char* id) {
        ListSaleRequest request;
        request.inventoryItemId = id;
        request.price.amount = 5000;
        request.price.currencyType = CurrencyType::Gold;
        return guest.Send("POST", "/inventory/listSale", ToJson(request)).status;
    };
    EXPECT_EQ(offer(next, "next1"), 200) << "whoever has most makes way";
    EXPECT_EQ(offer(many, "kept1"), 429);
    EXPECT_EQ(Ask("SELECT count(*) FROM inventoryItems WHERE price IS NOT NULL AND id LIKE 'offered%'"), 49);
    EXPECT_EQ(offer(other, "other1"), 200);
}

TEST_F(CrowdTest, WinsNoMoreOfARaffleThanThreeWould) {
    constexpr int Prizes = 200;
    std::string prizes;
    for (int i = 0; i < Prizes; ++i)
        prizes += std::string(i > 0 ? "," : "") +
                  R"({"inventoryItem":{"itemClass":"rabbit","sourceInfo":{"skinName":"marigold"}}})";
    for (int i = 0; i < 30; ++i)
        Come();
    Guest& other = Come(Elsewhere);
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        data.Run("INSERT INTO raffleTickets (raffle, user, tickets) SELECT 'past', id, iif(id = ?, 3, 1) FROM users "
                 "WHERE deviceToken IS NOT NULL",
                 other.id);
        data.Run("INSERT INTO content (kind, id, position, published) VALUES ('raffle', 'past', 0, ?)",
                 R"({"endAt":"2001-01-01T00:00:00Z","prizes":[)" + prizes + "]}");
    });
    EXPECT_EQ(other.Send("GET", "/notifications/pageContent").status, 200);
    EXPECT_EQ(Ask("SELECT count(*) FROM claims"), Prizes);
    const int64_t ofOther =
        Ask("SELECT count(*) FROM claims WHERE user = (SELECT user FROM room WHERE house NOT IN "
            "(SELECT house FROM room GROUP BY house HAVING count(*) > 1) AND user IN (SELECT user FROM claims))");
    EXPECT_GT(ofOther, Prizes / 4) << "about half of them are his";
    EXPECT_LT(ofOther, Prizes * 3 / 4);
}

TEST_F(CrowdTest, LeavesAPrizeToEachOfFew) {
    constexpr int Raffles = 20;
    const Guest& lucky = Come();
    const Guest& other = Come(Elsewhere);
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

TEST_F(CrowdTest, FillsNoMailbox) {
    const auto signUp = [](Guest& guest, const std::string& name) {
        const std::string json = R"({"usernameDisplay":")" + name + R"(","password":"correct horse","email":")";
        EXPECT_EQ(guest.Send("POST", "/users/signup", json + name + R"(@example.org"})").status, 200);
    };
    Guest& first = Come();
    signUp(first, "first");
    const std::string many = Come().id;
    const auto letter = LetterFile(folder.Path(), "confirm-" + first.id);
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

TEST_F(CrowdTest, WritesFewLettersToAStranger) {
    const std::string email = R"("email":"ada@example.org")";
    const auto signUp = [&email](Guest& guest) {
        const std::string json = R"({"usernameDisplay":"Ada","password":"the password of )" + guest.id + "\"," + email;
        return guest.Send("POST", "/users/signup", json + "}").status;
    };
    for (int i = 0; i < 20; ++i) {
        Guest& stranger = Come("127.0.0." + std::to_string(10 + i));
        EXPECT_EQ(signUp(stranger), 200);
        for (int letter = 0; letter < 9; ++letter)
            EXPECT_EQ(stranger.Send("POST", "/users/resendConfirmation", "{" + email + "}").status, 200);
    }
    EXPECT_LE(Ask("SELECT count(*) FROM letters"), 100);
    constexpr unsigned Spellings = 80; // of one mailbox, for many providers
    for (unsigned dots = 0; dots < Spellings; ++dots) {
        std::string address = "annabell@example.org";
        for (size_t place = 7; place > 0; --place) {
            if ((dots >> (place - 1) & 1) != 0)
                address.insert(place, ".");
        }
        const std::string json = R"({"usernameDisplay":"Ann","password":"correct horse","email":")" + address + "\"}";
        Come("127.0.0.10").Send("POST", "/users/signup", json);
    }
    EXPECT_LE(Ask("SELECT count(*) FROM letters WHERE email LIKE 'a%l@example.org'"), 45);
    Guest& ada = Come(Elsewhere);
    EXPECT_EQ(signUp(ada), 200);
    EXPECT_TRUE(std::filesystem::exists(LetterFile(folder.Path(), "confirm-" + ada.id)));
}

TEST_F(CrowdTest, KeepsNoFamilyOfOneMailboxFromItsLetters) {
    const auto signUp = [](Guest& guest, const std::string& name) {
        const std::string json = R"({"usernameDisplay":"Kid","password":"correct horse","email":"mum+)" + name;
        EXPECT_EQ(guest.Send("POST", "/users/signup", json + "@example.org\"}").status, 200);
    };
    for (int i = 0; i < 100; ++i)
        signUp(Come("127.0.0." + std::to_string(30 + i / 10)), "stranger" + std::to_string(i));
    EXPECT_LE(Ask("SELECT count(*) FROM letters"), 130) << "all of these reach her";
    for (const std::string name : {"ada", "ben", "cleo", "dan", "eve", "finn", "gina"}) {
        Guest& child = Come(Elsewhere);
        signUp(child, name);
        EXPECT_TRUE(std::filesystem::exists(LetterFile(folder.Path(), "confirm-" + child.id))) << name;
    }
}

// Whoever was there before her, and however much they have had written to her.
TEST_F(CrowdTest, KeepsNobodyFromANewPassword) {
    const std::string address = R"("email":"ada@example.org")";
    const auto signUp = [&address](Guest& guest) {
        const std::string json = R"({"usernameDisplay":"Ada","password":"the password of )" + guest.id + "\",";
        EXPECT_EQ(guest.Send("POST", "/users/signup", json + address + "}").status, 200);
        for (int letter = 0; letter < 6; ++letter)
            EXPECT_EQ(guest.Send("POST", "/users/resendConfirmation", "{" + address + "}").status, 200);
    };
    for (int i = 0; i < 10; ++i)
        signUp(Come("127.0.0." + std::to_string(30 + i)));
    Guest& ada = Come(Elsewhere);
    signUp(ada);
    ada.Send("GET", "/users/logout");
    EXPECT_EQ(ada.Send("POST", "/users/forgotPassword", "{" + address + "}").status, 200);
    EXPECT_TRUE(std::filesystem::exists(LetterFile(folder.Path(), "password-" + ada.id)));
}

// Whoever runs the server may have each passed on at once.
TEST_F(CrowdTest, SendsNobodyLettersWithoutEnd) {
    const std::string ada = Come(Elsewhere).SignUp("ada@example.org", folder.Path());
    Guest& stranger = Come();
    for (int i = 0; i < 30; ++i) {
        EXPECT_EQ(stranger.Send("POST", "/users/forgotPassword", R"({"email":"ada@example.org"})").status, 200);
        std::filesystem::remove(LetterFile(folder.Path(), "password-" + ada));
    }
    EXPECT_LE(Ask("SELECT count(*) FROM letters"), 10);
    Ask("UPDATE letters SET writtenAt = writtenAt - 3600");
    EXPECT_EQ(stranger.Send("POST", "/users/forgotPassword", R"({"email":"ada@example.org"})").status, 200);
    EXPECT_TRUE(std::filesystem::exists(LetterFile(folder.Path(), "password-" + ada))) << "they may be lost";
}

TEST_F(CrowdTest, LeavesNoLettersToAnAddressThatIsTaken) {
    const auto signUp = [this](const char* address) {
        Guest& guest = Come();
        guest.Send("POST", "/users/signup",
                   R"({"usernameDisplay":"Ada","password":"a stranger's","email":")" + std::string(address) + "\"}");
        return LetterFile(folder.Path(), "confirm-" + guest.id).stem().string();
    };
    const std::string hers = signUp("ada@example.org");
    const std::string free = signUp("bob@example.org");
    raw.SignUp("ada@example.org", folder.Path());
    const Terms texts;
    const Mailbox mailbox(Mailbox::FolderIn(folder.Path()), texts, texts);
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] { Letters::RemoveOld(data, mailbox); });
    EXPECT_FALSE(mailbox.Has(hers));
    EXPECT_TRUE(mailbox.Has(free));
}

TEST_F(CrowdTest, PushesNobodysRoundsOffALevel) {
    raw.SignUp(Admin, folder.Path());
    ASSERT_EQ(raw.LogIn(Admin, "correct horse").status, 200);
    const std::string rounds = "/userLevelSessions/level/half_baked";
    const auto leaveRound = [&rounds](Guest& guest, size_t size = 10) {
        const auto play = guest.Send("GET", "/levels/shared/VAUVN4").As<PlayLevelResponse>();
        UserLevelReplay round;
        round.jsonReplay = R"({"rest":")" + std::string(size, 'x') + "\"}";
        return guest.Send("POST", rounds, ToJson(UserLevelSession(play.level.definitionHash, {round}))).status;
    };
    Guest& friendly = Come(Elsewhere);
    EXPECT_EQ(friendly.Send("POST", rounds, "{}").status, 400) << "he has never opened the level";
    EXPECT_EQ(leaveRound(friendly, 600'000), 200) << "he has thought for an hour";
    Guest& eager = Come(Elsewhere);
    for (int i = 0; i < 40; ++i)
        EXPECT_EQ(leaveRound(eager), 200);
    for (int i = 0; i < 60; ++i)
        EXPECT_EQ(leaveRound(Come(), i < 55 ? 10 : 600'000), 200);
    const auto seen = raw.Send("GET", rounds).As<SessionsResponse>().sessions;
    EXPECT_EQ(seen.size(), 50u);
    EXPECT_EQ(std::ranges::count(seen, friendly.id, [](const auto& session) { return session.user->id; }), 1);
    const auto isLong = [](const auto& session) { return session.replays[0].jsonReplay.size() > 600'000; };
    EXPECT_EQ(std::ranges::count_if(seen, isLong), 5) << "all six would be too much for one list";
    EXPECT_EQ(seen.front().user->id, guests.back().id) << "the newest comes first";
}

// A bored pupil guesses as more and more guests. Those who sit beside him still get in on new devices.
TEST_F(CrowdTest, HoldsUpOnlyThoseWhosePasswordsItGuesses) {
    for (const char* email : {"classmate@example.org", "teacher@example.org"})
        Come(Elsewhere).SignUp(email, folder.Path());
    std::vector<std::future<int>> guesses; // all at once: each counts before it is known to be wrong
    for (int i = 0; i < 20; ++i)
        guesses.push_back(std::async(std::launch::async, [&guest = Come()] {
            return guest.LogIn("teacher@example.org", "wrong horse").status;
        }));
    EXPECT_EQ(std::ranges::count(guesses, 400, &std::future<int>::get), 10);
    EXPECT_EQ(Come().LogIn("teacher@example.org", "correct horse").status, 429) << "or he would know when he is right";
    EXPECT_EQ(Come().LogIn("classmate@example.org", "correct horse").status, 200);
    EXPECT_EQ(Come("127.0.0.30").LogIn("teacher@example.org", "correct horse").status, 200);
}

TEST_F(CrowdTest, HidesNoNewsOfAnotherKindNorOfAnybodyElse) {
    const std::string id = raw.LogInAsGuest().user.id;
    const std::string friendId = Come(Elsewhere).id;
    EXPECT_EQ(guests.front().Send("POST", "/userFollows/follow/" + id).status, 200);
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
    EXPECT_EQ(look().notifications.size(), 2u) << "nobody is news twice";
    for (int i = 0; i < 110; ++i)
        EXPECT_EQ(Come().Send("POST", "/userFollows/follow/" + id).status, 200);
    EXPECT_LT(look().notifications.size(), 25u) << "one house doesn't fill a page";
    for (int i = 0; i < 110; ++i)
        EXPECT_EQ(Come("127.0.1." + std::to_string(i % 4)).Send("POST", "/userFollows/follow/" + id).status, 200);
    for (int visit = 0; visit < 3; ++visit) {
        const auto page = look();
        EXPECT_EQ(page.notifications.size(), 50u);
        EXPECT_TRUE(page.hasMore);
        EXPECT_TRUE(page.userById.Find(friendId)) << "though he has seen it";
        EXPECT_EQ(std::ranges::count(page.notifications, NotificationType::ItemSaleExpired, &Notification::type), 1);
    }
    EXPECT_EQ(Ask("SELECT count(*) FROM notifications WHERE isSeen = 0"), 0) << "all have found a place by now";
}

TEST_F(CrowdTest, HidesNobodyWhoseNameItTakes) {
    for (int i = 0; i < 60; ++i)
        Come();
    const std::string player = Come(Elsewhere).id;
    Ask("UPDATE names SET name = 'bandicoot' WHERE user IN (SELECT id FROM users WHERE deviceToken IS NOT NULL)");
    for (const char* text : {"Bandicoot", "band"}) {
        const auto found = guests.front().Send("GET", std::string("/search?q=") + text).As<GetSearchResultsResponse>();
        EXPECT_EQ(found.users.size(), 50u);
        EXPECT_EQ(std::ranges::count(found.users, player, &ZiduzezoUser::id), 1) << text;
    }
}

TEST_F(CrowdTest, GuessesNoGiftCodes) {
    const auto redeem = [](Guest& guest, const std::string& code) {
        return guest.Send("POST", "/giftCodes/redeem", ToJson(RedeemCodeRequest{code})).status;
    };
    Guest& thief = Come();
    int guesses = 0;
    while (guesses < 50 && redeem(thief, "guess" + std::to_string(guesses)) == 400)
        ++guesses;
    EXPECT_GE(guesses, 10) << "people mistype";
    EXPECT_LT(guesses, 50);
    for (int i = 0; i < 300; ++i)
        EXPECT_EQ(redeem(i % 10 == 0 ? Come() : guests.back(), "guess"), 400) << "as another one he goes on";
    Guest& neighbour = Come();
    for (int i = 0; i < 15; ++i)
        EXPECT_EQ(redeem(neighbour, Backend(In(folder).data).CreateGiftCode("hint_5")), 200)
            << "a good one is no guess";
}

TEST_F(CrowdTest, TurnsNoTextAroundByItsNames) {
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
