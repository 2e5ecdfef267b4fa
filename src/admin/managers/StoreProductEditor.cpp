#include "admin/managers/StoreProductEditor.h"

#include "admin/toolkit/Form.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "core/StringExtensions.h"
#include "ui/Label.h"
#include "ui/TextField.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace warren {

inline constexpr EnumName ItemPoolNames[] = {
    {"Store", 1},
    {"Visitors", 0},
    {"Merging", 5},
};
template<> inline constexpr std::span<const EnumName> NamesOf<ItemPool> = ItemPoolNames;

namespace {

std::string ToSkinName(std::string_view text) {
    std::string skin = StringExtensions::ToLower(text);
    std::ranges::replace(skin, ' ', '_');
    return skin;
}

// "blue_sky" is "Blue Sky".
std::string ToDisplayName(std::string name) {
    bool isFirst = true;
    for (char& letter : name) {
        letter = letter == '_' ? ' ' : letter;
        if (isFirst)
            letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
        isFirst = letter == ' ';
    }
    return name;
}

} // namespace

StoreProductEditor::StoreProductEditor(StoreProduct product, std::optional<Item> item)
    : _product(std::move(product)), _item(std::move(item)), _price(_product.AskingPrice()) {
    if (_item)
        _derivedName = ToDisplayName(_item->skinName);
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

bool StoreProductEditor::IsInStore() const {
    return !_item || std::ranges::find(_item->pools, ItemPool::Store) != _item->pools.end();
}

StoreProduct StoreProductEditor::Product() const {
    const Price price = IsInStore() ? _price : Price();
    StoreProduct product = _product;
    product.price = static_cast<int32_t>(price.amount);
    product.currencyType = price.currencyType;
    return product;
}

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
    if (IsInStore())
        form.AddPrice("Price", _price, ItemClass::ToCurrencyType(_product.itemClass));
    if (_item)
        FillItem(form);
}

// The skin names the product, and the rabbit too until he gets a better name.
void StoreProductEditor::FillLook(Form& form) {
    ItemSkeletonGraphic& figure = form.AddFigure();
    figure.Configure(*_item, "side");
    TextField& skin = form.AddText("Skin", _item->skinName, Form::Needed);
    TextField& name = form.AddText("Name", _product.displayName, Form::Needed);
    Label& id = form.AddNote(_product.productId);
    skin.onValueChanged.AddForever([this, &skin, &name, &id](const std::string& text) {
        if (const std::string right = ToSkinName(text); right != text)
            return skin.SetText(right);
        _product.productId = "zb2." + _product.itemClass + "." + text;
        id.SetText(_product.productId);
        const bool isDerived = _product.displayName == _derivedName;
        _derivedName = ToDisplayName(text);
        if (isDerived || _product.displayName.empty())
            name.SetText(_derivedName);
    });
    skin.onEndEdit.AddForever([this, &figure](const std::string&) { figure.Configure(*_item, "side"); });
}

void StoreProductEditor::FillCount(Form& form) {
    form.AddText("Name", _product.displayName, Form::Needed);
    form.AddText("Product id", _product.productId, Form::Needed);
    form.AddNumber("How many", *_product.quantity, 1);
    form.AddToggle("Bought again", _product.isConsumable.value_or(false),
                   [this](bool isOn) { _product.isConsumable = isOn; });
}

void StoreProductEditor::FillItem(Form& form) {
    form.AddEnum("Rarity", _item->rarity, [this, &form] {
        if (_item->rarity == Rarity::Mythic || _item->rarity == Rarity::Perfect)
            _item->pools = {ItemPool::Merge}; // only players make them
        form.Rebuild();
    });
    if (_item->itemClass == ItemClass::Rabbit) {
        form.AddNumber("Copies", _item->initialSupply);
        form.AddNote("With 0 there is no end of them.");
    }
    form.AddSeason("Only in season", _item->availability);
    form.AddFlags("Where players find it", _item->pools, [&form, this, wasInStore = IsInStore()] {
        if (IsInStore() != wasInStore)
            form.Rebuild();
    });
}

} // namespace warren
