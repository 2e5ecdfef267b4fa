#include "admin/managers/BuilderItemManagerScene.h"

#include "backend/ContentManagers.h"
#include "level/TileObjectKind.h"
#include "shell/loading/SceneTransitioner.h"

namespace warren {

namespace {

RemoteBuilderItemManager& Items() {
    return App::Instance()->Client<RemoteBuilderItemManager>();
}

} // namespace

void BuilderItemManagerScene::OnAdminLoginComplete() {
    Show([this] { ShowItems(); });
}

void BuilderItemManagerScene::ShowItems() {
    Request<std::vector<BuilderItem>>(Items().GetBuilderItems(), [this](const std::vector<BuilderItem>& items) {
        std::vector<AdminRow> rows;
        for (const BuilderItem& item : items)
            rows.push_back({.title = item.displayName, .detail = item.name, .open = [this, item] {
                                Request<BuilderItem>(Items().GetBuilderItem(item),
                                                     [this](const BuilderItem& found) { EditItem(found); });
                            }});
        SetList("Builder items", std::move(rows));
        AddListAction("New", [this] { EditItem({}); });
        AddListAction("Publish all", [this] {
            Request<bool>(Items().PublishBuilderItems(), [](bool) { Toast::DisplaySuccessText("Published"); });
        });
        AddListAction("Toolbox groups...",
                      [] { App::Instance()->Transitioner().TransitionToScene("BuilderGroupManagerScene"); });
    });
}

void BuilderItemManagerScene::EditItem(const BuilderItem& item) {
    auto edited = std::make_shared<BuilderItem>(item);
    EditRecord(item.id.empty() ? "New item" : item.displayName, [this, edited](Form& form) { Fill(form, edited); });
}

void BuilderItemManagerScene::Fill(Form& form, const std::shared_ptr<BuilderItem>& item) {
    form.AddText("Name", item->displayName);
    form.AddText("Entity", item->name);
    form.AddText("Since version", item->minAppVersion);
    form.AddEnum("Type", item->type);
    form.AddNumber("Sub-type", item->subType);
    form.AddEnum("Material", item->materialType);
    form.AddEnum("Element", item->elementalType);
    form.AddEnum("Layer", item->layer);
    form.AddEnum("Faces", item->startDirection);
    form.AddToggle("Locked", item->unlockPrice.has_value(), [&form, item](bool isLocked) {
        item->unlockPrice = isLocked ? std::optional<Price>(Price{100, CurrencyType::Gold}) : std::nullopt;
        form.onRebuild();
    });
    if (item->unlockPrice)
        form.AddPrice("Price", *item->unlockPrice);
    const auto saved = [this] {
        Toast::DisplaySuccessText("Saved");
        ShowAgain();
    };
    if (item->id.empty()) {
        form.AddButton("Create", [this, item, saved] {
            Request<std::string>(Items().CreateNewBuilderItem(*item), [this, saved](const std::string&) {
                CloseRecord();
                saved();
            });
        });
        return;
    }
    form.AddButton(
        "Save", [this, item, saved] { Request<bool>(Items().UpdateBuilderItem(*item), [saved](bool) { saved(); }); });
    form.AddButton("Delete", [this, item] {
        Ask("Delete " + item->displayName + "?", "DELETE", [this, item] {
            Request<bool>(Items().DeleteBuilderItem(*item), [this](bool) {
                CloseRecord();
                ShowAgain();
            });
        });
    });
}

} // namespace warren
