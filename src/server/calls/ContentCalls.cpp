#include "backend/records/Reward.h"
#include "level/BuilderGroup.h"
#include "level/LocalBuilderItemManager.h"
#include "server/Changes.h"
#include "server/Content.h"
#include "server/EditConflicts.h"
#include "server/RandomRewards.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <array>
#include <utility>

namespace warren {

namespace {

// The Complete() functions fill in missing members of a record, and refuse invalid records.
void Complete(BuilderGroup&) {}

void Complete(BuilderItem& item) {
    // If the object is shipped with the game, restores its original kind, because clients would ignore any other kind.
    LocalBuilderItemManager::RestoreKind(item);
    if (item.unlockPrice)
        Content::CheckAmount(item.unlockPrice->amount);
    if (item.storeProduct.empty())
        item.storeProduct = "builderItem_" + item.id;
}

void Complete(Reward& reward) {
    if (reward.itemClass.empty())
        reward.itemClass = ItemClass::Gold;
    Player nobody;
    Players::Give(nobody, reward.itemClass, 0); // throws for items that can't be counted
    Content::CheckAmount(reward.uses);
    Content::CheckAmount(reward.dropWeight);
}

// Returns the name by which the game looks up the record. Empty if the game doesn't look it up, as with groups that
// aren't special.
template<class T> std::string WantedName(const T& record) {
    return record.name;
}
template<> std::string WantedName(const BuilderGroup& group) {
    return group.isSpecial ? group.name : std::string();
}

void CheckUnneeded(Database&, const Reward&) {}

// The builder needs its special groups, so they can't be deleted.
void CheckUnneeded(Database& data, const BuilderGroup& group) {
    if (group.isSpecial && Content::IsShipped(data, ContentKind::BuilderGroup, group.id))
        throw Refusal{400, "Errors/STILL_NEEDED"};
}

// Refuses to delete an object that ships with the game or that a level contains.
void CheckUnneeded(Database& data, const BuilderItem& item) {
    constexpr auto LevelsWithIt =
        "SELECT 1 FROM levelTexts text, json_tree(text.json) part WHERE instr(text.json, ?1) > 0 AND part.atom = ?1";
    if (Content::IsShipped(data, ContentKind::BuilderItem, item.id) || data.Select(LevelsWithIt, item.name).Next())
        throw Refusal{400, "Errors/STILL_NEEDED"};
}

// Objects without which no level can be published.
constexpr std::array<std::string_view, 4> Needed = {"ground", "rabbit", "portal_ground", "gold"};

template<class T> void CheckKeepsNeeded(const T&, const T&) {}

// Every level needs some objects, such as the rabbit. Refuses to give these a price, or to limit them to newer versions
// of the game.
void CheckKeepsNeeded(const BuilderItem& before, const BuilderItem& changed) {
    const bool costs = changed.unlockPrice && !changed.unlockPrice->IsFree();
    const bool isNewer = !changed.minAppVersion.empty() && changed.minAppVersion != before.minAppVersion;
    if ((costs || isNewer) && std::ranges::find(Needed, changed.id) != Needed.end())
        throw Refusal{400, "Errors/STILL_NEEDED"};
}

void CheckKeepsNeeded(const BuilderGroup& before, const BuilderGroup& changed) {
    const auto holds = [](const BuilderGroup& group, std::string_view item) {
        return std::ranges::find(group.builderItems, item) != group.builderItems.end();
    };
    if (before.name == "main" && std::ranges::any_of(Needed, [&](std::string_view item) {
            return holds(before, item) && !holds(changed, item);
        }))
        throw Refusal{400, "Errors/STILL_NEEDED"};
}

// The calls for one kind of content, such as rewards.
template<class T, const std::string_view& Kind> struct ContentCalls {
    static constexpr bool IsInToolbox = !std::is_same_v<T, Reward>; // true for the builder's objects and groups

    static T ToRecord(const Call& call, const Content::Draft& draft) {
        T record = FromStored<T>(draft.json);
        record.id = draft.id;
        if constexpr (requires { record.publishedAt; })
            record.publishedAt = draft.publishedAt;
        if constexpr (requires { record.dropRate; })
            record.dropRate = RandomRewards::DropRate(call, draft.id);
        return record;
    }
    static T Find(const Call& call) { return ToRecord(call, Content::FindDraft(call.data, Kind, call.arguments[0])); }

    static std::vector<T> List(Call& call) {
        std::vector<T> records;
        for (const Content::Draft& draft : Content::Drafts(call.data, Kind))
            records.push_back(ToRecord(call, draft));
        return records;
    }

    static T Get(Call& call) { return Find(call); }

    // Names of objects and groups must be unique, because levels and the builder refer to them by name.
    static void CheckNameIsFree(const Call& call, const T& record) {
        constexpr auto OthersWithIt = "SELECT 1 FROM content WHERE kind = ? AND id <> ? AND json ->> 'name' = ?";
        if (IsInToolbox && call.data.Select(OthersWithIt, Kind, record.id, record.name).Next())
            throw Refusal{400, "Errors/NAME_TAKEN"};
    }

    static T Create(Call& call, const std::optional<JsonText>& sent) {
        T record;
        record.name = Content::FreeName(call.data, Kind, "New");
        if (sent)
            ReadChanges(*sent, record);
        record.id = Secrets::NewId();
        CheckNameIsFree(call, record);
        Complete(record);
        Content::Save(call.data, Kind, record.id, ToJson(record));
        return record;
    }

    static bool Update(Call& call, const JsonText& changes) {
        const T before = Find(call);
        T record = before;
        ReadChanges(changes, record);
        Replace(call, before, std::move(record));
        return true;
    }

    static void Replace(const Call& call, const T& before, T record) {
        EditConflicts::Check(call, before, record);
        if (WantedName(record) != WantedName(before))
            CheckUnneeded(call.data, before);
        CheckKeepsNeeded(before, record);
        CheckNameIsFree(call, record);
        Complete(record);
        Content::Save(call.data, Kind, call.arguments[0], ToJson(record));
    }

    // Saves the sent changes before publishing.
    static T Publish(Call& call, const std::optional<JsonText>& changes) {
        if (changes)
            Update(call, *changes);
        Content::Publish(call.data, Kind, call.arguments[0]);
        return Find(call);
    }

    static T Unpublish(Call& call) {
        Content::Unpublish(call.data, Kind, call.arguments[0]);
        return Find(call);
    }

    static bool Delete(Call& call) {
        CheckUnneeded(call.data, Find(call));
        (IsInToolbox ? Content::RemoveDraft : Content::Remove)(call.data, Kind, call.arguments[0]);
        return true;
    }
};

using Rewards = ContentCalls<Reward, ContentKind::Reward>;
using BuilderGroups = ContentCalls<BuilderGroup, ContentKind::BuilderGroup>;
using BuilderItems = ContentCalls<BuilderItem, ContentKind::BuilderItem>;

template<class Calls> void AddCalls(Router& router, const std::string& path) {
    router.Add("GET " + path, Access::Admin, Calls::List);
    router.Add("POST " + path, Access::Admin, Calls::Create, Keep::ForRetries);
    router.Add("GET " + path + "/{id}", Access::Admin, Calls::Get);
    router.Add("PUT " + path + "/{id}", Access::Admin, Calls::Update);
    router.Add("DELETE " + path + "/{id}", Access::Admin, Calls::Delete, Keep::ForRetries);
    router.Add("PUT " + path + "/{id}/publish", Access::Admin, Calls::Publish);
    router.Add("PUT " + path + "/{id}/unpublish", Access::Admin, Calls::Unpublish);
}

// Replaces the whole object, because the client leaves out empty members.
bool UpdateBuilderItem(Call& call, const JsonText& sent) {
    const BuilderItem known = BuilderItems::Find(call);
    BuilderItem item;
    ReadChanges(sent, item);
    item.id = known.id;
    item.storeProduct = known.storeProduct;
    BuilderItems::Replace(call, known, std::move(item));
    return true;
}

// Publishes all objects, and the groups in which the builder shows them.
bool PublishBuilderItems(Call& call) {
    Content::PublishAll(call.data, ContentKind::BuilderItem);
    Content::PublishAll(call.data, ContentKind::BuilderGroup);
    return true;
}

OrderedMap<std::string> CreateBuilderItem(Call& call, const std::optional<JsonText>& sent) {
    OrderedMap<std::string> response;
    response["id"] = BuilderItems::Create(call, sent).id;
    return response;
}

// Publishes the changes of all rewards that are already published.
bool RepublishRewards(Call& call) {
    for (const Content::Draft& draft : Content::Drafts(call.data, ContentKind::Reward)) {
        if (!draft.publishedAt.empty())
            Content::Publish(call.data, ContentKind::Reward, draft.id);
    }
    return true;
}

} // namespace

void AddContentCalls(Router& router) {
    AddCalls<Rewards>(router, "/rewards");
    router.Add("PUT /rewards/republishAll", Access::Admin, RepublishRewards);
    AddCalls<BuilderGroups>(router, "/builderGroups");
    router.Add("GET /builderItems", Access::Admin, BuilderItems::List);
    router.Add("POST /builderItems", Access::Admin, CreateBuilderItem, Keep::ForRetries);
    router.Add("GET /builderItems/{id}", Access::Admin, BuilderItems::Get);
    router.Add("PUT /builderItems/{id}", Access::Admin, UpdateBuilderItem);
    router.Add("DELETE /builderItems/{id}", Access::Admin, BuilderItems::Delete, Keep::ForRetries);
    router.Add("PUT /builderItems/publish", Access::Admin, PublishBuilderItems);
}

} // namespace warren
