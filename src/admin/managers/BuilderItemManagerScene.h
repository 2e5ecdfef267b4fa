#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "backend/ContentManagers.h"
#include "level/BuilderItem.h"
#include "workshop/builder/KindPictures.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

// Edits the catalogue of the objects that levels are made of. All changes are published together.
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
    std::string _typedName; // the name that was typed for a new item, even if there is no such entity
};

} // namespace warren
