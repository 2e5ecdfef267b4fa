#pragma once

#include "admin/toolkit/ContentManagerScene.h"
#include "level/BuilderGroup.h"

namespace warren {

// The cards of the builder's toolbox, group by group: what lies in each, and in which order.
class BuilderGroupManagerScene final : public ContentManagerScene<BuilderGroup> {
    using Shared = std::shared_ptr<BuilderGroup>;

    RemotePublishableContentManager<BuilderGroup>& Contents() const override;
    std::string ListTitle() const override { return "Toolbox groups"; }
    AdminRow Describe(const BuilderGroup& group) const override;
    void Fill(Form& form, BuilderGroup& group) override;

    void ShowItems(const Shared& group);
    void ShowItemsToAdd(const Shared& group);
};

} // namespace warren
