#pragma once

#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

#include <string_view>

namespace warren {

class PageLoader;
class Shop;
struct StoreProduct;

// Sells hints and slow time.
class HintsPageContent final : public PulloutPageContent {
public:
    // Lists this item class first.
    void BeginWith(std::string_view itemClass);

    void OnCreate() override;
    void OnStart() override;

private:
    Routine Fetch();
    void Show(const StoreProduct& product, std::string_view icon);

    Shop* _shop = nullptr;
    PageLoader* _loader = nullptr;
    bool _beginsWithSlowTime = false;
};

} // namespace warren
