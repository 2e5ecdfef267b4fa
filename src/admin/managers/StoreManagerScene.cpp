/*
 * Edits store catalogues and their products on three kinds of pages: all catalogues, the products
 * of one, and the products that could be added to it. The pages fetch their data anew, and most
 * changes end by closing the record and showing the page again. Two fields are shared by the
 * pages: `_published`, the catalogue against which warnings are checked, and `_itemClass`, the
 * class whose products are listed. The items must be fetched before any product is opened, because
 * DisplayEditMenu looks into their cache.
 */
#include "admin/managers/StoreManagerScene.h"

#include "admin/managers/StoreProductEditor.h"
#include "admin/managers/StoreRows.h"
#include "admin/toolkit/ItemClassNames.h"
#include "ui/ButtonExtensions.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace warren {

namespace {

void AddVersions(Form& form, StoreCatalog& catalog) {
    for (const StoreGame& game : StoreGames)
        catalog.minAppVersionByAppId[game.id]; // creates all entries first, because the form keeps references to them
    form.AddNote("Players get the newest published catalogue that their game is new enough for. Empty is for all.");
    for (const StoreGame& game : StoreGames)
        form.AddText(std::string(game.name) + " from version", catalog.minAppVersionByAppId[game.id], Form::Version);
}

// Compares ids only, so a product that has been edited still counts as the same one. A product
// that isn't created yet has an empty id.
bool IsIn(const StoreCatalog& catalog, const StoreProduct& product) {
    return std::ranges::find(catalog.storeProducts, product.id, &StoreProduct::id) != catalog.storeProducts.end();
}

// The returned function owns a copy of the catalogue, because it can run after the argument is
// gone, and because AddVersions inserts missing entries and hands out references to them.
Form::Fill LinesOfCatalog(const StoreCatalog& catalog) {
    return [shown = std::make_shared<StoreCatalog>(catalog)](Form& form) { AddVersions(form, *shown); };
}

// The editor is shared with the returned function for the same reason: the form's lines need it
// for as long as they are shown.
Form::Fill LinesOfProduct(const UpdateStoreProductRequest& sold) {
    return
        [shown = std::make_shared<StoreProductEditor>(sold.storeProduct, sold.item)](Form& form) { shown->Fill(form); };
}

} // namespace

// -- Catalogues

void StoreManagerScene::OnAdminLoginComplete() {
    Show([this] { DisplayStoreCatalogsMenu(); });
}

// Fetches the items first, because the pages show their rarity and remaining supply.
void StoreManagerScene::DisplayStoreCatalogsMenu() {
    Request<std::vector<Item>>(StoredItems().GetItems(this), [this](const std::vector<Item>&) {
        Request<std::vector<StoreCatalog>>(Catalogs().GetStoreCatalogs(this),
                                           [this](const std::vector<StoreCatalog>& all) { ListCatalogs(all); });
    });
}

void StoreManagerScene::ListCatalogs(const std::vector<StoreCatalog>& all) {
    // Finds the newest published catalogue. With versions 2 and 3 published and 4 a draft, it is
    // 3. The search starts from the one that is already held, so `>=` lets a freshly fetched copy
    // of the same version replace it.
    for (const StoreCatalog& catalog : all) {
        if (catalog.IsPublished() && catalog.version >= _published.version)
            _published = catalog;
    }
    std::vector<AdminRow> rows;
    // Needs a loop of its own, because DescribeCatalog compares with the final `_published`. In a
    // single loop, an older published catalogue could be taken for the current one and lose its
    // delete button.
    for (const StoreCatalog& catalog : all)
        rows.push_back(DescribeCatalog(catalog));
    SetList("Store", std::move(rows));
    AddListAction("New catalogue", [this] {
        Request<StoreCatalog>(Catalogs().CreateStoreCatalog(this), [this](const StoreCatalog&) { ShowAgain(); });
    });
    AddListAction("Tell players...", [this] { NotifyPlayers(); });
}

// Describes a catalogue as a row of the list. The catalogue that players see has no button for deleting it.
AdminRow StoreManagerScene::DescribeCatalog(const StoreCatalog& catalog) {
    AdminRow row{.title = TitleOf(catalog),
                 .detail = StateOf(catalog),
                 .isPublished = catalog.IsPublished(),
                 .open = [this, id = catalog.id] { Show([this, id] { DisplayStoreCatalog(id); }); }};
    if (catalog.id != _published.id)
        row.remove = [this, catalog] {
            // Only a published catalogue can be in use by older games, so a draft is deleted
            // without this warning.
            const std::string whoMissesIt =
                catalog.IsPublished() ? " Games too old for a newer one would have nothing to sell." : "";
            Ask("Delete " + TitleOf(catalog) + "?" + whoMissesIt, "Delete", [this, catalog] {
                Request<bool>(Catalogs().DeleteStoreCatalog(catalog, this), [this](bool) { ShowAgain(); });
            });
        };
    return row;
}

void StoreManagerScene::SetCatalogRecord(const StoreCatalog& catalog) {
    SetPageRecord(TitleOf(catalog), [this, catalog](Form& form) {
        // Made each time the form is filled. The form changes this copy, while `catalog` stays as
        // it was loaded, so that Save gets both.
        const auto edited = std::make_shared<StoreCatalog>(catalog);
        form.AddNote(!catalog.IsPublished()        ? "Players don't have it yet."
                     : catalog.unpublished.empty() ? "Players have it as it is here."
                                                   : "Players have it as it was published last. What was changed since "
                                                     "waits for you to publish it again.");
        AddVersions(form, *edited);
        form.AddSubmit("Save", [this, catalog, edited] {
            // Save receives the loaded catalogue with its title and a function that shows its
            // lines, then the edited one. The hashes it passes to the callback go on to the
            // backend with the update.
            Save<StoreCatalog, bool>(
                {TitleOf(catalog), catalog, LinesOfCatalog}, *edited,
                [this, edited](const ContentHashes& replaced) {
                    return Catalogs().UpdateStoreCatalog(*edited, this, {}, replaced);
                },
                [this](bool) {
                    Toast::DisplaySuccessText("Saved");
                    CloseRecord();
                    ShowAgain();
                });
        });
    });
}

void StoreManagerScene::NotifyPlayers() {
    Ask("Tell all players that there are new things to buy?", "Tell them", [this] {
        Request<bool>(StoredItems().NotifyNewItems(), [](bool) { Toast::DisplaySuccessText("All players are told"); });
    });
}

// -- The products of one catalogue

void StoreManagerScene::DisplayStoreCatalog(const std::string& catalogId) {
    // The request takes a catalogue, but only the id is known here, so the other fields keep their
    // defaults.
    StoreCatalog wanted;
    wanted.id = catalogId;
    Request<StoreCatalog>(Catalogs().GetCatalog(wanted, this), [this](const StoreCatalog& catalog) {
        std::vector<AdminRow> rows;
        // Lists only the products of the chosen class. The catalogue that the callbacks capture
        // still has all of them.
        for (const StoreProduct& product : OfClass(catalog.storeProducts, _itemClass)) {
            AdminRow row = RowOf(product);
            if (catalog.HasUnpublished(product.id))
                row.detail += ", not published yet";
            row.open = [this, catalog, product] { EditStoreProduct(catalog, product); };
            row.remove = [this, catalog, product] { AskToTakeOut(catalog, product); };
            rows.push_back(std::move(row));
        }
        SetList(TitleOf(catalog), std::move(rows),
                "None of these are sold yet. Make a new one, or add one that there is already.");
        AddProductActions(catalog);
        SetCatalogRecord(catalog);
    });
}

void StoreManagerScene::AskToTakeOut(const StoreCatalog& catalog, const StoreProduct& product) {
    // Checks the published catalogue and not the one being edited, because taking a product out
    // changes nothing for players until the next publishing.
    const std::string whoMissesIt =
        IsIn(_published, product) ? " Players can buy it until the catalogue is published again." : "";
    Ask("Take " + TitleOf(product) + " out of " + TitleOf(catalog) + "?" + whoMissesIt, "Take it out",
        [this, catalog, product] {
            Request<bool>(Catalogs().RemoveStoreProduct(catalog, product, this), [this, product](bool) {
                Toast::DisplaySuccessText(TitleOf(product) + " is out");
                CloseRecord();
                ShowAgain();
            });
        });
}

void StoreManagerScene::AddProductActions(const StoreCatalog& catalog) {
    std::vector<std::string> names;
    for (const ItemClassName& known : ItemClassNames)
        names.emplace_back(known.name);
    // The names above are in the order of ItemClassNames, so the index of the current class marks
    // the right choice, and the callback can turn an index back into a class.
    const auto chosen = std::ranges::find(ItemClassNames, _itemClass, &ItemClassName::itemClass);
    AddListChoice(std::move(names), static_cast<int>(chosen - ItemClassNames.begin()), [this](int index) {
        _itemClass = ItemClassNames[static_cast<size_t>(index)].itemClass;
        // The open record may be a product of the previous class, which the new list no longer
        // shows.
        CloseRecord();
        ShowAgain();
    });
    AddListAction("New", [this, catalog] { CreateProduct(catalog); });
    AddListAction("Add another...", [this, catalog] { Show([this, catalog] { ShowProductsToAdd(catalog); }); });
    Button& publish = AddPublishAction("Publish", [this, catalog] {
        // Names what players can buy now but couldn't after publishing. If that is nothing, the
        // catalogue is published without a question.
        const std::string missing = MissingIn(catalog, _published);
        if (missing.empty())
            Publish(catalog);
        else
            Ask("Players could no longer buy " + missing + ". Publish it all the same?", "Publish",
                [this, catalog] { Publish(catalog); });
    });
    // Gold marks a catalogue with changes that players don't have yet.
    if (!catalog.unpublished.empty())
        ButtonExtensions::MakeGoldButton(publish);
}

void StoreManagerScene::Publish(const StoreCatalog& catalog) {
    Request<StoreCatalog>(Catalogs().PublishCatalog(catalog, this), [this](const StoreCatalog& published) {
        // Set from the answer at once, because only the list of catalogues would update it
        // otherwise. Until then, the warnings on this page would compare with the catalogue that
        // was published before.
        _published = published;
        Toast::DisplaySuccessText("Published");
        // The published data lacks drafts and the remaining supply, so fetches the items again.
        TakeOverPublished([this] {
            Request<std::vector<Item>>(StoredItems().GetItems(this), [this](const std::vector<Item>&) { ShowAgain(); });
        });
    });
}

void StoreManagerScene::ShowProductsToAdd(const StoreCatalog& catalog) {
    Request<std::vector<StoreProduct>>(
        Products().GetStoreProducts(_itemClass, catalog.id, this),
        [this, catalog](const std::vector<StoreProduct>& others) {
            std::vector<AdminRow> rows;
            for (const StoreProduct& product : OfClass(others, _itemClass)) {
                AdminRow row = RowOf(product);
                // Opens the same form as for a product in the catalogue. As IsIn doesn't find this
                // one there, its button says "Add", and saving puts it into the catalogue.
                row.open = [this, catalog, product] { EditStoreProduct(catalog, product); };
                // On this page the button deletes the product itself, whereas on the page of a
                // catalogue it only takes the product out.
                row.remove = [this, product] { AskToDelete(product); };
                rows.push_back(std::move(row));
            }
            SetList("Add to " + TitleOf(catalog), std::move(rows), "There are no others. Go back to make a new one.");
        });
}

void StoreManagerScene::AskToDelete(const StoreProduct& product) {
    // A product that isn't in the published catalogue can't be bought anyway, so the question then
    // has no warning.
    const std::string whoMissesIt = IsIn(_published, product) ? " Players could no longer buy it." : "";
    Ask("Delete " + TitleOf(product) + " for good?" + whoMissesIt, "Delete", [this, product] {
        Request<bool>(Products().DeleteStoreProduct(product, this), [this](bool) { ShowAgain(); });
    });
}

// -- One product

// Opens a form for a new product. The backend gets the product once the administrator saves it.
void StoreManagerScene::CreateProduct(const StoreCatalog& catalog) {
    StoreProduct product;
    product.itemClass = _itemClass;
    // Quantifiable products have no item of their own, so the form gets none. The others start
    // with an item of the same class that is in both pools. The ids stay empty in both cases,
    // which tells SaveProduct to create the product.
    if (product.IsQuantifiable()) {
        product.isConsumable = true;
        return DisplayEditMenu(catalog, product, {});
    }
    Item item;
    item.itemClass = _itemClass;
    item.pools = {ItemPool::Store, ItemPool::Encounter};
    DisplayEditMenu(catalog, product, item);
}

void StoreManagerScene::EditStoreProduct(const StoreCatalog& catalog, const StoreProduct& product) {
    // Fetches the product again, so that the form starts from what the backend has now and not
    // from the copy in the row.
    Request<StoreProduct>(Products().GetStoreProduct(product, this),
                          [this, catalog](const StoreProduct& found) { DisplayEditMenu(catalog, found); });
}

void StoreManagerScene::DisplayEditMenu(const StoreCatalog& catalog, const StoreProduct& product) {
    // A product without a cached item stands for its whole class and is edited without an item.
    // This relies on the items having been fetched: with an empty cache, a single ring would be
    // taken for its class.
    const bool standsForItsClass = !RemoteItemManager::GetCachedItem(product.id);
    if (product.IsQuantifiable() || standsForItsClass)
        return DisplayEditMenu(catalog, product, {});
    Request<Item>(StoredItems().GetItem(product.id, this),
                  [this, catalog, product](const Item& item) { DisplayEditMenu(catalog, product, item); });
}

void StoreManagerScene::DisplayEditMenu(const StoreCatalog& catalog, const StoreProduct& product,
                                        const std::optional<Item>& item) {
    // The editor holds what the form changes, and `stored` what the backend is known to have. Both
    // are shared, so that the steps of SaveProduct, and a second press after a failure, go on with
    // the same state.
    const auto editor = std::make_shared<StoreProductEditor>(product, item);
    const auto stored = std::make_shared<UpdateStoreProductRequest>(product, item);
    EditRecord(TitleOf(product), [this, catalog, editor, stored](Form& form) {
        editor->Fill(form);
        form.AddSubmit(IsIn(catalog, stored->storeProduct) ? "Save" : "Add",
                       [this, catalog, editor, stored] { SaveProduct(catalog, stored, editor); });
    });
}

// Saves in several steps. If one fails, the next press on the button continues from there.
void StoreManagerScene::SaveProduct(const StoreCatalog& catalog, const Stored& stored,
                                    const std::shared_ptr<StoreProductEditor>& editor) {
    // Built anew in each pass, so it contains the ids that earlier passes have taken over. A new
    // ring takes three passes: the first creates the product, the second fetches its item, and the
    // third saves both. A new quantifiable product takes two, and an existing one only the last.
    const UpdateStoreProductRequest changed(editor->Product(), editor->SoldItem());
    if (changed.storeProduct.id.empty())
        return Request<StoreProduct>(Catalogs().CreateStoreProduct(catalog, changed.storeProduct, this),
                                     [this, catalog, stored, editor](const StoreProduct& created) {
                                         // The id must be in the editor before the next pass. With
                                         // an empty id, that pass would create another product.
                                         editor->TakeIds(created.id, {});
                                         *stored = {created, {}};
                                         SaveProduct(catalog, stored, editor);
                                     });
    // Fetches the rabbit or ring, which the backend has created together with the product.
    if (changed.item && changed.item->id.empty())
        return Request<Item>(StoredItems().GetItem(changed.storeProduct.id, this),
                             [this, catalog, stored, editor](const Item& made) {
                                 // Keeps the product's id and adds that of the item, so the next
                                 // pass goes on to the actual saving.
                                 editor->TakeIds(stored->storeProduct.id, made.id);
                                 // Save gets `stored` as the earlier state, so it needs the item
                                 // that was created, too.
                                 stored->item = made;
                                 SaveProduct(catalog, stored, editor);
                             });
    // Reached only when the product, and the item if there is one, have ids. Save gets the state
    // known from the backend beside the changed one, and hands the resulting hashes to the update.
    Save<UpdateStoreProductRequest, StoreProduct>(
        {TitleOf(stored->storeProduct), *stored, LinesOfProduct}, changed,
        [this, changed](const ContentHashes& replaced) {
            return Products().UpdateStoreProduct(changed.storeProduct, changed.item, this, {}, replaced);
        },
        [this, catalog](const StoreProduct& saved) { OnStoreProductUpdated(catalog, saved); });
}

void StoreManagerScene::OnStoreProductUpdated(const StoreCatalog& catalog, const StoreProduct& saved) {
    // Uses the catalogue as it was when the form was opened. This decides both whether the product
    // must be added and what the message says.
    const bool isNew = !IsIn(catalog, saved);
    Steps steps;
    if (isNew)
        steps.Add([this, catalog, saved] { return Catalogs().AddStoreProduct(catalog, saved, this); });
    // Fetches the season and the supply for the list, because the backend may have changed them.
    if (RemoteItemManager::GetCachedItem(saved.id))
        steps.Add([this, saved] { return StoredItems().GetItem(saved.id, this); });
    // Runs after the steps, so the message and the redrawn list come when the product is in the
    // catalogue and its item is up to date.
    Request(std::move(steps), [this, saved, isNew] {
        Toast::DisplaySuccessText(TitleOf(saved) + (isNew ? " added" : " updated"));
        CloseRecord();
        ShowAgain();
    });
}

} // namespace warren
