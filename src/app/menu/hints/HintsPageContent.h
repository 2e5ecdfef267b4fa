#pragma once

#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

#include <string_view>

namespace warren {

class PageLoader;
class PurchasableDelegate;
struct StoreProduct;

// Sells what helps in a level, to whoever has none left.
class HintsPageContent final : public PulloutPageContent {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    Routine Fetch();
    void Show(const StoreProduct& product, std::string_view icon);

    PurchasableDelegate* _shop = nullptr;
    PageLoader* _loader = nullptr;
};

} // namespace warren
