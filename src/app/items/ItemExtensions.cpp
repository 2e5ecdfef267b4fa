/*
 * Turns items and item classes into what the interface shows: numbers, names, terms, colours and a
 * preview. The functions keep no state. Those for item classes answer at once from a table or a
 * comparison, while GetFormattedName() needs two lookups and passes its text to a callback.
 */
#include "app/items/ItemExtensions.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/RarityExtensions.h"
#include "backend/items/RemoteItemManager.h"
#include "core/BehaviourExtensions.h"
#include "core/ColorExtensions.h"
#include "core/StringExtensions.h"
#include "engine/text/Markup.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/panels/PulloutActionSheet.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageNav.h"

namespace warren {

namespace {

struct ClassTerms {
    std::string_view itemClass;
    const char* singular;
    const char* plural;
};

// Gold and the key have the same term for one and for many. A class without a row here has no
// term, and ToTerm() returns an empty string for it.
constexpr ClassTerms TermsOfClasses[] = {
    {ItemClass::Hint, "StoreProduct/HINT", "StoreProduct/HINTS"},
    {ItemClass::Egg, "StoreProduct/EGG", "StoreProduct/EGGS"},
    {ItemClass::Gem, "StoreProduct/GEM", "StoreProduct/GEMS"},
    {ItemClass::SlowTime, "StoreProduct/SLOWTIME", "StoreProduct/SLOWTIMES"},
    {ItemClass::Rabbit, "StoreProduct/RABBIT", "StoreProduct/RABBITS"},
    {ItemClass::Gold, "StoreProduct/GOLD", "StoreProduct/GOLD"},
    {ItemClass::Ring, "StoreProduct/RING", "StoreProduct/RINGS"},
    {ItemClass::WhitelistKey, "EARLY_ACCESS_KEY", "EARLY_ACCESS_KEY"},
};

// Makes the text of the sheet flash. Waits for an update first, because the text can't run routines before it is
// visible.
void FlashOnceShown(const PulloutActionSheet& sheet) {
    // Holds the text by a Ref and tests it in the update, because the text may be gone or hidden
    // by then.
    BehaviourExtensions::OnUpdate(*PulloutPageNav::FindPulloutPage(sheet), [text = Ref(&sheet.Text())] {
        if (text && text->IsActiveAndEnabled())
            RarityExtensions::FlashNFTColors(*text);
    });
}

std::string NumberText(const ItemInfo& item) {
    return item.numberId ? "#" + std::to_string(*item.numberId) : "";
}

} // namespace

void ItemExtensions::ConfigureNumberText(const ItemInfo& item, const Item& kind, Label& text) {
    // The token goes before the number: such an item shows "1/1" even if it has a numberId, and
    // the label keeps its colour.
    if (item.nftTokenId)
        return text.SetText("1/1");
    // An item without a number gets an empty text, which also removes the number of an earlier
    // item.
    text.SetText(NumberText(item));
    text.SetColor(RarityExtensions::ToInk(kind.rarity));
}

void ItemExtensions::GetFormattedName(const ItemInfo& item, Component& caller, bool includeRarityStars,
                                      const std::function<void(const std::string& richText)>& completion) {
    // Captures copies, since it runs after GetFormattedName() may have returned.
    const auto format = [item, includeRarityStars, completion](const Item& kind, const std::string& name) {
        // Escapes the name before any markup is added, so that characters in it can't be read as
        // tags while the stars keep theirs.
        std::string text = Markup::Escape(name);
        if (item.numberId && kind.rarity != Rarity::NFT)
            text += " " + NumberText(item);
        const std::string stars = RarityExtensions::ToSpriteText(kind.rarity);
        // The colour covers the name and number as well as the stars. A rarity without stars
        // leaves the text uncoloured.
        if (includeRarityStars && !stars.empty())
            text = StringExtensions::Colored(stars + " " + text,
                                             ColorExtensions::ToHexString(RarityExtensions::ToInk(kind.rarity)));
        completion(text);
    };
    // Asks for the kind first and for the name in its callback, because format() needs both: the
    // rarity decides on number, stars and colour.
    RemoteItemManager::GetItem(item.itemClass, item.skinName, &caller, [item, &caller, format](const Item& kind) {
        RemoteItemManager::GetItemName(item.skinName, &caller,
                                       [format, kind](const std::string& name) { format(kind, name); });
    });
}

ItemSkeletonGraphic& ItemExtensions::DisplayItemPreview(const PulloutActionSheet& sheet, const ItemInfo& item) {
    sheet.SetItemPreviewActive(true);
    if (item.nftTokenId)
        FlashOnceShown(sheet);
    Canvas& canvas = *sheet.ItemPreview().GetComponent<Element>()->GetCanvas();
    // The graphic becomes a child of the sheet's preview element, and the caller gets it to play
    // animations on it.
    auto& graphic = canvas.Make<ItemSkeletonGraphic>("item_preview", &sheet.ItemPreview());
    graphic.Configure(item);
    return graphic;
}

Color ItemClassExtensions::GetTextColor(std::string_view itemClass, const ColorPalette& palette) {
    return itemClass == ItemClass::Gem ? palette.gemsColor : palette.goldColor;
}

std::string_view ItemClassExtensions::ToWearTerm(std::string_view itemClass) {
    // Any class but Ring gets the rabbit's term, so ask only for classes that can be worn.
    return itemClass == ItemClass::Ring ? "Pullout/MyItems/EQUIP_RING" : "Pullout/MyItems/EQUIP_RABBIT";
}

std::string ItemClassExtensions::ToTerm(std::string_view itemClass, bool isPlural) {
    for (const ClassTerms& terms : TermsOfClasses) {
        if (terms.itemClass == itemClass)
            return isPlural ? terms.plural : terms.singular;
    }
    return "";
}

std::string ItemClassExtensions::ToLocalizedString(std::string_view itemClass, bool isPlural, const Terms& terms) {
    const std::string term = ToTerm(itemClass, isPlural);
    // A class without a term gives an empty text, without a lookup of an empty key.
    return term.empty() ? "" : terms.Get(term);
}

} // namespace warren
