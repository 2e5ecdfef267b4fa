#include "backend/records/Notification.h"
#include "backend/records/UserLevelData.h"
#include "backend/records/UserLevelSession.h"
#include "core/DateTimeExtensions.h"
#include "engine/RecordJson.h"
#include "server/CampaignProgress.h"
#include "server/Changes.h"
#include "server/Hints.h"
#include "server/LevelRecords.h"
#include "server/LevelUps.h"
#include "server/Market.h"
#include "server/Notifications.h"
#include "server/PackPresents.h"
#include "server/Players.h"
#include "server/Plays.h"
#include "server/Quests.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <bit>
#include <ctime>
#include <functional>
#include <map>
#include <utility>

namespace warren {

namespace {

constexpr size_t MostBytesOfRounds = 64 << 10; // for some thirty rounds

int32_t CountOf(const Level& level, std::string_view name, int32_t most) {
    const int32_t* count = level.objectCountByName.Find(name);
    return std::clamp(count ? *count : 0, 0, most);
}

// How many bits the client set for the first time. It can only find what the level has.
int32_t AddFound(int32_t& mask, int32_t sent, int32_t pieces) {
    const auto possible = static_cast<uint32_t>((uint64_t(1) << pieces) - 1);
    const uint32_t found = static_cast<uint32_t>(sent) & possible & ~static_cast<uint32_t>(mask);
    mask = static_cast<int32_t>(static_cast<uint32_t>(mask) | found);
    return std::popcount(found);
}

// The server's clock counts.
void SetOnce(std::string& time, const std::string& sent) {
    if (time.empty() && !sent.empty())
        time = DateTimeHelper::NowISO8601String();
}

void SetOnce(std::optional<int32_t>& number, std::optional<int32_t> sent) {
    if (!number && sent)
        number = std::max(*sent, 0);
}

// The builder claims all that has come since he last did at once.
void AddToTips(const Call& call, const std::string& builder, const Price& price) {
    const char* itemClass = price.currencyType == CurrencyType::Gold ? ItemClass::Gold : ItemClass::Gem;
    BuilderTipItem tips;
    Rows unclaimed = call.data.Select("SELECT json FROM claims WHERE user = ? AND json ->> 'itemClass' = ? "
                                      "AND json ->> 'tipperCount' > 0 AND json ->> 'claimableUses' > 0",
                                      builder, itemClass);
    if (unclaimed.Next()) {
        tips = FromStored<BuilderTipItem>(unclaimed.Text(0));
    } else {
        tips.id = Secrets::NewId();
        tips.user = builder;
        tips.itemClass = itemClass;
    }
    tips.initialUses = tips.claimableUses += static_cast<int32_t>(price.amount);
    ++tips.tipperCount;
    call.data.Run("INSERT INTO claims (id, user, json) VALUES (?1, ?2, ?3) ON CONFLICT (id) DO UPDATE SET json = ?3",
                  tips.id, builder, ToJson(tips));
}

// What a player gives the builder of a level, once.
void Tip(const Call& call, Player& player, const std::string& levelId, UserLevelData& record,
         const UserLevelData& sent) {
    if (record.builderTip || !sent.builderTip)
        return;
    Rows rows =
        call.data.Select("SELECT owner, json ->> 'name' FROM levels WHERE id = ? AND owner IS NOT NULL", levelId);
    const std::string builder = rows.Next() ? rows.Text(0) : std::string();
    if (builder.empty()) // he has deleted it meanwhile
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    if (*sent.builderTip <= 0 || builder == call.userId)
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    const Price price{*sent.builderTip, sent.builderTipCurrencyType.value_or(CurrencyType::Gold)};
    Market::CountDeal(call);
    Market::Pay(player, price);
    record.builderTip = sent.builderTip;
    record.builderTipCurrencyType = price.currencyType;
    AddToTips(call, builder, price);

    Notification news;
    news.type = NotificationType::NewTips;
    news.targetUser = call.userId;
    news.clientData.level.emplace().id = levelId;
    news.clientData.level->name = rows.Text(1);
    news.clientData.price = price;
    Notifications::Tell(call, builder, std::move(news));
}

// Nobody gains by his own level, or votes for it.
void ForgetEarnings(UserLevelData& sent) {
    sent.wonAt.clear();
    sent.goldFoundMask = sent.gemFoundMask = 0;
    sent.rating = 0;
}

// Nobody has played for longer than he has known the level.
void LimitTimes(UserLevelData& sent, int64_t openedAt) {
    const int64_t most = (std::time(nullptr) - openedAt + 1) * 1000;
    const auto limit = [most](int32_t time) { return static_cast<int32_t>(std::min<int64_t>(time, most)); };
    sent.timePlayed = limit(sent.timePlayed);
    if (sent.timePlayedUntilWin)
        sent.timePlayedUntilWin = limit(*sent.timePlayedUntilWin);
}

// Nothing that was won is lost again, whatever comes later.
void TakeOverPlays(UserLevelData& record, const UserLevelData& sent) {
    SetOnce(record.wonAt, sent.wonAt);
    SetOnce(record.skippedAt, sent.skippedAt);
    SetOnce(record.playsUntilWin, sent.playsUntilWin);
    SetOnce(record.timePlayedUntilWin, sent.timePlayedUntilWin);
    record.plays = std::max(record.plays, sent.plays);
    record.timePlayed = std::max(record.timePlayed, sent.timePlayed);
    if (sent.bestTime && *sent.bestTime >= 0)
        record.bestTime = std::min(*sent.bestTime, record.bestTime.value_or(*sent.bestTime));
    record.rating = std::clamp(sent.rating, -1, 1);
}

void LeaveCommunityLevel(const Call& call, Player& player, const Level& level, const UserLevelData& record) {
    if (record.IsDone() && !level.isKingdom &&
        player.appData.lastActivityDeepLink.ends_with("play/" + level.sharingToken))
        CampaignProgress::GoOnNextTime(call, player);
}

// What lies in a level is the player's once he has found it for the first time. Gives the gold that he only gets later.
int32_t PayForFinds(const Call& call, Player& player, UserLevelData& record, const UserLevelData& sent,
                    const Level& level) {
    constexpr int32_t MostGems = 32;
    // Players publish none without all its gold, whatever the author has made of it since.
    const int32_t goldThere =
        level.isKingdom ? CountOf(level, "gold", LevelRecords::GoldPieces) : LevelRecords::GoldPieces;
    const int32_t gemsThere = level.isKingdom ? CountOf(level, "gem", MostGems) : 0;
    const int32_t gold = AddFound(record.goldFoundMask, sent.goldFoundMask, goldThere);
    const int32_t gems = AddFound(record.gemFoundMask, sent.gemFoundMask, gemsThere);
    if (gems > 0) {
        Players::Give(player, ItemClass::Gem, gems);
        Quests::Count(call, {.gems = gems});
    }
    if (!level.isKingdom)
        return gold > 0 ? Plays::PayGold(player, gold) : 0;
    Players::Give(player, ItemClass::Gold, gold * Plays::GoldForPiece);
    return 0;
}

// Whoever has played a level of the kingdom without the backend doesn't know his record of it, and names the level.
std::string RecordNamed(const Call& call, const std::string& id) {
    const bool isLevel =
        call.data.Select("SELECT 1 FROM levels WHERE id = ? AND owner IS NULL AND published IS NOT NULL", id).Next();
    return isLevel ? LevelRecords::OfPlayer(call.data, call.userId, id).id : id;
}

// The client sends the members that changed, with their new values: the same request twice changes nothing more. Hints
// and slow times are noted where they are paid for.
UpdateUserLevelDataResponse UpdateUserLevelData(Call& call, const JsonText& changes) {
    const std::string id = RecordNamed(call, call.arguments[0]);
    Rows rows = call.data.Select("SELECT mine.json, mine.level, level.owner IS mine.user, "
                                 "iif(level.owner IS NULL, 0, ifnull(openedAt, 0)) "
                                 "FROM userLevelData mine "
                                 "LEFT JOIN levels level ON level.id = mine.level WHERE mine.id = ? AND mine.user = ?",
                                 id, call.userId);
    if (!rows.Next())
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    auto record = FromStored<UserLevelData>(rows.Text(0));
    const std::string levelId = rows.Text(1);
    const bool isAuthor = rows.Integer(2) != 0;
    UserLevelData sent = record;
    ReadChanges(changes, sent);
    if (isAuthor)
        ForgetEarnings(sent);
    LimitTimes(sent, rows.Integer(3)); // levels of the kingdom are played without the backend, too

    const bool wasDone = record.IsDone();
    const bool isFirstWin = record.wonAt.empty() && !sent.wonAt.empty();
    TakeOverPlays(record, sent);
    Player player = Players::LoadCaller(call);
    try {
        Tip(call, player, levelId, record, sent);
    } catch (const Refusal& refusal) { // the player's vote and round count all the same
        call.afterwards = [refusal] { throw Refusal(refusal); };
    }
    if (isFirstWin)
        Plays::GiveBack(player);
    const Level level = LevelRecords::ListedPlayed(call, levelId);
    const int32_t goldLater = PayForFinds(call, player, record, sent, level);
    LeaveCommunityLevel(call, player, level, record);

    call.data.Run("UPDATE userLevelData SET json = ? WHERE id = ?", ToJson(record), id);
    if (!wasDone && record.IsDone())
        PackPresents::LayAfterLast(call, levelId);
    if (isFirstWin) {
        LevelUps::GivePresents(call, player);
        Quests::Count(call, {.level = LevelUps::LevelOf(call),
                             .timeOfWin = sent.bestTime.value_or(0)}); // the client keeps no session of a short visit
    }
    Players::Save(call, player);
    return {.goldRemaining = player.data.inventory.gold,
            .gemsRemaining = player.data.inventory.gem,
            .goldLater = goldLater,
            .rewards = {}};
}

// Also what was found before: who plays a level again shall see his quest move on.
int32_t GoldPickedUp(const UserLevelSession& session) {
    int32_t gold = 0;
    for (const UserLevelReplay& round : session.replays) {
        if (round.endResult == EndResult::Win)
            gold += std::clamp(round.goldFoundCount, 0, LevelRecords::GoldPieces);
    }
    return gold;
}

// One hop a tick at the most.
int32_t HopsOf(int32_t stepCount, int32_t tickDuration) {
    return std::min(stepCount, tickDuration);
}

int32_t LongestRound(const UserLevelSession& session) {
    int32_t longest = 0;
    for (const UserLevelReplay& round : session.replays)
        longest = std::max(longest, HopsOf(round.stepCount, round.tickDuration));
    return longest;
}

// To the last move, in thousandths of a second; 0 without a win.
int64_t ShortestWin(const UserLevelSession& session) {
    constexpr int64_t OneTick = 32;
    int64_t shortest = 0;
    for (const UserLevelReplay& round : session.replays) {
        const int64_t time = round.tickDuration * OneTick;
        if (round.endResult == EndResult::Win && time > 0 && (shortest == 0 || time < shortest))
            shortest = time;
    }
    return shortest;
}

// The record comes with the level. Those of the kingdom are played without the backend, too.
bool HasOpened(const Call& call, const std::string& levelId) {
    return call.data
        .Select("SELECT 1 FROM levels WHERE id = ?1 AND (owner IS NULL OR owner = ?2 OR "
                "EXISTS (SELECT 1 FROM userLevelData WHERE user = ?2 AND level = ?1))",
                levelId, call.userId)
        .Next();
}

// Of a very long visit the last rounds are kept, and the very last one however long it was.
void Shorten(UserLevelSession& session) {
    constexpr size_t BytesBeside = 150; // what else there is of a round
    size_t bytes = 0;
    const auto last =
        std::ranges::find_if(session.replays.rbegin(), session.replays.rend(), [&](const UserLevelReplay& round) {
            bytes += round.jsonReplay.size() + BytesBeside;
            return bytes > MostBytesOfRounds && &round != &session.replays.back();
        });
    session.replays.erase(session.replays.begin(), last.base());
}

// 0 unless it is a visit of which one long round is kept.
size_t BytesOfLongRound(const UserLevelSession& session) {
    const size_t bytes = session.HasReplays() ? session.replays.back().jsonReplay.size() : 0;
    return bytes > MostBytesOfRounds ? bytes : 0;
}

// Of a player's visits to a level the last ones stay, and the last ones that he has won, however often he only looks
// in. In how many levels, only the room bounds.
void ForgetEarlierVisits(const Call& call, const std::string& levelId, const UserLevelSession& latest) {
    constexpr int64_t MostOfAKind = 5;
    call.data.Run("DELETE FROM userLevelSessions WHERE number IN (SELECT number FROM "
                  "(SELECT number, row_number() OVER (PARTITION BY outcome ORDER BY number DESC) AS place "
                  "FROM userLevelSessions WHERE user = ? AND level = ?) WHERE place > ?)",
                  call.userId, levelId, MostOfAKind);
    if (BytesOfLongRound(latest) > 0) // one of them is enough
        call.data.Run("DELETE FROM userLevelSessions WHERE user = ?1 AND level = ?2 AND id <> ?3 "
                      "AND outcome = (SELECT outcome FROM userLevelSessions WHERE id = ?3) "
                      "AND length(json ->> '$.replays[#-1].jsonReplay') > ?4",
                      call.userId, levelId, latest.id, static_cast<int64_t>(MostBytesOfRounds));
}

// The client names the session, or at least its request, so that one it sends again is stored once. The name counts
// only for this player.
bool CreateSession(Call& call, const UserLevelSession& sent) {
    const Level level = LevelRecords::ListedPlayed(call, call.arguments[0]); // refuses an unknown level
    if (!HasOpened(call, level.id))
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    UserLevelSession session = sent;
    const std::string& name = sent.id.empty() ? call.request.id : sent.id;
    session.id = name.empty() ? Secrets::NewId() : Secrets::Hash(call.userId + "/" + name);
    session.user.reset();
    session.questAmountById = {};
    std::erase_if(session.replays, [](const UserLevelReplay& round) { return round.jsonReplay.empty(); });
    if (sent.levelDefinitionHash == level.definitionHash)
        Shorten(session);
    else
        session.replays.clear(); // nobody can watch them in the level as it is now
    std::erase_if(session.replays, [](const UserLevelReplay& round) { return round.Read().has_value(); });
    for (UserLevelReplay& replay : session.replays) {
        replay.id = Secrets::NewId();
        replay.groundIds.clear();
    }
    const bool isNew =
        call.data.Run(
            "INSERT INTO userLevelSessions (id, user, level, json) VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING",
            session.id, call.userId, level.id, ToJson(session)) > 0;
    if (isNew) {
        ForgetEarlierVisits(call, level.id, session);
        Hints::Consider(call, level, session);
        Quests::Count(call, {.gold = GoldPickedUp(sent),
                             .hops = HopsOf(session.stepCount, session.tickDuration),
                             .hopsInOneRound = LongestRound(sent),
                             .timeOfWin = ShortestWin(sent),
                             .amountById = sent.questAmountById,
                             .most = session.tickDuration});
    }
    return true;
}

// The rounds of a level: of each player one that he has won before all others, then the newest. Only those that can be
// watched in the level as players have it.
Rows RoundsByTurns(const Call& call, const std::string& levelId) {
    constexpr int64_t MaxRounds = 4000;
    return call.data.Select(
        "SELECT number, size FROM "
        "(SELECT *, row_number() OVER (PARTITION BY user ORDER BY outcome DESC, number DESC) AS ofPlayer FROM "
        "(SELECT number, size, outcome, user FROM userLevelSessions WHERE level = ?1 AND contentHash = "
        "(SELECT ifnull(published, json) ->> 'definitionHash' FROM levels WHERE id = ?1) "
        "ORDER BY number DESC LIMIT ?2)) ORDER BY ofPlayer, number DESC",
        levelId, MaxRounds);
}

// Nobody is watched who doesn't want to be.
std::optional<UserLevelSession> FindRound(const Call& call, int64_t number) {
    Rows rows =
        call.data.Select("SELECT session.json, session.user FROM userLevelSessions session "
                         "JOIN users player ON player.id = session.user "
                         "WHERE number = ?1 AND (player.appData ->> 'spectateEnabled' OR player.id = ?2) "
                         "AND NOT EXISTS (SELECT 1 FROM hiddenSessions WHERE session = session.id AND user = ?2)",
                         number, call.userId);
    if (!rows.Next())
        return {};
    auto session = FromStored<UserLevelSession>(rows.Text(0));
    session.user = Players::PublicView(call, Players::Load(call, rows.Text(1)));
    return session;
}

// For the level's author and administrators. Newest first.
std::optional<SessionsResponse> GetSessions(Call& call) {
    constexpr size_t Most = 50;
    int64_t room = 3 << 20; // for all together: one may be as long as a hundred others
    const std::string& levelId = call.arguments[0];
    if (!Players::IsAdmin(call) &&
        !call.data.Select("SELECT 1 FROM levels WHERE id = ? AND owner = ?", levelId, call.userId).Next())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    std::map<int64_t, UserLevelSession, std::greater<>> found;
    for (Rows rounds = RoundsByTurns(call, levelId); found.size() < Most && rounds.Next();) {
        const int64_t size = rounds.Integer(1);
        std::optional<UserLevelSession> session = size <= room ? FindRound(call, rounds.Integer(0)) : std::nullopt;
        if (!session)
            continue;
        room -= size;
        found.emplace(rounds.Integer(0), std::move(*session));
    }
    if (found.empty())
        return {};
    SessionsResponse response;
    for (auto& [number, session] : found)
        response.sessions.push_back(std::move(session));
    const bool isPublished = LevelRecords::PublishedHash(call, levelId).has_value();
    response.level = isPublished ? LevelRecords::Published(call, levelId) : LevelRecords::Draft(call, levelId);
    return response;
}

} // namespace

void AddPlayRecordCalls(Router& router) {
    router.Add("PUT /userLevelData/v2/{userLevelData}", Access::Player, UpdateUserLevelData);
    router.Add("POST /userLevelSessions/level/{level}", Access::Player, CreateSession);
    router.Add("GET /userLevelSessions/level/{level}", Access::Player, GetSessions);
}

} // namespace warren
