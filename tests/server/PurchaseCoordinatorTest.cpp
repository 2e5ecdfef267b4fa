/*
 * Drives PurchaseCoordinator with the game's clients against a running test server. The fixture is
 * the coordinator's delegate: a purchase starts a request, RunFrames lets the answer arrive, and
 * the delegate methods turn the outcome into a short text that NextNews returns. A weak pointer
 * watches the activity that the coordinator holds meanwhile, which shows when the page is locked
 * and unlocked.
 */
#include "AccountFixture.h"

#include "backend/items/PurchaseCoordinator.h"
#include "backend/items/RemoteInventoryManager.h"
#include "backend/items/RemotePurchaseManager.h"
#include "backend/records/PlayLevel.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {
namespace {

struct PurchaseCoordinatorTest : AccountTest, IPurchaseCoordinatorDelegate {
    PurchaseCoordinator& coordinator = scene.Create("page").AddComponent<PurchaseCoordinator>();
    std::vector<std::string> told;
    // Doesn't own the activity, so it expires as soon as the coordinator drops its copy.
    std::weak_ptr<void> activity;

    PurchaseCoordinatorTest() {
        Get(users->LoginAsGuest(nullptr));
        coordinator.Configure(server.AddComponent<RemotePurchaseManager>(),
                              server.AddComponent<RemoteInventoryManager>());
        coordinator.delegate = this;
        // The local pointer ends with the lambda, which leaves the returned one to keep the
        // activity alive. Storing a strong pointer in the fixture would keep it from expiring.
        coordinator.displayActivity = [this] {
            const auto shown = std::make_shared<int>();
            activity = shown;
            return shown;
        };
    }

    void PurchaseStepFailed(const Purchase* purchase, const IStoreProduct& product,
                            const RequestFailureInfo& failure) override {
        // The activity must be gone before the delegate is called, so that the page is usable
        // again when it shows the result.
        EXPECT_TRUE(activity.expired());
        // The purchase is null for an item that a player sells, and set for a product of the game.
        told.push_back("failed " + product.ItemClassName() + (purchase ? " of the game " : " of a player ") +
                       std::to_string(static_cast<int32_t>(failure.error->code)));
    }
    void PurchaseComplete(const Purchase* purchase, const IStoreProduct& product, const std::string&,
                          const PurchaseResponse&) override {
        EXPECT_TRUE(activity.expired());
        told.push_back("bought " + product.ItemClassName() + " by " + purchase->paymentMethod);
    }
    void RedeemComplete(const StoreProduct& product) override { told.push_back("redeemed " + product.itemClass); }

    void RunFrames(int count) {
        for (int frame = 0; frame < count; ++frame) {
            loop.RunFrame(0.001f);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }

    std::string NextNews() {
        told.clear();
        // Gives up after 20000 frames, which take at least four seconds because of the pause of
        // 200 microseconds in each. Emptying the list first keeps an earlier result from being
        // returned.
        for (int i = 0; i < 20000 && told.empty(); ++i)
            RunFrames(1);
        return told.empty() ? "nothing" : told[0];
    }

    // Picks up the gold of the first two levels, which is enough to buy a hint.
    void EarnGold() {
        // Borrows the session of the guest, so that the gold goes to the player who buys.
        raw.deviceToken = ServerContext::Instance().deviceToken;
        raw.cookie = ServerContext::Instance().cookie;
        for (const std::string id : {"forest_1", "forest_2"}) {
            const auto play = raw.Send("GET", "/levels/" + id + "/kingdomPlay").As<PlayLevelResponse>();
            raw.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"goldFoundMask":7})");
        }
    }

    static StoreProduct Hint() {
        StoreProduct product;
        product.id = "hint_1";
        product.itemClass = ItemClass::Hint;
        product.productId = "zb2.hint.one";
        product.price = 50;
        product.currencyType = CurrencyType::Gold;
        return product;
    }
};

TEST_F(PurchaseCoordinatorTest, ThePageIsToldTheResult) {
    const auto purchaser = PurchaserFactory().PurchaserForCurrencyType(CurrencyType::Gold);
    coordinator.PurchaseProduct(purchaser, Hint());
    EXPECT_FALSE(activity.expired());
    EXPECT_EQ(NextNews(), "failed hint of the game -5");
    EarnGold();
    coordinator.PurchaseProduct(purchaser, Hint());
    EXPECT_EQ(NextNews(), "bought hint by Pellmont - Gold");
    EXPECT_EQ(UserData::Current().inventory.hint, 4);
    // The hint costs 50, so the two levels must have brought the player to 60 gold.
    EXPECT_EQ(UserData::Current().inventory.gold, 10);

    InventoryItem sold;
    sold.id = "gone";
    sold.itemClass = ItemClass::Ring;
    coordinator.PurchaseUserItem(sold);
    EXPECT_EQ(NextNews(), "failed ring of a player -7");

    // The client claims that the product is free, which the backend doesn't accept.
    StoreProduct free = Hint();
    free.price = 0;
    coordinator.PurchaseProduct(purchaser, free);
    EXPECT_EQ(NextNews(), "failed hint of the game -3");
}

TEST_F(PurchaseCoordinatorTest, AClosedPageLeavesNothingLocked) {
    coordinator.PurchaseProduct(PurchaserFactory().PurchaserForCurrencyType(CurrencyType::Gold), Hint());
    // Disabling the component during the request must release the activity at once and drop the
    // answer, so the frames below bring no news.
    coordinator.SetEnabled(false);
    EXPECT_TRUE(activity.expired());
    RunFrames(200);
    EXPECT_TRUE(told.empty());
}

} // namespace
} // namespace warren
