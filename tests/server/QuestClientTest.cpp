#include "AccountFixture.h"

#include "backend/items/RemoteGiftCodeManager.h"
#include "server/Backend.h"

namespace warren {
namespace {

// A guest who plays with the game's clients.
struct QuestClientTest : AccountTest {
    RemoteGiftCodeManager& giftCodes = server.AddComponent<RemoteGiftCodeManager>();

    QuestClientTest() { Get(users->LoginAsGuest(nullptr)); }
};

TEST_F(QuestClientTest, AGiftCodeWorksForOnePlayerOnce) {
    // As the server's program does it beside the running one.
    const std::string code = Backend(In(folder).data).CreateGiftCode("hint_5");
    EXPECT_EQ(code.size(), 16u);
    EXPECT_EQ(Await(giftCodes.Redeem("0123456789ABCDEF", nullptr)).failure->statusCode, 400);
    EXPECT_THROW(Backend(In(folder).data).CreateGiftCode("no such product"), std::runtime_error);

    int32_t hintsWhenTold = 0;
    const auto tell = [&](const auto&...) { hintsWhenTold = UserData::Current().inventory.hint; };
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Get(giftCodes.Redeem(code, nullptr, tell)).itemDescription, "5 Hints") << "an answer can get lost";
    EXPECT_EQ(hintsWhenTold, 8);

    TestClient other{backend->Port(), "the device of somebody who found the code"};
    other.LogInAsGuest();
    EXPECT_EQ(other.Send("POST", "/giftCodes/redeem", ToJson(RedeemCodeRequest{code})).status, 400);
    EXPECT_EQ(other.Send("GET", "/inventory").As<Inventory>().hint, 3);
}

} // namespace
} // namespace warren
