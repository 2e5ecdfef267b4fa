/*
 * Lists the groups of builder items and lets an administrator change a group's name, special mark,
 * items and order before saving. After the login it loads all items, then the groups. Opening a
 * group makes two copies of it: the pages share and change _edited, while _stored keeps the loaded
 * state, and the difference between them tells whether changes could be lost. SaveGroup sends the
 * edited copy and then makes both equal again. Publishing is a separate step for all groups
 * together.
 */
#include "admin/managers/BuilderGroupManagerScene.h"

#include "admin/managers/BuilderItemPictures.h"
#include "core/ListExtensions.h"
#include "level/LocalBuilderItemManager.h"
#include "ui/ButtonExtensions.h"

#include <algorithm>
#include <array>
#include <tuple>
#include <utility>

namespace warren {

namespace {

// The row for an item of a group. An unknown id gets a row, too, because the item may come back.
AdminRow RowOf(const std::string& id, const std::shared_ptr<const KindPictures>& pictures) {
    const LocalBuilderItemManager::Item item = LocalBuilderItemManager::GetBuilderItemById(id);
    if (!item)
        return {.title = "[MISSING ITEM]"};
    return {.title = item->displayName, .detail = item->name, .picture = PictureOf(pictures, item->name)};
}

// What the builder uses a group of this name for, and how many items it has.
std::string UseOf(const BuilderGroup& group) {
    static constexpr std::array Uses = {std::pair{"main", "the toolbox"}, std::pair{"lobby", "only for lobbies"},
                                        std::pair{"kingdom_level", "only for the kingdom's levels"},
                                        std::pair{"containables", "what a crate can hold"}};
    // The name is a std::string, so this compares the text and not the pointers. "main" with 12
    // items gives "the toolbox, 12 items"; an unknown special group with 3 gives "3 items,
    // special".
    const auto use = std::ranges::find(Uses, group.name, &std::pair<const char*, const char*>::first);
    const std::string count = std::to_string(group.builderItems.size()) + " items";
    return use != Uses.end() ? std::string(use->second) + ", " + count : count + (group.isSpecial ? ", special" : "");
}

void AddOwnLines(Form& form, BuilderGroup& group) {
    form.AddText("Name", group.name, Form::Needed);
    form.AddToggle("Special", group.isSpecial);
}

// The lines of a form that shows the whole group, with its items.
Form::Fill LinesOf(const BuilderGroup& group) {
    // The copy keeps the form independent of later edits. It is held by a pointer because
    // AddOwnLines needs a group that it may change, while a captured value would be const in this
    // lambda.
    return [shown = std::make_shared<BuilderGroup>(group)](Form& form) {
        AddOwnLines(form, *shown);
        for (const std::string& name : LocalBuilderItemManager::EntityNames()) {
            const LocalBuilderItemManager::Item item = LocalBuilderItemManager::GetBuilderItem(name);
            const bool isIn = item && std::ranges::find(shown->builderItems, item->id) != shown->builderItems.end();
            // Every entity name gets a line, whether it is in the group or not, so two versions of
            // a group have the same lines here. The order of the items doesn't show.
            form.AddChoice(item ? item->displayName : name, {isIn ? "in it" : "not in it"}, 0, {});
        }
    };
}

} // namespace

// Adds unpublished items to the local catalogue, so that they can be put into groups, too.
void BuilderGroupManagerScene::OnAdminLoginComplete() {
    Show([this] {
        auto& tools = AppOf(*this).Client<RemoteBuilderItemManager>();
        Request<std::vector<BuilderItem>>(tools.GetBuilderItems(), [this](const std::vector<BuilderItem>& items) {
            _items = items;
            for (const BuilderItem& item : items)
                LocalBuilderItemManager::AddBuilderItemIfMissing(item);
            // Drawn only once; later loads use the same pictures.
            if (!_pictures)
                _pictures = DrawBuilderItems(AppOf(*this));
            ShowGroups();
        });
    });
}

void BuilderGroupManagerScene::ShowGroups() {
    Request<std::vector<BuilderGroup>>(BuilderGroupManager().List(), [this](const std::vector<BuilderGroup>& found) {
        std::vector<BuilderGroup> groups = found;
        // false sorts before true, so special groups come first, and then the names decide:
        // special "lobby" and "main" come before an ordinary "crates".
        std::ranges::sort(groups, {},
                          [](const BuilderGroup& group) { return std::tuple(!group.isSpecial, group.name); });
        std::vector<AdminRow> rows;
        for (const BuilderGroup& group : groups)
            rows.push_back({.title = group.name, .detail = UseOf(group), .open = [this, group] {
                                // The row holds its own copy of the loaded group, so both copies
                                // start equal. The page keeps the pointer, so that showing it
                                // again finds the edits.
                                _stored = group;
                                _edited = std::make_shared<BuilderGroup>(group);
                                Show([this, shared = _edited] { ShowItems(shared); });
                            }});
        // With no group open, LosesChanges has nothing to compare and returns false.
        _edited = nullptr;
        SetList("Toolbox", std::move(rows));
        AddListAction("New", [this] {
            BuilderGroup group;
            group.name = "_new_group";
            Request<BuilderGroup>(BuilderGroupManager().Create(group), [this](const BuilderGroup&) { ShowAgain(); });
        });
        AddPublishAction("Publish all", [this] {
            Request<bool>(AppOf(*this).Client<RemoteBuilderItemManager>().PublishBuilderItems(), [this](bool) {
                Toast::DisplaySuccessText("Builder items published!");
                TakeOverPublished();
            });
        });
    });
}

// Changes to a group are kept until the administrator leaves the page of that group.
bool BuilderGroupManagerScene::LosesChanges(Leaving what) const {
    // The page for adding items edits the same copy, so going back from it loses nothing. Going
    // back from the group's own page does.
    const bool isKept = what == Leaving::Record || (what == Leaving::Page && _isAdding);
    // The order of the items counts, too: [a, b] against [b, a] is a change.
    return _edited && !isKept &&
           std::tie(_edited->name, _edited->isSpecial, _edited->builderItems) !=
               std::tie(_stored.name, _stored.isSpecial, _stored.builderItems);
}

bool BuilderGroupManagerScene::SaveChanges() {
    SaveGroup(_edited);
    return true;
}

void BuilderGroupManagerScene::ShowItems(const Shared& group) {
    _isAdding = false;
    const std::vector<std::string>& ids = group->builderItems;
    std::vector<AdminRow> rows;
    for (size_t i = 0; i < ids.size(); ++i) {
        AdminRow row = RowOf(ids[i], _pictures);
        // Each row's actions hold its index, which may no longer fit once an item moves or goes.
        // ShowAgain therefore has to follow each change, to build the rows anew.
        row.moveTo = [this, group, i](size_t place) {
            ListExtensions::MoveItem(group->builderItems, static_cast<int>(i), static_cast<int>(place));
            ShowAgain();
        };
        row.remove = [this, group, i] {
            group->builderItems.erase(group->builderItems.begin() + static_cast<std::ptrdiff_t>(i));
            ShowAgain();
        };
        rows.push_back(std::move(row));
    }
    SetList(group->name, std::move(rows), "There is nothing in it yet. Add something above.");
    AddListAction("Add items...", [this, group] { Show([this, group] { ShowItemsToAdd(group); }); });
    // If the list has changed, adds a second "Save" above it, because an upright screen hides the form with the first
    // one.
    if (ids != _stored.builderItems)
        ButtonExtensions::MakeGoldButton(AddListAction("Save", [this, group] { SaveGroup(group); }));
    SetGroupRecord(group);
}

void BuilderGroupManagerScene::SetGroupRecord(const Shared& group) {
    SetPageRecord(group->name, [this, group](Form& form) {
        AddOwnLines(form, *group);
        form.AddNote("A special group says what can be placed somewhere. Any other is a family: its items take each "
                     "other's place.");
        form.AddSubmit("Save", [this, group] { SaveGroup(group); });
        form.AddButton("Delete", [this, group] {
            Ask("Delete " + group->name + "?", "Delete",
                [this, group] { Request<bool>(BuilderGroupManager().Delete(group->id), [this](bool) { GoBack(); }); });
        });
    });
}

void BuilderGroupManagerScene::SaveGroup(const Shared& group) {
    Save<BuilderGroup, bool>(
        {_stored.name, _stored, LinesOf}, *group,
        [this, group](const ContentHashes& replaced) {
            return BuilderGroupManager().UpdateUpdatableProperties(*group, replaced);
        },
        [this, group](bool) {
            // Has to come before GoBack: with both copies equal, LosesChanges finds no unsaved
            // change on the way out.
            _stored = *group;
            Toast::DisplaySuccessText("Saved. Players have it once you publish all.");
            GoBack();
        });
}

void BuilderGroupManagerScene::ShowItemsToAdd(const Shared& group) {
    _isAdding = true;
    std::vector<AdminRow> rows;
    for (const BuilderItem& item : _items) {
        if (std::ranges::find(group->builderItems, item.id) != group->builderItems.end())
            continue;
        AdminRow row = RowOf(item.id, _pictures);
        // The new item goes to the end of the group. Showing the page again leaves it out of this
        // list, so several can be added in a row.
        row.open = [this, group, id = item.id] {
            group->builderItems.push_back(id);
            ShowAgain();
        };
        rows.push_back(std::move(row));
    }
    SetList("Add to " + group->name, std::move(rows), "Everything is in it already.");
}

} // namespace warren
