#include "admin/managers/KingdomManagerScene.h"

#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/ListExtensions.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "shell/BuilderWays.h"
#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/Label.h"
#include "ui/panels/DropdownPanel.h"
#include "ui/panels/NotificationPanel.h"
#include "ui/panels/TouchCatcher.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace warren {

namespace {

template<class Client> Client& TheClient() {
    return App::Instance()->Client<Client>();
}

std::vector<Realm>& ItemsOf(Kingdom& kingdom) {
    return kingdom.realms;
}
std::vector<LevelPack>& ItemsOf(Realm& realm) {
    return realm.levelPacks;
}
std::vector<Level>& ItemsOf(LevelPack& pack) {
    return pack.levels;
}

Level NewItem(const LevelPack&) {
    Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
    level.isKingdom = true;
    return level;
}
LevelPack NewItem(const Realm&) {
    LevelPack pack;
    pack.name = "New pack";
    return pack;
}
Realm NewItem(const Kingdom&) {
    Realm realm;
    realm.name = "New realm";
    return realm;
}

template<class Item> std::string StateOf(const Item& item) {
    if constexpr (std::is_same_v<Item, Level>) {
        if (!item.IsValidated())
            return item.IsPublished() ? "published, changed since" : "draft, not beaten yet";
    }
    return item.IsPublished() ? "published" : "draft";
}

bool CanBePlayed(const Level& level) {
    return level.IsPublished();
}
template<class Container> bool CanBePlayed(const Container& container) {
    return container.IsPublished() &&
           (container.id == CommunityRealmId || // there players find each other's
            std::ranges::any_of(container.ContainedItems(), [](const auto& item) { return CanBePlayed(item); }));
}

// A level that nobody has beaten as it is now doesn't reach players, and nothing does that has no level.
template<class Container> std::string WhatWasPublished(const Container& container) {
    if (!CanBePlayed(container))
        return "Published, but there is no level in it to play yet";
    if constexpr (std::is_same_v<Container, LevelPack>) {
        const auto left =
            std::ranges::count_if(container.levels, [](const Level& level) { return !level.IsValidated(); });
        if (left > 0)
            return "Published, but for " + std::to_string(left) + " not beaten yet";
    }
    return "Published";
}

template<class Container> size_t IndexOfParent(const std::vector<Container>& containers, const std::string& itemId) {
    const auto parent = std::ranges::find_if(containers, [&itemId](const Container& container) {
        return std::ranges::any_of(container.ContainedItems(),
                                   [&itemId](const auto& item) { return item.id == itemId; });
    });
    return static_cast<size_t>(parent - containers.begin());
}

} // namespace

// -- The whole

void KingdomManagerScene::OnAdminLoginComplete() {
    _before = KingdomManagerContext::Instance();
    Show([this] { ShowRealms(); });
}

void KingdomManagerScene::Reload(const std::function<void()>& then) {
    Request<Kingdom>(TheClient<RemoteKingdomManager>().Get(KingdomId), [this, then](const Kingdom& kingdom) {
        _kingdom = kingdom;
        ShowAgain();
        then();
    });
}

void KingdomManagerScene::GoOnWhereHeWas() {
    const std::optional<KingdomManagerContext> before = std::exchange(_before, {});
    if (!before || !FindRealm(before->realmId))
        return;
    Show([this, id = before->realmId] { ShowPacks(id); });
    const Realm* realm = FindRealmOfPack(before->packId);
    if (!realm || realm->id != before->realmId)
        return;
    const LevelPack& pack = *std::ranges::find(realm->levelPacks, before->packId, &LevelPack::id);
    const auto level = std::ranges::find(pack.levels, before->levelId, &Level::id);
    if (level != pack.levels.end())
        ScrollTo(static_cast<size_t>(level - pack.levels.begin()));
    Show([this, id = before->packId] { ShowLevels(id); });
    if (level != pack.levels.end())
        EditLevel(pack, *level);
}

const Realm* KingdomManagerScene::FindRealm(std::string_view id) const {
    const auto realm = std::ranges::find(_kingdom->realms, id, &Realm::id);
    return realm == _kingdom->realms.end() ? nullptr : &*realm;
}

const Realm* KingdomManagerScene::FindRealmOfPack(std::string_view packId) const {
    const size_t index = IndexOfParent(_kingdom->realms, std::string(packId));
    return index < _kingdom->realms.size() ? &_kingdom->realms[index] : nullptr;
}

// -- What all containers have in common

template<class Container, class Client, class Item>
void KingdomManagerScene::ShowContainer(Client& client, const Container& container,
                                        const std::function<void(const Item&)>& open) {
    std::vector<AdminRow> rows;
    const auto shown =
        std::make_shared<const Container>(container); // a realm is large, and there is a row for each pack
    const std::vector<Item>& items = container.ContainedItems();
    for (size_t i = 0; i < items.size(); ++i) {
        const Item& item = items[i];
        rows.push_back({.title = std::to_string(i + 1) + ". " + item.name,
                        .detail = StateOf(item),
                        .isPublished = item.IsPublished(),
                        .open = [open, item] { open(item); },
                        .moveTo =
                            [this, &client, shown, i](size_t place) {
                                Container changed = *shown;
                                ListExtensions::MoveItem(ItemsOf(changed), static_cast<int>(i),
                                                         static_cast<int>(place));
                                Request<bool>(client.UpdateItemsOrder(changed), [this](bool) { Reload(); });
                            },
                        .remove =
                            [this, &client, shown, item] {
                                Ask("Delete " + item.name + "?", "Delete", [this, &client, shown, item] {
                                    Request<bool>(client.DeleteItem(*shown, item), [this](bool) { Reload(); });
                                });
                            }});
    }
    SetList(container.name, std::move(rows));
    AddListAction("New", [this, &client, container, open] {
        Request<Item>(client.CreateItem(container, NewItem(container)), [this, open](const Item& item) {
            ScrollToEnd();
            Reload([open, item] { open(item); });
        });
    });
    AddPublishAction("Publish", [this, &client, container] {
        Request<Container>(client.Publish(container), [this](const Container& published) {
            Toast::DisplaySuccessText(WhatWasPublished(published));
            TakeOverPublished();
            Reload();
        });
    });
}

template<class Container, class Client>
void KingdomManagerScene::SetContainerRecord(Client& client, const Container& container,
                                             const std::function<void(Form&)>& addLines) {
    SetPageRecord(container.name, [this, container, addLines, &client](Form& form) {
        addLines(form);
        form.AddNote(CanBePlayed(container)    ? "Players have it as it was published last."
                     : container.IsPublished() ? "Players see it once it has a level that was beaten and published."
                                               : "Players don't have it yet.");
        if (container.IsPublished() && !std::is_same_v<Container, Kingdom>)
            form.AddButton("Withdraw", [this, container, &client] {
                AskBeforeLeaving(Leaving::Record, [this, container, &client] {
                    Request<Container>(client.Unpublish(container), [this](const Container&) { Reload(); });
                });
            });
        if constexpr (requires { container.level; }) {
            form.AddButton("Build lobby", [id = container.level] { (void)App::Instance()->Builder()->BuildLevel(id); });
            form.AddButton("Watch lobby", [id = container.level] { (void)App::Instance()->Builder()->WatchLevel(id); });
        }
    });
}

template<class Container, class Client, class Item>
void KingdomManagerScene::AskWhereTo(Client& client, const std::vector<Container>& containers, size_t from,
                                     const Item& item) {
    SceneObject& question = GetCanvas().Make("admin_move");
    const auto& choice = Child<DropdownPanel>(*question.GetComponent<Element>(), "choice");
    const auto leave = [&question, &panel = *choice.panel] {
        panel.Dismiss({.completion = [&question] { question.GetScene().Destroy(question); }});
    };
    Child<TouchCatcher>(*question.GetComponent<Element>(), "beside").onTouch.AddForever(leave);

    std::vector<std::string> names;
    for (const Container& container : containers)
        names.push_back(container.name);
    choice.dropdown->SetOptions(std::move(names));
    choice.dropdown->SetValueSilently(static_cast<int>(from));
    choice.dropdown->onValueChanged.AddForever([this, leave, &client, containers, from, item](int to) {
        leave();
        Request<bool>(client.MoveItem(containers[from], containers[static_cast<size_t>(to)], item), [this](bool) {
            Toast::DisplaySuccessText("Moved");
            CloseRecord();
            Reload();
        });
    });
    choice.panel->Text().SetText("Where shall " + item.name + " go?");
    choice.panel->Display();
}

template<class Container, class Client, class Item, class Rename>
void KingdomManagerScene::AddPlace(Form& form, Client& client, const std::vector<Container>& containers,
                                   const Item& item, Rename rename) {
    const size_t from = IndexOfParent(containers, item.id);
    if (from == containers.size())
        return;
    struct Wish {
        Item item;
        size_t place;
    };
    const auto& items = containers[from].ContainedItems();
    const auto place = static_cast<size_t>(std::ranges::find(items, item.id, &Item::id) - items.begin());
    const auto wish = std::make_shared<Wish>(Wish{item, place + 1});
    form.AddText("Name", wish->item.name, Form::Needed);
    form.AddNumber("Place", wish->place, 1, static_cast<int64_t>(items.size()));
    form.AddSubmit("Save", [this, &client, containers, from, place, wish, rename, name = item.name] {
        Steps steps;
        if (wish->item.name != name)
            steps.Add([rename, wish] { return rename(wish->item); });
        if (wish->place != place + 1) {
            Container changed = containers[from];
            ListExtensions::MoveItem(ItemsOf(changed), static_cast<int>(place), static_cast<int>(wish->place) - 1);
            steps.Add([&client, changed] { return client.UpdateItemsOrder(changed); });
        }
        Request(std::move(steps), [this, place, wish] {
            Toast::DisplaySuccessText("Saved");
            CloseRecord();
            if (wish->place != place + 1)
                ScrollTo(wish->place - 1);
            Reload();
        });
    });
    if (containers.size() > 1)
        form.AddButton("Move", [this, &client, containers, from, item] {
            AskBeforeLeaving(Leaving::Record,
                             [this, &client, containers, from, item] { AskWhereTo(client, containers, from, item); });
        });
}

// -- The pages

void KingdomManagerScene::ShowRealms() {
    if (!_kingdom)
        return Reload([this] { GoOnWhereHeWas(); });
    KingdomManagerContext::Instance() = {};
    auto& client = TheClient<RemoteKingdomManager>();
    const Kingdom& kingdom = *_kingdom;
    ShowContainer<Kingdom, RemoteKingdomManager, Realm>(
        client, kingdom, [this](const Realm& realm) { Show([this, id = realm.id] { ShowPacks(id); }); });
    SetContainerRecord(client, kingdom, [this, &client](Form& form) {
        const auto edited = std::make_shared<Kingdom>(*_kingdom);
        form.AddText("Name", edited->name, Form::Needed);
        form.AddSubmit("Save", [this, &client, edited] {
            Request<bool>(client.UpdateProperty(*edited, "name"), [this](bool) {
                Toast::DisplaySuccessText("Saved");
                Reload();
            });
        });
    });
}

void KingdomManagerScene::ShowPacks(const std::string& realmId) {
    const Realm* found = FindRealm(realmId);
    if (!found)
        return GoBack(); // it was deleted
    KingdomManagerContext::Instance() = {.realmId = realmId};
    auto& client = TheClient<RemoteRealmManager>();
    const Realm& realm = *found;
    ShowContainer<Realm, RemoteRealmManager, LevelPack>(
        client, realm, [this](const LevelPack& pack) { Show([this, id = pack.id] { ShowLevels(id); }); });
    AddListAction("Players' best levels", [this, &client, realm] {
        Request<LevelPack>(client.GenerateLevelPack(realm), [this](const LevelPack&) {
            ScrollToEnd();
            Reload();
        });
    });
    SetContainerRecord(client, realm, [this, &client, realm](Form& form) {
        AddPlace(form, TheClient<RemoteKingdomManager>(), std::vector{*_kingdom}, realm,
                 [&client](const Realm& renamed) { return client.UpdateProperty(renamed, "name"); });
    });
}

void KingdomManagerScene::ShowLevels(const std::string& packId) {
    const Realm* realm = FindRealmOfPack(packId);
    if (!realm)
        return GoBack();
    const LevelPack& pack = *std::ranges::find(realm->levelPacks, packId, &LevelPack::id);
    KingdomManagerContext& context = KingdomManagerContext::Instance();
    context = {.realmId = realm->id, .packId = packId, .levelId = context.levelId};
    for (const Level& level : pack.levels)
        context.levelIds.push_back(level.id);
    auto& client = TheClient<RemoteLevelPackManager>();
    ShowContainer<LevelPack, RemoteLevelPackManager, Level>(
        client, pack, [this, pack](const Level& level) { EditLevel(pack, level); });
    SetContainerRecord(client, pack, [this, &client, pack](Form& form) {
        AddPlace(form, TheClient<RemoteRealmManager>(), _kingdom->realms, pack,
                 [&client](const LevelPack& renamed) { return client.UpdateProperty(renamed, "name"); });
    });
}

void KingdomManagerScene::EditLevel(const LevelPack& pack, const Level& level) {
    KingdomManagerContext::Instance().levelId = level.id;
    EditRecord(level.name, [this, packId = pack.id, level](Form& form) {
        const Realm* realm = FindRealmOfPack(packId);
        if (!realm)
            return;
        AddPlace(form, TheClient<RemoteLevelPackManager>(), realm->levelPacks, level, [](const Level& renamed) {
            return TheClient<ZBPRemoteLevelManager>().UpdateLevelName(renamed, nullptr);
        });
        Label& statistics = form.AddNote("");
        statistics.Owner().SetActive(false);
        form.AddButton("Build", [id = level.id] { (void)App::Instance()->Builder()->BuildLevel(id); });
        form.AddButton("Play", [id = level.id] { (void)App::Instance()->Builder()->TryLevel(id); });
        form.AddButton("Watch", [id = level.id] { (void)App::Instance()->Builder()->WatchLevel(id); });
        form.AddButton("Statistics", [this, id = level.id, note = Ref(&statistics)] {
            Request<LevelStats>(
                TheClient<ZBPRemoteLevelManager>().GetLevelStats(id, this), [note](const LevelStats& stats) {
                    if (!note)
                        return;
                    note->SetText(std::to_string(stats.players) + (stats.players == 1 ? " player, " : " players, ") +
                                  std::to_string(stats.winnerPct) + "% have won. " + std::to_string(stats.upVotes) +
                                  " like it, " + std::to_string(stats.downVotes) + " don't. Played for " +
                                  stats.timePlayedString + ".");
                    note->Owner().SetActive(true);
                });
        });
    });
}

} // namespace warren
