// Items as they appear on cards, in lists and in messages.

#include "AppFixture.h"
#include "InProject.h"

#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/RarityExtensions.h"
#include "backend/items/RemoteItemManager.h"
#include "engine/RecordFile.h"
#include "engine/graphics/DrawList.h"
#include "ui/Label.h"

namespace warren {
namespace {

// Checks how items are drawn and named, with two items put into the cache of `RemoteItemManager`
// under their class and skin. The tests describe an item by these two alone, so names and rarities
// have to come from the cache. Pictures are judged by the number of sprites in a draw list,
// compared with one another or with a bound, instead of by their looks.
struct ItemsTest : AppTest {
    void SetUp() override {
        Start();
        // The epic item has a "<" in its name, to show that names are escaped before they are put
        // into markup. The common one covers the case without stars.
        for (const auto& [itemClass, skin, name, rarity, supply] :
             {std::tuple{"rabbit", "merlin", "Mer<lin", Rarity::Epic, 100},
              {"ring", "stardust", "Stardust", Rarity::Common, 0}}) {
            Item item;
            item.itemClass = itemClass;
            item.skinName = skin;
            item.displayName = name;
            item.rarity = rarity;
            item.initialSupply = supply;
            RemoteItemManager::CacheItem(item);
        }
    }

    static ItemInfo Of(const std::string& itemClass, const std::string& skin) {
        ItemInfo item;
        item.itemClass = itemClass;
        item.skinName = skin;
        return item;
    }

    ItemSkeletonGraphic& Show() { return interface->FrontCanvas().Make<ItemSkeletonGraphic>("item_preview"); }

    // The number of sprites that are drawn, which doesn't depend on the animation.
    static size_t PictureCount(ItemSkeletonGraphic& graphic) {
        // Draws once more into a list of its own, so that the count doesn't include sprites of
        // other components.
        DrawList list;
        graphic.Draw({list, {}, {}, {100, 100}, White});
        return list.Entries().size();
    }
};

TEST_F(ItemsTest, GraphicShowsRingUntilItIsConfiguredAgain) {
    ItemSkeletonGraphic& graphic = Show();
    // An empty item falls back to a rabbit with the skin "marigold", which the next lines rely on
    // as the plain figure.
    graphic.Configure({});
    EXPECT_EQ(graphic.GetItemInfo().itemClass, "rabbit");
    EXPECT_EQ(graphic.GetItemInfo().skinName, "marigold");
    RunTicks(40);
    // The baseline for what follows: a rabbit with a ring must need more sprites, and a ring alone
    // fewer, but not none.
    const size_t plain = PictureCount(graphic);
    EXPECT_GT(plain, 8u);

    ItemInfo rabbit = Of("rabbit", "marigold");
    rabbit.equippedRing = std::make_shared<ItemInfo>(Of("ring", "stardust"));
    graphic.Configure(rabbit);
    RunTicks(40);
    EXPECT_GT(PictureCount(graphic), plain);

    graphic.Configure(Of("ring", "stardust"));
    RunTicks(40);
    EXPECT_LT(PictureCount(graphic), plain);
    EXPECT_GT(PictureCount(graphic), 0u);
    // No frame runs between this and the count, so the picture has to be there at once.
    graphic.Configure(Of("trophy", ""));
    EXPECT_GT(PictureCount(graphic), 0u) << "an item without a figure must still have a picture";
}

TEST_F(ItemsTest, RingPreviewRepeats) {
    ItemSkeletonGraphic& graphic = Show();
    graphic.DisplayRingPreview(Of("rabbit", "marigold"), Of("rabbit", "merlin"));
    EXPECT_EQ(graphic.GetItemInfo().itemClass, "") << "a rabbit can't be previewed as a ring";
    graphic.DisplayRingPreview(Of("rabbit", "marigold"), Of("ring", "stardust"));
    // The number of sprites changes during the preview, so the highest count matters. Ticks 0 to
    // 300 are left out: an effect that plays once at the start and ends by then would not pass.
    size_t most = 0;
    for (int tick = 0; tick < 600; ++tick) {
        RunTicks(1);
        if (tick > 300)
            most = std::max(most, PictureCount(graphic));
    }
    EXPECT_GT(most, 30u);
}

TEST_F(ItemsTest, NamesContainNumberAndRarity) {
    ItemSkeletonGraphic& caller = Show();
    // Takes the item by value, so the number set here stays out of the caller's item. `told` is
    // returned right after the call, so the callback must run before `GetFormattedName` returns.
    const auto nameOf = [&](ItemInfo item, bool includeStars) {
        std::string told;
        item.numberId = 12;
        ItemExtensions::GetFormattedName(item, caller, includeStars, [&](const std::string& name) { told = name; });
        return told;
    };
    // The "<" becomes "<lt>". With stars, an epic item gets three sprites, and the colour encloses
    // the stars, the name and the number.
    EXPECT_EQ(nameOf(Of("rabbit", "merlin"), false), "Mer<lt>lin #12");
    EXPECT_EQ(nameOf(Of("rabbit", "merlin"), true),
              "<color=#8A4A05><sprite=ui/rarities/epic><sprite=ui/rarities/epic><sprite=ui/rarities/epic> Mer<lt>lin "
              "#12</color>");
    EXPECT_EQ(nameOf(Of("ring", "stardust"), true), "Stardust #12") << "common items have no stars";

    EXPECT_EQ(RarityExtensions::ToFoundTitleTerm(Rarity::Common, "rabbit"), "Modal/RABBIT_FOUND");
    EXPECT_EQ(RarityExtensions::ToFoundTitleTerm(Rarity::Legendary, "ring"), "Modal/YOU_FOUND_LEGENDARY_RING");
    EXPECT_EQ(RarityExtensions::ToSpriteText(static_cast<Rarity>(99)), "")
        << "unknown rarities of a newer backend have no stars";
}

} // namespace
} // namespace warren
