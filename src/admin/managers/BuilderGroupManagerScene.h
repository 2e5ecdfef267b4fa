#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "backend/ContentManagers.h"
#include "level/BuilderGroup.h"
#include "level/BuilderItem.h"
#include "workshop/builder/KindPictures.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

// Edits the groups of the builder's toolbox: which items a group has, and in which order. All groups are published
// together, with the builder items.
class BuilderGroupManagerScene final : public AdminManagerScene {
    using Shared = std::shared_ptr<BuilderGroup>; // the edited copy of a group

    void OnAdminLoginComplete() override;
    bool LosesChanges(Leaving what) const override;
    bool SaveChanges() override;

    RemoteBuilderGroupManager& BuilderGroupManager() const { return AppOf(*this).Client<RemoteBuilderGroupManager>(); }
    void ShowGroups();
    void ShowItems(const Shared& group);
    void SetGroupRecord(const Shared& group);
    void SaveGroup(const Shared& group);
    void ShowItemsToAdd(const Shared& group);

    std::vector<BuilderItem> _items; // all items, including unpublished ones
    std::shared_ptr<const KindPictures> _pictures;
    Shared _edited; // null if no group is open
    BuilderGroup _stored;
    bool _isAdding = false; // whether the page for adding items is open
};

} // namespace warren
