/*
 * Lists the builder items from the server and lets an administrator create, edit, try out, delete
 * and publish them. Pressing a row fetches that item again and opens it in a form. The form works
 * on a shared copy, which reaches the server only when it is submitted. An empty id marks an item
 * that the server doesn't have yet, and decides which lines and buttons the form gets. Loading the
 * list also refreshes _items and _pictures, which the forms need for free sub-types and previews.
 */
#include "admin/managers/BuilderItemManagerScene.h"

#include "admin/managers/BuilderItemPictures.h"
#include "admin/managers/EntityTemplateForm.h"
#include "backend/AppVersion.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "level/TileFactory.h"
#include "shell/BuilderNavigator.h"
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/EntityTemplates.h"
#include "ui/Picture.h"
#include "ui/TextField.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Returns an error if the entity has no template, because players couldn't place it.
std::string IsEntity(const std::string& name) {
    // The names are read once, at the first check, and then kept, so a template that is added
    // later counts only after a restart. If the templates can't be read, the list stays empty and
    // each name is refused.
    static const std::vector<std::string> Known = [] {
        ObjectTemplates templates(EntityComponentTypes());
        return ReadEntityTemplates(templates) ? std::vector<std::string>() : templates.Names();
    }();
    return std::ranges::find(Known, name) == Known.end() ? "is no thing that the game knows" : "";
}

// Gives the text beside an item in the list. An item "fence" for 50 gold becomes "fence, 50 gold",
// and without a price, or with a free one, just "fence".
std::string PriceOf(const BuilderItem& item) {
    if (!item.unlockPrice || item.unlockPrice->IsFree())
        return item.name;
    return item.name + ", " + std::to_string(item.unlockPrice->amount) +
           (item.unlockPrice->currencyType == CurrencyType::Gems ? " gems" : " gold");
}

} // namespace

void BuilderItemManagerScene::OnAdminLoginComplete() {
    // The list is loaded through a function, so that ShowAgain() can refresh it after an item is
    // created, saved or deleted.
    Show([this] { DisplayBuilderItemCollection(); });
}

void BuilderItemManagerScene::DisplayBuilderItemCollection() {
    Request<std::vector<BuilderItem>>(
        BuilderItemManager().GetBuilderItems(), [this](const std::vector<BuilderItem>& items) {
            // Has to be compared before _items is replaced. _items starts empty, so the first load
            // that brings items also draws the pictures.
            const bool hasOthers = items.size() != _items.size();
            _items = items;
            // This has to come before the drawing, because DrawBuilderItems() takes its names from
            // LocalBuilderItemManager. An item that exists only on the server would otherwise get
            // no picture.
            for (const BuilderItem& item : items)
                LocalBuilderItemManager::AddBuilderItemIfMissing(item);
            if (hasOthers)
                _pictures = DrawBuilderItems(AppOf(*this));
            std::vector<AdminRow> rows;
            for (const BuilderItem& item : items)
                rows.push_back({.title = item.displayName,
                                .detail = PriceOf(item),
                                .picture = PictureOf(_pictures, item.name),
                                .open = [this, item] {
                                    Request<BuilderItem>(BuilderItemManager().GetBuilderItem(item),
                                                         [this](const BuilderItem& found) { DisplayEditMenu(found); });
                                }});
            SetList(ServerContext::Instance().Localized("BUILDER_ITEMS"), std::move(rows));
            AddListAction("New", [this] { DisplayEditMenu(NewItem()); });
            AddListAction("Try them", [this] { TryItems(); });
            AddPublishAction("Publish all", [this] {
                Request<bool>(BuilderItemManager().PublishBuilderItems(), [this](bool) {
                    Toast::DisplaySuccessText("Builder items published!");
                    TakeOverPublished();
                });
            });
        });
}

BuilderItem BuilderItemManagerScene::NewItem() const {
    BuilderItem item;
    item.minAppVersion = AppVersion();
    item.type = TileObjectType::Obstacle;
    // Needs the type from the line above, because sub-types are counted separately for each type.
    item.subType = GetHighestAvailableSubType(item.type);
    item.layer = TileLayer::Middle;
    item.unlockPrice = Price{50, CurrencyType::Gold};
    return item;
}

// Returns one more than the highest sub-type in use. With 1, 2 and 5 taken the result is 6, so
// gaps aren't filled, and a type without items starts at 1. It knows only the items of the last
// loaded list.
int32_t BuilderItemManagerScene::GetHighestAvailableSubType(TileObjectType type) const {
    int32_t highest = 0;
    for (const BuilderItem& item : _items) {
        if (item.type == type)
            highest = std::max(highest, item.subType);
    }
    return highest + 1;
}

// Opens a small local level, in which all items can be placed, including unpublished ones.
void BuilderItemManagerScene::TryItems() {
    auto& client = AppOf(*this).Client<ZBPRemoteReferenceDataManager>();
    // The answer itself isn't used here. The level is built in the callback, so that it opens only
    // once the request for the test items is done.
    Request<ZBPReferenceData>(client.GetBuilderItemsTest(nullptr), [this](const ZBPReferenceData&) {
        constexpr Coordinate Size = {LevelFactory::DefaultDimension, LevelFactory::DefaultDimension};
        Random& random = SharedRandom::Generator();
        LevelDefinition definition(Size, Theme::Forest);
        definition.Insert(TileFactory::RabbitTile(random));
        definition.Insert(TileFactory::EndGoalTile(random, {1, 0}));
        definition.Insert(TileFactory::GroundTile(random, {0, 1}));
        Level level;
        level.id = "test";
        level.name = "Test";
        // The builder receives nothing but the level, so the tiles have to be stored in it before
        // BuildLevel() is called.
        level.StoreLevelDefinition(definition);
        AppOf(*this).Builder()->BuildLevel(level);
    });
}

void BuilderItemManagerScene::DisplayEditMenu(const BuilderItem& item) {
    // The form changes only this copy. It lives outside the function that fills the form, so that
    // entered values survive a rebuild, while `item` keeps the state at opening for the comparison
    // in Save().
    const auto edited = std::make_shared<BuilderItem>(item);
    _typedName = item.name;
    EditRecord(item.id.empty() ? "New item" : item.displayName, [this, item, edited, pictures = _pictures](Form& form) {
        Fill(form, edited, pictures);
        AddActions(form, item, edited);
    });
}

void BuilderItemManagerScene::Fill(Form& form, const std::shared_ptr<BuilderItem>& item,
                                   const std::shared_ptr<const KindPictures>& pictures) {
    // The handler below refers to this picture, so both have to belong to the same form. For a new
    // item the preview follows the name while it is typed.
    Picture& picture = form.AddPicture();
    picture.SetSprite(pictures->Find(item->name));
    if (item->id.empty())
        form.AddText("Entity", item->name, IsEntity)
            .onValueChanged.AddForever([this, pictures, &picture](const std::string& name) {
                _typedName = name;
                picture.SetSprite(pictures->Find(name));
            });
    else
        form.AddNote("Entity: " + item->name); // can't be changed, because levels refer to it
    form.AddText("Name", item->displayName, Form::Needed);
    form.AddText("Since version", item->minAppVersion, Form::Version);
    // Switching this off drops the price, and switching it on again starts at 50 gold, not at the
    // earlier amount.
    form.AddToggle("Has to be bought", item->unlockPrice.has_value(), [&form, item](bool isLocked) {
        item->unlockPrice = isLocked ? std::optional<Price>(Price{50, CurrencyType::Gold}) : std::nullopt;
        form.Rebuild();
    });
    // The line edits the value inside the optional, so it may exist only while there is a price.
    // That is why the toggle above rebuilds the form.
    if (item->unlockPrice)
        form.AddPrice("Price", *item->unlockPrice);
    // For an item that is shipped with the game, these lines are left out, so its type, sub-type,
    // layer, material and element stay as they are.
    if (item->id.empty() || !LocalBuilderItemManager::IsShipped(item->name)) {
        form.AddEnum("Type", item->type, [this, &form, item] {
            // The old number belongs to the old type and might be taken in the new one. The
            // rebuild shows the new number.
            item->subType = GetHighestAvailableSubType(item->type);
            form.Rebuild();
        });
        form.AddNumber("Sub-type", item->subType);
        form.AddEnum("Layer", item->layer);
        form.AddEnum("Material", item->materialType);
        form.AddEnum("Element", item->elementalType);
    }
    form.AddEnum("Faces", item->startDirection);
}

void BuilderItemManagerScene::DisplayCreateTemplateMenu(const BuilderItem& item) {
    // Both the form's lines and the submit action hold this pointer, because the template form
    // must outlive the lines that edit its fields.
    const auto entity = std::make_shared<EntityTemplateForm>(item);
    EditRecord("New template", [this, item, entity](Form& form) {
        entity->Fill(form);
        form.AddSubmit("Write", [this, entity] {
            // Kept as a function, because it runs either at once or later, when the administrator
            // has agreed to replace the existing template.
            const auto write = [entity] {
                const std::optional<std::string> path = entity->Write();
                if (path)
                    Toast::DisplaySuccessText("Written: " + *path);
                else
                    Toast::DisplayErrorText("This could not be written.");
            };
            if (entity->IsThere())
                Ask("There is a template of " + entity->Name() + " already. Write over it?", "Write", write);
            else
                write();
        });
        // The item still has no id, so this returns to the form for a new item, with the name that
        // was typed there.
        form.AddButton("Back", [this, item] { DisplayEditMenu(item); });
    });
}

void BuilderItemManagerScene::AddActions(Form& form, const BuilderItem& opened,
                                         const std::shared_ptr<BuilderItem>& item) {
    if (item->id.empty()) {
        form.AddSubmit("Create", [this, item] {
            Request<std::string>(BuilderItemManager().CreateNewBuilderItem(*item), [this, item](const std::string& id) {
                // With the id set, DisplayEditMenu() treats the item as an existing one and offers
                // "Save" and "Delete" instead of "Create".
                item->id = id;
                Toast::DisplaySuccessText("BuilderItem saved!");
                DisplayEditMenu(*item);
                ScrollToEnd();
                ShowAgain();
            });
        });
        form.AddButton("New template", [this, item] {
            // Puts the typed name into a copy, because the form's own item accepts only names of existing entities.
            BuilderItem wanted = *item;
            wanted.name = _typedName;
            DisplayCreateTemplateMenu(wanted);
        });
        return;
    }
    form.AddSubmit("Save", [this, opened, item] {
        // Makes the form lines for any given state of the item. Each state gets its own copy, so
        // these lines can't change the item that is being edited.
        const auto lines = [this](const BuilderItem& content) -> Form::Fill {
            return
                [this, shown = std::make_shared<BuilderItem>(content)](Form& other) { Fill(other, shown, _pictures); };
        };
        Save<BuilderItem, bool>(
            {opened.displayName, opened, lines}, *item,
            [this, item](const ContentHashes& replaced) {
                // The hashes tell the server which content this update is meant to replace, so
                // they have to be passed on unchanged.
                return BuilderItemManager().UpdateBuilderItem(*item, replaced);
            },
            [this, item](bool) {
                Toast::DisplaySuccessText("BuilderItem saved!");
                DisplayEditMenu(*item);
                ShowAgain();
            });
    });
    form.AddButton("Delete", [this, item] {
        Ask("Delete " + item->name + "?", "Delete", [this, item] {
            Request<bool>(BuilderItemManager().DeleteBuilderItem(*item), [this](bool) {
                Toast::DisplaySuccessText("BuilderItem deleted!");
                // The record is closed before the list is refreshed, because its item no longer
                // exists.
                CloseRecord();
                ShowAgain();
            });
        });
    });
}

} // namespace warren
