#pragma once

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"

#include <optional>
#include <string>

namespace warren {

class Form;
class TextField;

// Edits a product in a form, together with the rabbit or ring that it sells.
class StoreProductEditor {
public:
    // `item` is empty for products with a quantity, such as hints, and for those that let the player choose one of
    // several items.
    StoreProductEditor(StoreProduct product, std::optional<Item> item);

    // This object must outlive the form's lines.
    void Fill(Form& form);

    // Call this once the backend has created a new product.
    void TakeIds(const std::string& product, const std::string& item);

    // The product and its item, with all changes.
    StoreProduct Product() const;
    std::optional<Item> SoldItem() const;

private:
    void FillItem(Form& form);
    void FillKind(Form& form);
    void FillLook(Form& form);
    TextField& AddName(Form& form);
    void FillCount(Form& form);
    // Whether the item is for sale, in the store or at a market. Otherwise it has no price.
    bool IsSold() const;
    // Whether there is only one of this item. Once it is saved, that can't be changed.
    bool IsUnique() const { return _item && _item->rarity == Rarity::NFT; }
    void MakeUnique();

    StoreProduct _product;
    std::optional<Item> _item;
    Price _price;
    bool _hasFinalPrice; // true for a unique item that has a price, which can't be changed
    bool _wasUnique;
    std::string _derivedName; // made from the skin; used until the administrator enters another name
};

} // namespace warren
