#pragma once

#include "admin/toolkit/AdminCell.h"
#include "backend/records/StoreCatalog.h"
#include "backend/records/StoreProduct.h"

#include <array>
#include <string>
#include <vector>

// How what the store sells stands in the lists of administrators.
namespace warren {

// The games that share the store, by the name under which each asks for it.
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

// In the order of the list.
std::vector<StoreProduct> OfClass(const std::vector<StoreProduct>& all, const std::string& itemClass);

// The classes of items that only the catalogue before sells. A new one is empty, and takes the place of the old one.
std::string MissingIn(const StoreCatalog& catalog, const StoreCatalog& before);

} // namespace warren
