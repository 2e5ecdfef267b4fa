#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "level/BuilderItem.h"

#include <memory>

namespace warren {

// The catalogue of what a level can be made of. Players get all changes together, when it is published.
class BuilderItemManagerScene final : public AdminManagerScene {
    void OnAdminLoginComplete() override;

    void ShowItems();
    void EditItem(const BuilderItem& item);
    void Fill(Form& form, const std::shared_ptr<BuilderItem>& item);
};

} // namespace warren
