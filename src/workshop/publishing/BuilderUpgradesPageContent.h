#pragma once

#include "backend/records/StoreProduct.h"
#include "ui/ScrollList.h"
#include "ui/pullout/PulloutPageContent.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

class KindPictures;
class PageLoader;
class PulloutMenuScene;
class Shop;

// Where the menu's way to building leads: to a new level, to those of before, and to what is still locked in the
// player's toolbox.
class BuilderUpgradesPageContent final : public PulloutPageContent, public ScrollListDelegate {
public:
    BuilderUpgradesPageContent();
    ~BuilderUpgradesPageContent() override;

    // Opens the menu of the scene there.
    static void Offer(PulloutMenuScene& scene, const std::string& entityName);

    // To the one that he wanted to place, as soon as it is there.
    void ScrollToEntity(std::string entityName);

    void OnCreate() override;
    void OnStart() override;

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    void ShowOwnLevels() const;
    Routine FetchData();
    void DrawPictures();
    void ShowWanted();

    std::unique_ptr<KindPictures> _pictures;
    ScrollList* _list = nullptr;
    PageLoader* _loader = nullptr;
    Shop* _shop = nullptr;
    std::vector<StoreProduct> _products;
    std::string _wantedName; // of an entity
};

} // namespace warren
