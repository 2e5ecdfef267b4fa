#include "admin/managers/KingdomManagerScene.h"

#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "shell/BuilderWays.h"
#include "ui/Button.h"

#include <memory>
#include <utility>

namespace warren {

namespace {

template<class Client> Client& TheClient() {
    return App::Instance()->Client<Client>();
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

} // namespace

void KingdomManagerScene::OnAdminLoginComplete() {
    Show([this] { ShowRealms(); });
}

template<class Container, class Client>
void KingdomManagerScene::EditContainer(Client& client, const Container& container) {
    auto edited = std::make_shared<Container>(container);
    EditRecord(container.name, [this, edited, &client](Form& form) {
        form.AddText("Name", edited->name);
        form.AddButton("Save the name", [this, edited, &client] {
            Request<bool>(client.UpdateProperty(*edited, "name"), [this](bool) { ShowAgain(); });
        });
        form.AddHeader(edited->IsPublished() ? "Players have it." : "Players don't have it yet.");
        form.AddButton("Publish", [this, edited, &client] {
            Request<Container>(client.Publish(*edited), [this](const Container&) {
                Toast::DisplaySuccessText("Published");
                ShowAgain();
            });
        });
        if (edited->IsPublished())
            form.AddButton("Withdraw", [this, edited, &client] {
                Request<Container>(client.Unpublish(*edited), [this](const Container&) { ShowAgain(); });
            });
    });
}

template<class Container, class Item, class Client>
void KingdomManagerScene::ShowContainer(Client& client, const std::string& id, std::vector<Item> Container::* items,
                                        std::function<void(const Item&)> open,
                                        std::function<void(const Container&)> addActions) {
    Request<Container>(client.Get(id), [this, &client, items, open, addActions](const Container& container) {
        std::vector<AdminRow> rows;
        const std::vector<Item>& contained = container.*items;
        for (size_t i = 0; i < contained.size(); ++i) {
            const Item& item = contained[i];
            const auto swapWith = [&](size_t other) {
                return [this, &client, container, items, i, other] {
                    Container changed = container;
                    std::swap((changed.*items)[i], (changed.*items)[other]);
                    Request<bool>(client.UpdateItemsOrder(changed), [this](bool) { ShowAgain(); });
                };
            };
            AdminRow row{.title = item.name,
                         .detail = item.IsPublished() ? "published" : "draft",
                         .open = [open, item] { open(item); },
                         .remove =
                             [this, &client, container, item] {
                                 Ask("Delete " + item.name + "?", "DELETE", [this, &client, container, item] {
                                     Request<bool>(client.DeleteItem(container, item), [this](bool) { ShowAgain(); });
                                 });
                             }};
            if (i > 0)
                row.moveUp = swapWith(i - 1);
            if (i + 1 < contained.size())
                row.moveDown = swapWith(i + 1);
            rows.push_back(std::move(row));
        }
        SetList(container.name, std::move(rows));
        AddListAction("New", [this, &client, container] {
            Request<Item>(client.CreateItem(container, NewItem(container)), [this](const Item&) { ShowAgain(); });
        });
        addActions(container);
        EditContainer(client, container);
    });
}

void KingdomManagerScene::ShowRealms() {
    ShowContainer<Kingdom, Realm>(
        TheClient<RemoteKingdomManager>(), KingdomId, &Kingdom::realms,
        [this](const Realm& realm) { Show([this, id = realm.id] { ShowPacks(id); }); },
        [this](const Kingdom& kingdom) {
            AddListAction("Build the lobby", [this, id = kingdom.level] { BuildLobby(id); });
        });
}

void KingdomManagerScene::ShowPacks(const std::string& realmId) {
    ShowContainer<Realm, LevelPack>(
        TheClient<RemoteRealmManager>(), realmId, &Realm::levelPacks,
        [this](const LevelPack& pack) { Show([this, id = pack.id] { ShowLevels(id); }); },
        [this](const Realm& realm) {
            AddListAction("New pack with levels", [this, realm] {
                Request<LevelPack>(TheClient<RemoteRealmManager>().GenerateLevelPack(realm),
                                   [this](const LevelPack&) { ShowAgain(); });
            });
            AddListAction("Build the lobby", [this, id = realm.level] { BuildLobby(id); });
        });
}

void KingdomManagerScene::ShowLevels(const std::string& packId) {
    ShowContainer<LevelPack, Level>(
        TheClient<RemoteLevelPackManager>(), packId, &LevelPack::levels,
        [this](const Level& level) { EditLevel(level); }, [](const LevelPack&) {});
}

void KingdomManagerScene::EditLevel(const Level& level) {
    EditRecord(level.name, [id = level.id](Form& form) {
        form.AddButton("Build", [id] { (void)App::Instance()->Builder()->BuildLevel(id); });
        form.AddButton("Play", [id] { (void)App::Instance()->Builder()->TryLevel(id); });
    });
}

void KingdomManagerScene::BuildLobby(const std::string& levelId) {
    (void)App::Instance()->Builder()->BuildLevel(levelId);
}

} // namespace warren
