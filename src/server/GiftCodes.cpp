#include "server/GiftCodes.h"

#include "core/StringExtensions.h"
#include "server/Products.h"
#include "server/Secrets.h"

#include <stdexcept>

namespace warren::GiftCodes {

std::string Create(Database& data, const std::string& productId) {
    constexpr int Length = 16; // the game accepts no other length
    const std::optional<StoreProduct> product = Products::Known(data, productId);
    if (!product || !Products::HasContents(data, *product))
        throw std::runtime_error("no published product of the store has the product id " + productId);
    if (Products::IsSoldOut(data, *product))
        throw std::runtime_error("each copy of " + productId + " has an owner, or is kept for another gift code");
    std::string code = StringExtensions::RandomAlphaNumericString(Length);
    data.Run("INSERT INTO giftCodes (code, product, description) VALUES (?, ?, ?)", Secrets::Hash(code), product->id,
             product->displayName);
    return code;
}

} // namespace warren::GiftCodes
