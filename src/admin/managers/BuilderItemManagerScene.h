#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "backend/ContentManagers.h"
#include "level/BuilderItem.h"
#include "workshop/builder/KindPictures.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

// The catalogue of what a level can be made of. Players get all changes together, when it is published.
class BuilderItemManagerScene final : public AdminManagerScene {
    void OnAdminLoginComplete() override;

    void DisplayBuilderItemCollection();
    BuilderItem NewItem() const;
    void DisplayEditMenu(const BuilderItem& item);
    void Fill(Form& form, const std::shared_ptr<BuilderItem>& item,
              const std::shared_ptr<const KindPictures>& pictures);
    void AddActions(Form& form, const BuilderItem& opened, const std::shared_ptr<BuilderItem>& item);
    void DisplayCreateTemplateMenu(const BuilderItem& item);
    int32_t GetHighestAvailableSubType(TileObjectType type) const;
    void TryItems();
    RemoteBuilderItemManager& BuilderItemManager() const { return AppOf(*this).Client<RemoteBuilderItemManager>(); }

    std::vector<BuilderItem> _items;
    std::shared_ptr<const KindPictures> _pictures;
    std::string _writtenName; // of a new one, also while there is no such thing
};

} // namespace warren
