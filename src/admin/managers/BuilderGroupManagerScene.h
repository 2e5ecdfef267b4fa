#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "level/BuilderGroup.h"
#include "workshop/builder/KindPictures.h"

#include <memory>

namespace warren {

// The cards of the builder's toolbox, group by group: what lies in each, and in which order. Players get all changes
// together, with those of the builder items.
class BuilderGroupManagerScene final : public AdminManagerScene {
    using Shared = std::shared_ptr<BuilderGroup>; // as it is edited, until it is saved

    void OnAdminLoginComplete() override;

    void ShowGroups();
    void ShowItems(const Shared& group);
    void SetGroupRecord(const Shared& group);
    void ShowItemsToAdd(const Shared& group);

    std::unique_ptr<KindPictures> _pictures;
};

} // namespace warren
