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

// The cards of the builder's toolbox, group by group: what lies in each, and in which order. Players get all changes
// together, with those of the builder items.
class BuilderGroupManagerScene final : public AdminManagerScene {
    using Shared = std::shared_ptr<BuilderGroup>; // as it is edited, until it is saved

    void OnAdminLoginComplete() override;
    bool LosesChanges(Leaving what) const override;
    bool SaveChanges() override;

    RemoteBuilderGroupManager& BuilderGroupManager() const { return AppOf(*this).Client<RemoteBuilderGroupManager>(); }
    void ShowGroups();
    void ShowItems(const Shared& group);
    void SetGroupRecord(const Shared& group);
    void SaveGroup(const Shared& group);
    void ShowItemsToAdd(const Shared& group);

    std::vector<BuilderItem> _items; // that there are: players may still have others
    std::shared_ptr<const KindPictures> _pictures;
    Shared _edited; // null while none is
    BuilderGroup _stored;
    bool _isAdding = false; // items to it
};

} // namespace warren
