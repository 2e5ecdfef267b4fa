#pragma once

#include "admin/toolkit/AdminCell.h"
#include "backend/records/StoreCatalog.h"
#include "backend/records/StoreProduct.h"

#include <array>
#include <string>
#include <vector>

// Describes catalogues and products for the lists of administrators.
namespace warren {

// The games that share the store. Each requests its catalogue by its `id`.
struct StoreGame {
    const char* id;
    const char* name;
};
inline constexpr std::array StoreGames = {StoreGame{StoreCatalog::PuzzleAppId, "Warren"},
                                          StoreGame{"zb-race", "The race"}};

std::string TitleOf(const StoreCatalog& catalog);
std::string TitleOf(const StoreProduct& product);
std::string StateOf(const StoreCatalog& catalog);

AdminRow RowOf(const StoreProduct& product);

// The products of an item class, in the order of the list.
std::vector<StoreProduct> OfClass(const std::vector<StoreProduct>& all, const std::string& itemClass);

// Names the item classes that `before` sells, but `catalog` doesn't. Used to warn before publishing: a new catalogue
// starts empty, and replaces the previous one.
std::string MissingIn(const StoreCatalog& catalog, const StoreCatalog& before);

} // namespace warren
