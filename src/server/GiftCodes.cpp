#include "server/GiftCodes.h"

#include "backend/records/StoreProduct.h"
#include "core/StringExtensions.h"
#include "server/Content.h"
#include "server/Secrets.h"

#include <stdexcept>

namespace warren::GiftCodes {

std::string Create(Database& data, const std::string& productId) {
    constexpr int Length = 16; // the game takes no other
    const auto productById = Content::All<StoreProduct>(data, ContentKind::StoreProduct);
    const StoreProduct* product = productById.Find(productId);
    if (!product)
        throw std::runtime_error("there is no product " + productId);
    std::string code = StringExtensions::RandomAlphaNumericString(Length);
    data.Run("INSERT INTO giftCodes (code, product, description) VALUES (?, ?, ?)", Secrets::Hash(code), productId,
             product->displayName);
    return code;
}

} // namespace warren::GiftCodes
