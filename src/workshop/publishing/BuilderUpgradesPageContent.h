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

// The menu's page about building. Here the player creates a level, opens the list of his levels, or buys
// objects for the toolbox.
class BuilderUpgradesPageContent final : public PulloutPageContent, public ScrollListDelegate {
public:
    BuilderUpgradesPageContent();
    ~BuilderUpgradesPageContent() override;

    // Opens the scene's menu on this page, and scrolls to the kind.
    static void Offer(PulloutMenuScene& scene, const std::string& entityName);

    // Scrolls to the kind that the player wants to buy, as soon as the list is loaded.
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
    std::string _wantedName; // the kind to scroll to
};

} // namespace warren
