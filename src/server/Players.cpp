#include "server/Players.h"

#include "backend/AppConfig.h"
#include "backend/accounts/GuestName.h"
#include "core/DateTimeExtensions.h"
#include "core/IntExtensions.h"
#include "core/StringExtensions.h"
#include "engine/Record.h"
#include "server/Products.h"
#include "server/Published.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"

#include <algorithm>
#include <cctype>
#include <ctime>

namespace warren {

namespace {

constexpr int32_t FirstHints = 3;
constexpr int32_t FirstSlowTimes = 3;

bool IsAdminsEmail(const Call& call, const std::string& provenEmail) {
    return !provenEmail.empty() && std::ranges::find(call.admins, provenEmail) != call.admins.end();
}

} // namespace

Player Players::CreateGuest(const Call& call, const std::string& deviceToken) {
    Player player;
    player.user.id = Secrets::NewId();
    player.user.username = GuestName::Make(player.user.id);
    player.user.usernameDisplay = player.user.username;
    if (!call.request.language.empty())
        player.user.language = call.request.language;
    player.data.inventory.hint = FirstHints;
    player.data.inventory.slowtime = FirstSlowTimes;
    player.memory.newsSeenAt = DateTimeHelper::NowISO8601String(); // older news isn't shown to new players
    call.data.Run("INSERT INTO users (id, deviceToken, user, data, appData, memory) VALUES (?, ?, ?, ?, ?, ?)",
                  player.user.id, Secrets::Hash(deviceToken), ToJson(player.user), ToJson(player.data),
                  ToJson(player.appData), ToJson(player.memory));
    KeepName(call.data, player.user);
    call.data.Run("INSERT INTO room (user, bytes, cameAt) VALUES (?, 0, ?)", player.user.id,
                  static_cast<int64_t>(std::time(nullptr)));
    return player;
}

Player Players::Load(const Call& call, const std::string& id) {
    Rows rows = call.data.Select("SELECT user, data, appData, memory, provenEmail FROM users WHERE id = ?", id);
    if (!rows.Next())
        throw Refusal{404, "Errors/NO_SUCH_PLAYER"};
    Player player{.user = FromStored<User>(rows.Text(0)),
                  .data = FromStored<UserData>(rows.Text(1)),
                  .appData = FromStored<ZBPUserAppData>(rows.Text(2)),
                  .memory = FromStored<PlayerMemory>(rows.Text(3))};
    player.user.isAdmin = IsAdminsEmail(call, rows.Text(4));
    player.user.privileges.clear();
    player.user.displayRole = player.user.isAdmin ? DiscordRole::Pellmont : DiscordRole::Verified;
    player.user.SetRoyal(IsRoyal(call, id));
    if (player.user.isAdmin)
        player.user.privileges.emplace_back(User::Privilege::ClientConsole);
    return player;
}

bool Players::IsRoyal(const Call& call, const std::string& id) {
    return call.data
        .Select("SELECT 1 FROM inventoryItems WHERE user = ? AND rarity = ?", id, static_cast<int64_t>(Rarity::NFT))
        .Next();
}

bool Players::CanBecomeRoyal(const Call& call) {
    const std::shared_ptr<const std::vector<StoreProduct>> products = call.published.RoyalProducts();
    const int32_t gems = LoadCaller(call).data.inventory.gem;
    return std::ranges::any_of(*products, [&](const StoreProduct& product) {
        return product.price <= gems && !Products::IsSoldOut(call.data, product);
    });
}

void Players::Save(const Call& call, const Player& player) {
    call.data.Run("UPDATE users SET data = ?, appData = ?, memory = ? WHERE id = ?", ToJson(player.data),
                  ToJson(player.appData), ToJson(player.memory), player.user.id);
    // Only writes this record if it has changed, because each write also updates its indexes and the searchable name.
    if (call.data.Run("UPDATE users SET user = ?1 WHERE id = ?2 AND user <> ?1", ToJson(player.user), player.user.id) >
        0)
        KeepName(call.data, player.user);
}

void Players::KeepName(Database& data, const User& user) {
    data.Run("INSERT INTO names (user, name) VALUES (?1, ifnull(?2, '')) "
             "ON CONFLICT (user) DO UPDATE SET name = excluded.name WHERE name <> excluded.name",
             user.id, StringExtensions::ToLower(user.usernameDisplay));
}

void Players::Give(Player& player, std::string_view itemClass, int32_t quantity) {
    const auto more = [quantity](int32_t count) { return IntExtensions::ToInt32(int64_t{count} + quantity); };
    Inventory& inventory = player.data.inventory;
    if (itemClass == ItemClass::Gold)
        inventory.gold = more(inventory.gold);
    else if (itemClass == ItemClass::Gem)
        inventory.gem = more(inventory.gem);
    else if (itemClass == ItemClass::Hint)
        inventory.hint = more(inventory.hint);
    else if (itemClass == ItemClass::SlowTime)
        inventory.slowtime = more(inventory.slowtime);
    else if (itemClass == ItemClass::LevelSlot)
        player.memory.levelSlots = more(player.memory.levelSlots);
    else if (itemClass == ItemClass::WhitelistKey)
        player.data.whitelistRemaining = more(player.data.whitelistRemaining.value_or(0));
    else
        throw Refusal{400, "Errors/NOT_ALLOWED"};
}

int32_t Players::UpdatePublishedLevelsCount(const Call& call, const std::string& id) {
    Player player = Load(call, id);
    Rows rows = call.data.Select("SELECT count(*) FROM levels WHERE owner = ? AND published IS NOT NULL", id);
    player.appData.publishedLevelsCount = rows.Next() ? static_cast<int32_t>(rows.Integer(0)) : 0;
    Save(call, player);
    return player.appData.publishedLevelsCount;
}

std::string Players::StoredEmail(std::string address) {
    address = StringExtensions::Trim(address); // some keyboards add a space after a completed word
    std::ranges::transform(address, address.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return address;
}

bool Players::IsSameName(const std::string& name, const std::string& other) {
    const auto plain = [](const std::string& text) { return StringExtensions::ToLower(StringExtensions::Trim(text)); };
    return plain(name) == plain(other);
}

bool Players::IsAdmin(const Call& call) {
    Rows rows = call.data.Select("SELECT provenEmail FROM users WHERE id = ?", call.userId);
    return rows.Next() && IsAdminsEmail(call, rows.Text(0));
}

ZiduzezoUser Players::PublicView(const Call& call, const Player& player) {
    ZiduzezoUser view = ToZiduzezoUser(player.user, player.data);
    view.isFollowing =
        call.data.Select("SELECT 1 FROM follows WHERE follower = ? AND followed = ?", call.userId, player.user.id)
            .Next();
    return view;
}

std::string Players::Today() {
    constexpr size_t LengthOfDate = 10;
    return DateTimeHelper::NowISO8601String().substr(0, LengthOfDate);
}

void Players::RememberActivity(Player& player, std::string_view deepLinkHost) {
    player.appData.lastActivityDeepLink = AppConfig::Instance().url.deepLinkScheme + std::string(deepLinkHost);
}

template<> Record<PlayerMemory> Describe() {
    return {
        {"lastKingdomLevel", &PlayerMemory::lastKingdomLevel},
        {"lastRealm", &PlayerMemory::lastRealm},
        {"playsDay", &PlayerMemory::playsDay},
        {"playsLeft", &PlayerMemory::playsLeft},
        {"findsDay", &PlayerMemory::findsDay},
        {"findsPaid", &PlayerMemory::findsPaid},
        {"presentsFound", &PlayerMemory::presentsFound},
        {"findsUnpaid", &PlayerMemory::findsUnpaid},
        {"levelUpsDay", &PlayerMemory::levelUpsDay},
        {"levelUpsOfDay", &PlayerMemory::levelUpsOfDay},
        {"levelUpOwed", &PlayerMemory::levelUpOwed},
        {"lastBuiltLevel", &PlayerMemory::lastBuiltLevel},
        {"lastCommunityLevel", &PlayerMemory::lastCommunityLevel},
        {"levelSlots", &PlayerMemory::levelSlots},
        {"newsSeenAt", &PlayerMemory::newsSeenAt},
        {"gemsForAdDay", &PlayerMemory::gemsForAdDay},
        {"levelsSinceEncounter", &PlayerMemory::levelsSinceEncounter},
        {"encounterProducts", &PlayerMemory::encounterProducts},
        {"seenProducts", &PlayerMemory::seenProducts},
        {"levelAfterEncounter", &PlayerMemory::levelAfterEncounter},
    };
}

} // namespace warren
