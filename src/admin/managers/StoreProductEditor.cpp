/*
 * Edits a product, and the item it sells if there is one, through the lines of a form. The
 * constructor takes over the records and splits off the price, and Fill adds the lines that work
 * on these members. Which lines appear depends on the item's rarity and pools, so callbacks that
 * change those ask the form to rebuild. Product and SoldItem put the result together as fresh
 * copies and leave the editor's own state as it is.
 */
#include "admin/managers/StoreProductEditor.h"

#include "admin/toolkit/Form.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "backend/items/RemoteItemManager.h"
#include "core/StringExtensions.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "ui/TextField.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <utility>

namespace warren {

inline constexpr EnumName ItemPoolNames[] = {
    {"Store", 1}, {"Visitors", 0}, {"Merging", 5}, {"Daily challenge", 3}, {"Eggs", 4}, {"Raffle", 6},
};
// This has to stand before the first use of NamesOf<ItemPool> in the file, as a specialization
// must be declared before anything would instantiate the general template.
template<> inline constexpr std::span<const EnumName> NamesOf<ItemPool> = ItemPoolNames;

namespace {

// Turns "Blue Sky" into "blue_sky". Applying it again changes nothing, and the skin's handler in
// FillLook needs that to come to rest.
std::string ToSkinName(std::string_view text) {
    std::string skin = StringExtensions::ToLower(text);
    std::ranges::replace(skin, ' ', '_');
    return skin;
}

// Converts "blue_sky" to "Blue Sky".
std::string ToDisplayName(std::string name) {
    bool isFirst = true;
    for (char& character : name) {
        // The underscore becomes a space first, so that the test at the end of the loop sees it
        // and capitalizes the next letter.
        character = character == '_' ? ' ' : character;
        if (isFirst)
            character = static_cast<char>(std::toupper(static_cast<unsigned char>(character)));
        isFirst = character == ' ';
    }
    return name;
}

// The skins of all items, and those in the program's files that no item has yet.
std::vector<IconChoice> SkinsOf(const std::string& itemClass, const SpriteCache& sprites) {
    constexpr std::string_view Folder = "bundles/";
    constexpr std::string_view Ending = "_Atlas";
    const std::string start = std::string(Folder) + itemClass + "_";
    std::vector<std::string> skins = RemoteItemManager::GetCachedSkinNames(itemClass);
    for (const SpriteAtlas* atlas : sprites.GetSpriteAtlasesBelow("bundles")) {
        // What remains between the start and the ending is the skin. For the class "x",
        // "bundles/x_blue_sky_Atlas" has 24 characters, and 24 - 10 - 6 leaves the 8 of
        // "blue_sky".
        if (atlas->path.starts_with(start) && atlas->path.ends_with(Ending))
            skins.push_back(atlas->path.substr(start.size(), atlas->path.size() - start.size() - Ending.size()));
    }
    // A skin can come from both sources, and `unique` drops only neighbouring duplicates, so the
    // list must be sorted first.
    std::ranges::sort(skins);
    const auto doubles = std::ranges::unique(skins);
    skins.erase(doubles.begin(), doubles.end());

    std::vector<IconChoice> icons;
    for (const std::string& skin : skins) {
        ItemInfo look;
        look.itemClass = itemClass;
        look.skinName = skin;
        icons.push_back({.name = skin, .title = ToDisplayName(skin), .figure = look});
    }
    return icons;
}

} // namespace

// Members are initialized in the order of their declaration. `_hasFinalPrice` reads `_item` and
// `_price`, so it must stay declared after both.
StoreProductEditor::StoreProductEditor(StoreProduct product, std::optional<Item> item)
    : _product(std::move(product)), _item(std::move(item)), _price(_product.AskingPrice()),
      _hasFinalPrice(IsUnique() && !_price.IsFree()), _wasUnique(IsUnique()) {
    if (_item)
        _derivedName = ToDisplayName(_item->skinName);
    // FillCount dereferences the quantity, so a quantifiable product without one starts at 1.
    if (_product.IsQuantifiable() && !_product.quantity)
        _product.quantity = 1;
}

void StoreProductEditor::TakeIds(const std::string& product, const std::string& item) {
    _product.id = product;
    if (_item) {
        _item->id = item;
        _item->storeProduct = product;
    }
}

// A product without an item counts as sold. An item needs at least one of the two pools: {Merge,
// Encounter} is sold, while {Merge} alone or no pool at all is not.
bool StoreProductEditor::IsSold() const {
    constexpr std::array Sellers = {ItemPool::Store, ItemPool::Encounter};
    return !_item || std::ranges::find_first_of(_item->pools, Sellers) != _item->pools.end();
}

// Only the copy loses its price when the item isn't sold. `_price` keeps the entered amount, so it
// is back once the item returns to a selling pool.
StoreProduct StoreProductEditor::Product() const {
    const Price price = IsSold() ? _price : Price();
    StoreProduct product = _product;
    product.price = static_cast<int32_t>(price.amount);
    product.currencyType = price.currencyType;
    return product;
}

// The form edits only the product's name, so the item gets its name from there.
std::optional<Item> StoreProductEditor::SoldItem() const {
    std::optional<Item> item = _item;
    if (item)
        item->displayName = _product.displayName;
    return item;
}

void StoreProductEditor::Fill(Form& form) {
    if (_item)
        FillLook(form);
    else
        FillCount(form);
    if (IsSold() && !_hasFinalPrice)
        form.AddPrice("Price", _price, ItemClass::ToCurrencyType(_product.itemClass));
    if (_item)
        FillItem(form);
}

// Derives the product id from the skin, and also the name, until the administrator enters another name.
void StoreProductEditor::FillLook(Form& form) {
    ItemSkeletonGraphic& figure = form.AddFigure();
    figure.Configure(*_item, "side");
    TextField& skin = form.AddText("Skin", _item->skinName, Form::Needed);
    form.AddIconChoice("Choose a look...", skin, [&form, itemClass = _item->itemClass] {
        return SkinsOf(itemClass, AppOf(form).GetProgram().GetMedia().Sprites());
    });
    TextField& name = AddName(form);
    TextField& id = form.AddText("Product id", _product.productId, Form::Needed);
    // The id ends with the skin, so changing one changes the other.
    id.onValueChanged.AddForever([&skin](const std::string& text) {
        // An id without a dot, or with nothing after the last one, leaves the skin alone, so a
        // half-typed id doesn't empty it.
        if (const size_t dot = text.rfind('.'); dot != text.npos && dot + 1 < text.size())
            skin.SetText(text.substr(dot + 1));
    });
    skin.onValueChanged.AddForever([this, &skin, &name, &id](const std::string& text) {
        // Setting the corrected text runs this handler again, and that inner call updates the id
        // and the name. Going on here would put the uncorrected text into the id.
        if (const std::string right = ToSkinName(text); right != text)
            return skin.SetText(right);
        id.SetText("zb2." + _product.itemClass + "." + text);
        // Compare before `_derivedName` changes. With the skin "blue" and the name "Blue", the
        // skin "red" makes the name "Red", but a name such as "Hopper" stays.
        const bool isDerived = name.Text() == _derivedName || name.Text().empty();
        _derivedName = ToDisplayName(text);
        if (isDerived)
            name.SetText(_derivedName);
    });
    // Redraws the figure once an entry is finished, not at each keystroke. Both fields need this,
    // because editing the id can change the skin too.
    for (TextField* field : {&skin, &id})
        field->onEndEdit.AddForever([this, &figure](const std::string&) { figure.Configure(*_item, "side"); });
}

TextField& StoreProductEditor::AddName(Form& form) {
    TextField& name = form.AddText("Name", _product.displayName, Form::Needed);
    const auto showTitle = [this, &form](const std::string& text) {
        form.ShowTitle(text, _item ? std::optional(_item->rarity) : std::nullopt);
    };
    // The handler runs only on changes, so the first title is set by hand.
    showTitle(_product.displayName);
    name.onValueChanged.AddForever(showTitle);
    return name;
}

void StoreProductEditor::FillCount(Form& form) {
    AddName(form);
    form.AddText("Product id", _product.productId, Form::Needed);
    form.AddNumber("How many", *_product.quantity, 1);
    // An unset flag shows as off, and stays unset until the callback writes it.
    form.AddToggle("Bought again", _product.isConsumable.value_or(false),
                   [this](bool isOn) { _product.isConsumable = isOn; });
}

// Needs an item. The season goes because FillItem no longer offers a line for it, and a price
// other than free becomes final at once. A free item keeps its price line.
void StoreProductEditor::MakeUnique() {
    _item->initialSupply = 1;
    _item->availability.reset();
    _hasFinalPrice = !_price.IsFree();
}

void StoreProductEditor::FillItem(Form& form) {
    if (IsUnique())
        form.AddNote(std::string("NFT: there is only one of it, and that stays so.") +
                     (_hasFinalPrice ? " So does its price." : ""));
    else
        FillKind(form);
    // An item that became unique in this form still gets the line for its pools. One that was
    // unique from the start doesn't.
    if (_wasUnique)
        return;
    form.AddFlags("Where players find it", _item->pools, [&form, this, wasSold = IsSold()] {
        // Only the change between sold and not sold adds or removes the price line. Adding a
        // raffle to an item in the store needs no rebuild.
        if (IsSold() != wasSold)
            form.Rebuild();
    });
}

// Adds the lines for the rarity, the number of copies and the season.
void StoreProductEditor::FillKind(Form& form) {
    form.AddEnum("Rarity", _item->rarity, [this, &form] {
        if (_item->rarity == Rarity::Mythic || _item->rarity == Rarity::Perfect)
            _item->pools = {ItemPool::Merge}; // players get such items only by merging
        if (IsUnique())
            MakeUnique();
        // Comes last, so that the new lines see the final pools, supply and price.
        form.Rebuild();
    });
    if (_item->itemClass == ItemClass::Rabbit) {
        form.AddNumber("Copies", _item->initialSupply);
        form.AddNote("With 0 there is no end of them.");
    }
    form.AddSeason("Only in season", _item->availability);
}

} // namespace warren
