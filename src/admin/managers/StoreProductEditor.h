#pragma once

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"

#include <optional>
#include <string>

namespace warren {

class Form;
class TextField;

// One product on the form, with the rabbit or ring that it sells.
class StoreProductEditor {
public:
    // An item that no product sells isn't edited: there is none for what is counted.
    StoreProductEditor(StoreProduct product, std::optional<Item> item);

    // It must live as long as the lines do.
    void Fill(Form& form);

    // Of a new one, once the backend knows it.
    void TakeIds(const std::string& product, const std::string& item);

    // As they are to be saved.
    StoreProduct Product() const;
    std::optional<Item> SoldItem() const;

private:
    void FillItem(Form& form);
    void FillKind(Form& form);
    void FillLook(Form& form);
    TextField& AddName(Form& form);
    void FillCount(Form& form);
    // In the store or by a visitor. What isn't has no price.
    bool IsSold() const;
    // There is one of it, and from then on that can't be changed.
    bool IsUnique() const { return _item && _item->rarity == Rarity::NFT; }
    void MakeUnique();

    StoreProduct _product;
    std::optional<Item> _item;
    Price _price;
    bool _hasFinalPrice; // or whoever comes first would get it for nothing
    bool _wasUnique;
    std::string _derivedName; // from the skin, until somebody gives a better one
};

} // namespace warren
