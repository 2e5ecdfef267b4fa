#include "admin/managers/BuilderGroupManagerScene.h"

#include "backend/ContentManagers.h"
#include "level/LocalBuilderItemManager.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// An id that the catalogue doesn't know stays in the group: the item may come back.
std::string NameOfItem(const std::string& id) {
    const LocalBuilderItemManager::Item item = LocalBuilderItemManager::GetBuilderItemById(id);
    return item ? item->displayName : "[MISSING ITEM]";
}

} // namespace

RemotePublishableContentManager<BuilderGroup>& BuilderGroupManagerScene::Contents() const {
    return App::Instance()->Client<RemoteBuilderGroupManager>();
}

AdminRow BuilderGroupManagerScene::Describe(const BuilderGroup& group) const {
    const std::string count = std::to_string(group.builderItems.size()) + " items";
    return {.title = group.name, .detail = group.IsPublished() ? count + ", published" : count};
}

void BuilderGroupManagerScene::Fill(Form& form, BuilderGroup& group) {
    form.AddText("Name", group.name);
    form.AddToggle("Special", group.isSpecial);
    form.AddButton("Items...", [this, shared = std::make_shared<BuilderGroup>(group)] {
        Show([this, shared] { ShowItems(shared); });
    });
}

void BuilderGroupManagerScene::ShowItems(const Shared& group) {
    std::vector<std::string>& ids = group->builderItems;
    std::vector<AdminRow> rows;
    for (size_t i = 0; i < ids.size(); ++i) {
        AdminRow row{.title = NameOfItem(ids[i])};
        const auto swapWith = [this, group, i](size_t other) {
            return [this, group, i, other] {
                std::swap(group->builderItems[i], group->builderItems[other]);
                ShowItems(group);
            };
        };
        if (i > 0)
            row.moveUp = swapWith(i - 1);
        if (i + 1 < ids.size())
            row.moveDown = swapWith(i + 1);
        row.remove = [this, group, id = ids[i]] {
            std::erase(group->builderItems, id);
            ShowItems(group);
        };
        rows.push_back(std::move(row));
    }
    SetList(group->name, std::move(rows));
    AddListAction("Add an item", [this, group] { Show([this, group] { ShowItemsToAdd(group); }); });
    AddListAction("Save the order", [this, group] {
        Request<bool>(Contents().UpdateUpdatableProperties(*group), [this](bool) { GoBack(); });
    });
}

void BuilderGroupManagerScene::ShowItemsToAdd(const Shared& group) {
    std::vector<AdminRow> rows;
    for (const LocalBuilderItemManager::Item& item : LocalBuilderItemManager::BuilderItems()) {
        if (std::ranges::find(group->builderItems, item->id) != group->builderItems.end())
            continue;
        rows.push_back({.title = item->displayName, .detail = item->name, .open = [this, group, id = item->id] {
                            group->builderItems.push_back(id);
                            GoBack();
                        }});
    }
    SetList("Add to " + group->name, std::move(rows));
}

} // namespace warren
