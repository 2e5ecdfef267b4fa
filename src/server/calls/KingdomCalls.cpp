#include "backend/records/Kingdom.h"
#include "server/Campaign.h"
#include "server/Content.h"
#include "server/EditConflicts.h"
#include "server/KingdomComparison.h"
#include "server/KingdomLevels.h"
#include "server/LevelRecords.h"
#include "server/LobbyGates.h"
#include "server/Published.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

using Ids = std::vector<std::string>;
using Members = OrderedMap<JsonText>;

// Describes the content that contains other content, called items: a kingdom has realms, a realm has level packs, and a
// pack has levels. It is stored with the ids of its items, but administrators get the items themselves.
template<class T> struct Container;
template<> struct Container<Kingdom> {
    using Index = KingdomIndex;
    static constexpr std::string_view Kind = ContentKind::Kingdom;
    static constexpr auto ItemIds = &KingdomIndex::realms;
    static constexpr auto Items = &Kingdom::realms;
    static constexpr auto Path = "/kingdoms", ItemsName = "realms", ParentKey = "kingdomId";
    static constexpr std::string_view Gate = LobbyGates::ToRealm;
};
template<> struct Container<Realm> {
    using Index = RealmIndex;
    static constexpr std::string_view Kind = ContentKind::Realm;
    static constexpr auto ItemIds = &RealmIndex::levelPacks;
    static constexpr auto Items = &Realm::levelPacks;
    static constexpr auto Path = "/realms", ItemsName = "levelPacks", ParentKey = "realmId";
    static constexpr std::string_view Gate = LobbyGates::ToLevelPack;
};
template<> struct Container<LevelPack> {
    using Index = LevelPackIndex;
    static constexpr std::string_view Kind = ContentKind::LevelPack;
    static constexpr auto ItemIds = &LevelPackIndex::levels;
    static constexpr auto Items = &LevelPack::levels;
    static constexpr auto Path = "/levelPacks", ItemsName = "levels", ParentKey = "levelPackId";
};

template<class T> using IndexOf = typename Container<T>::Index;
template<class T> using ItemOf = typename std::decay_t<decltype(std::declval<T>().*Container<T>::Items)>::value_type;

template<class T> bool Exists(const Call& call, const std::string& id) {
    if constexpr (std::is_same_v<T, Level>)
        return call.data.Select("SELECT 1 FROM levels WHERE id = ?", id).Next();
    else
        return call.data
            .Select("SELECT 1 FROM content WHERE kind = ? AND id = ? AND json IS NOT NULL", Container<T>::Kind, id)
            .Next();
}

// Reads the stored record of a kingdom, realm or level pack. Leaves out the ids of items that don't exist any more.
template<class T> IndexOf<T> ReadIndex(const Call& call, const Content::Draft& draft) {
    auto index = FromStored<IndexOf<T>>(draft.json);
    std::erase_if(index.*Container<T>::ItemIds,
                  [&call](const std::string& itemId) { return !Exists<ItemOf<T>>(call, itemId); });
    return index;
}

template<class T> IndexOf<T> FindIndex(const Call& call, std::string_view id) {
    return ReadIndex<T>(call, Content::FindDraft(call.data, Container<T>::Kind, id));
}

// Connects the gates in the lobby of a kingdom to its realms, or of a realm to its level packs.
template<class T> void ConnectGates(const Call& call, const IndexOf<T>& index) {
    if constexpr (requires { Container<T>::Gate; })
        KingdomLevels::ConnectGates(call, index.level, Container<T>::Gate, index.*Container<T>::ItemIds);
}

template<class T> void Save(const Call& call, const IndexOf<T>& index) {
    Content::Save(call.data, Container<T>::Kind, index.id, ToJson(index));
    ConnectGates<T>(call, index);
}

template<class T> T Find(const Call& call, const std::string& id);

template<> Level Find(const Call& call, const std::string& id) {
    return LevelRecords::ListedDraft(call, id);
}

template<class T> T Find(const Call& call, const std::string& id) {
    const Content::Draft draft = Content::FindDraft(call.data, Container<T>::Kind, id);
    const IndexOf<T> index = ReadIndex<T>(call, draft);
    T container;
    container.id = id;
    container.name = index.name;
    container.publishedAt = draft.publishedAt;
    if constexpr (requires { container.level; })
        container.level = index.level;
    for (const std::string& itemId : index.*Container<T>::ItemIds)
        (container.*Container<T>::Items).push_back(Find<ItemOf<T>>(call, itemId));
    return container;
}

std::string Text(const Members& members, std::string_view key) {
    const JsonText* member = members.Find(key);
    const Result<std::string> text = member ? FromJson<std::string>(member->text) : Failure{};
    return text ? *text : std::string();
}

template<class T> T Create(const Call& call, const Members& sent) {
    IndexOf<T> index;
    index.id = Secrets::NewId();
    const std::string name = Text(sent, "name");
    index.name = Content::FreeName(call.data, Container<T>::Kind, name.empty() ? "New" : name);
    if constexpr (requires { index.level; })
        index.level = KingdomLevels::AddLobby(call, index.name);
    Save<T>(call, index);
    return Find<T>(call, index.id);
}

template<> Level Create(const Call& call, const Members& sent) {
    return KingdomLevels::Add(call, {ToJson(sent)});
}

void PublishItems(const Call& call, const Ids& levelIds) {
    for (const std::string& levelId : levelIds)
        KingdomLevels::Publish(call, levelId);
}

// The kingdom and the community realm can't be removed, because the game refers to them by id.
void CheckUnneeded(const std::string& id) {
    if (id == KingdomId || id == CommunityRealmId)
        throw Refusal{400, "Errors/STILL_NEEDED"};
}

// Throws a refusal if no level is published any more, because new players need one.
void CheckPlayable(const Call& call) {
    if (call.published.TheCampaign()->FirstLevel().empty())
        throw Refusal{400, "Errors/STILL_NEEDED"};
}

// The calls for kingdoms, realms or level packs. Changes reach players only after publishing.
template<class T> struct ContainerCalls {
    using C = Container<T>;
    using Item = ItemOf<T>;

    static std::vector<T> List(Call& call) {
        std::vector<T> containers;
        for (const Content::Draft& draft : Content::Drafts(call.data, C::Kind))
            containers.push_back(Find<T>(call, draft.id));
        return containers;
    }

    static T Get(Call& call) {
        T container = Find<T>(call, call.arguments[0]);
        if constexpr (std::is_same_v<T, Kingdom>)
            container.players = KingdomComparison::WithPlayers(call, container);
        return container;
    }

    static T New(Call& call, const std::optional<Members>& sent) { return Create<T>(call, sent.value_or(Members())); }

    // Changes the name, or the order of the items.
    static bool Update(Call& call, const Members& sent) {
        IndexOf<T> index = FindIndex<T>(call, call.arguments[0]);
        if (const std::string name = Text(sent, "name"); !name.empty()) {
            EditConflicts::Check(call, index.name, name);
            index.name = name;
            if constexpr (requires { index.level; })
                KingdomLevels::Rename(call, index.level, name);
        }
        const JsonText* order = sent.Find(C::ItemsName);
        if (const Result<Ids> ids = order ? FromJson<Ids>(order->text) : Failure{}) {
            EditConflicts::Check(call, index.*C::ItemIds, *ids);
            if (!std::ranges::is_permutation(*ids, index.*C::ItemIds))
                throw Refusal{412, "Errors/CHANGED_MEANWHILE"};
            index.*C::ItemIds = *ids;
            Campaign::PutCommunityLast(index.*C::ItemIds);
        }
        Save<T>(call, index);
        return true;
    }

    static T Publish(Call& call, const std::optional<JsonText>&) {
        const std::string& id = call.arguments[0];
        const IndexOf<T> index = FindIndex<T>(call, id);
        if constexpr (std::is_same_v<Item, Level>)
            PublishItems(call, index.*C::ItemIds);
        else {
            ConnectGates<T>(call, index); // connects the gates again, because the lobby may have been edited
            KingdomLevels::Publish(call, index.level);
        }
        Content::Publish(call.data, C::Kind, id);
        CheckPlayable(call);
        return Find<T>(call, id);
    }

    static T Unpublish(Call& call) {
        CheckUnneeded(call.arguments[0]);
        Content::Unpublish(call.data, C::Kind, call.arguments[0]);
        CheckPlayable(call);
        return Find<T>(call, call.arguments[0]);
    }

    static bool Delete(Call& call) {
        CheckUnneeded(call.arguments[0]);
        Content::Remove(call.data, C::Kind, call.arguments[0]);
        CheckPlayable(call);
        return true;
    }

    static Item CreateItem(Call& call, const Members& sent) {
        Item item = Create<Item>(call, sent); // may release the database lock, so read the index afterwards
        IndexOf<T> index = FindIndex<T>(call, call.arguments[0]);
        Ids& ids = index.*C::ItemIds;
        ids.insert(std::ranges::find(ids, CommunityRealmId), item.id); // the community realm stays last
        Save<T>(call, index);
        return item;
    }

    // Removes the item from this container. Keeps the players' records of the item.
    static bool DeleteItem(Call& call) {
        CheckUnneeded(call.arguments[1]);
        IndexOf<T> index = FindIndex<T>(call, call.arguments[0]);
        std::erase(index.*C::ItemIds, call.arguments[1]);
        Save<T>(call, index);
        return true;
    }

    static bool MoveItem(Call& call, const OrderedMap<std::string>& sent) {
        const std::string* targetId = sent.Find(C::ParentKey);
        IndexOf<T> from = FindIndex<T>(call, call.arguments[0]);
        if (!targetId)
            throw Refusal{400, "Errors/BAD_REQUEST"};
        if (!std::erase(from.*C::ItemIds, call.arguments[1]))
            throw Refusal{412, "Errors/CHANGED_MEANWHILE"};
        Save<T>(call, from);
        IndexOf<T> to = FindIndex<T>(call, *targetId);
        (to.*C::ItemIds).push_back(call.arguments[1]);
        Save<T>(call, to);
        return true;
    }

    static void AddTo(Router& router) {
        const std::string path = C::Path;
        const std::string items = path + "/{id}/" + C::ItemsName;
        router.Add("GET " + path, Access::Admin, List);
        router.Add("POST " + path, Access::Admin, New, Keep::ForRetries);
        router.Add("GET " + path + "/{id}", Access::Admin, Get);
        router.Add("PUT " + path + "/{id}", Access::Admin, Update);
        router.Add("DELETE " + path + "/{id}", Access::Admin, Delete, Keep::ForRetries);
        router.Add("PUT " + path + "/{id}/publish", Access::Admin, Publish);
        router.Add("PUT " + path + "/{id}/unpublish", Access::Admin, Unpublish);
        router.Add("POST " + items, Access::Admin, CreateItem, Keep::ForRetries);
        router.Add("DELETE " + items + "/{item}", Access::Admin, DeleteItem, Keep::ForRetries);
        router.Add("PUT " + items + "/{item}", Access::Admin, MoveItem);
    }
};

// Creates a level pack from the players' best-rated levels.
LevelPack GenerateLevelPack(Call& call) {
    constexpr int LevelCount = 5;
    RealmIndex realm = FindIndex<Realm>(call, call.arguments[0]);
    LevelPackIndex pack;
    pack.id = Secrets::NewId();
    pack.name = realm.name + " " + std::to_string(realm.levelPacks.size() + 1);
    for (int i = 0; i < LevelCount; ++i) {
        if (const std::string levelId = KingdomLevels::AddBestOfPlayers(call); !levelId.empty())
            pack.levels.push_back(levelId);
    }
    if (pack.levels.empty())
        throw Refusal{400, "Errors/NO_COMMUNITY_LEVELS"};
    Save<LevelPack>(call, pack);
    realm.levelPacks.push_back(pack.id);
    Save<Realm>(call, realm);
    return Find<LevelPack>(call, pack.id);
}

Level ReplaceLevel(Call& call) {
    LevelPackIndex pack = FindIndex<LevelPack>(call, call.arguments[0]);
    const auto level = std::ranges::find(pack.levels, call.arguments[1]);
    if (level == pack.levels.end())
        throw Refusal{400, "Errors/BAD_REQUEST"};
    const std::string other = KingdomLevels::AddBestOfPlayers(call);
    if (other.empty())
        throw Refusal{400, "Errors/NO_COMMUNITY_LEVELS"};
    *level = other;
    Save<LevelPack>(call, pack);
    return LevelRecords::Draft(call, other);
}

} // namespace

void AddKingdomCalls(Router& router) {
    ContainerCalls<Kingdom>::AddTo(router);
    ContainerCalls<Realm>::AddTo(router);
    ContainerCalls<LevelPack>::AddTo(router);
    router.Add("POST /realms/{realm}/generateLevelPack", Access::Admin, GenerateLevelPack, Keep::ForRetries);
    router.Add("PUT /levelPacks/{levelPack}/levels/{level}/replace", Access::Admin, ReplaceLevel, Keep::ForRetries);
}

} // namespace warren
