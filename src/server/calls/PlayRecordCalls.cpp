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

constexpr size_t MostBytesOfRounds = 64 << 10; // enough for about thirty rounds

int32_t CountOf(const Level& level, std::string_view name, int32_t most) {
    const int32_t* count = level.objectCountByName.Find(name);
    return std::clamp(count ? *count : 0, 0, most);
}

// Adds the found pieces that the client has sent. Ignores pieces that the level doesn't have. Returns how many are new.
int32_t AddFound(int32_t& mask, int32_t sent, int32_t pieces) {
    const auto possible = static_cast<uint32_t>((uint64_t(1) << pieces) - 1);
    const uint32_t found = static_cast<uint32_t>(sent) & possible & ~static_cast<uint32_t>(mask);
    mask = static_cast<int32_t>(static_cast<uint32_t>(mask) | found);
    return std::popcount(found);
}

// Sets the time to the server's current time if the client has sent one, and none is stored yet.
void SetOnce(std::string& time, const std::string& sent) {
    if (time.empty() && !sent.empty())
        time = DateTimeHelper::NowISO8601String();
}

void SetOnce(std::optional<int32_t>& number, std::optional<int32_t> sent) {
    if (!number && sent)
        number = std::max(*sent, 0);
}

// Adds the tip to those that the builder hasn't claimed yet, so that they can be claimed together.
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

// Pays the player's tip to the builder of the level. Each player can tip once per level.
void Tip(const Call& call, Player& player, const std::string& levelId, UserLevelData& record,
         const UserLevelData& sent) {
    if (record.builderTip || !sent.builderTip)
        return;
    Rows rows =
        call.data.Select("SELECT owner, json ->> 'name' FROM levels WHERE id = ? AND owner IS NOT NULL", levelId);
    const std::string builder = rows.Next() ? rows.Text(0) : std::string();
    if (builder.empty()) // the builder has deleted the level in the meantime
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

// Removes wins, found pieces and ratings, because they don't count in the player's own levels.
void ForgetEarnings(UserLevelData& sent) {
    sent.wonAt.clear();
    sent.goldFoundMask = sent.gemFoundMask = 0;
    sent.rating = 0;
}

// Limits the playing time to the time since the player first opened the level.
void LimitTimes(UserLevelData& sent, int64_t openedAt) {
    const int64_t most = (std::time(nullptr) - openedAt + 1) * 1000;
    const auto limit = [most](int32_t time) { return static_cast<int32_t>(std::min<int64_t>(time, most)); };
    sent.timePlayed = limit(sent.timePlayed);
    if (sent.timePlayedUntilWin)
        sent.timePlayedUntilWin = limit(*sent.timePlayedUntilWin);
}

// Merges the sent record into the stored one, without losing earlier wins or best values.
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
        CampaignProgress::ContinueInKingdomNextTime(call, player);
}

// Gives the player the gold and gems that were found for the first time. Returns the amount of gold that exceeds
// today's limit and is paid later.
int32_t PayForFinds(const Call& call, Player& player, UserLevelData& record, const UserLevelData& sent,
                    const Level& level) {
    constexpr int32_t MostGems = 32;
    // Only counts the gold of kingdom levels, because other levels can't be published without all gold pieces.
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

// Returns the id of the player's record. Clients that played a kingdom level offline don't know this id, and send the
// level's id instead.
std::string RecordNamed(const Call& call, const std::string& id) {
    const bool isLevel =
        call.data.Select("SELECT 1 FROM levels WHERE id = ? AND owner IS NULL AND published IS NOT NULL", id).Next();
    return isLevel ? LevelRecords::OfPlayer(call.data, call.userId, id).id : id;
}

// Updates the player's record of a level. The client sends the changed members with their new values, so repeating the
// request has no effect. Used hints and slow times are recorded by other calls.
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
    LimitTimes(sent, rows.Integer(3)); // no limit for kingdom levels, which can be played offline

    const bool wasDone = record.IsDone();
    const bool isFirstWin = record.wonAt.empty() && !sent.wonAt.empty();
    TakeOverPlays(record, sent);
    Player player = Players::LoadCaller(call);
    try {
        Tip(call, player, levelId, record, sent);
    } catch (const Refusal& refusal) { // save the rest of the record before reporting the error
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
        // Clients send no session for short visits, so the time of the win is also counted here.
        Quests::Count(call, {.level = LevelUps::LevelOf(call), .timeOfWin = sent.bestTime.value_or(0)});
    }
    Players::Save(call, player);
    return {.goldRemaining = player.data.inventory.gold,
            .gemsRemaining = player.data.inventory.gem,
            .goldLater = goldLater,
            .rewards = {}};
}

// Counts all gold of the won rounds, even if the player had found it before, so that quests can be completed in known
// levels.
int32_t GoldPickedUp(const UserLevelSession& session) {
    int32_t gold = 0;
    for (const UserLevelReplay& round : session.replays) {
        if (round.endResult == EndResult::Win)
            gold += std::clamp(round.goldFoundCount, 0, LevelRecords::GoldPieces);
    }
    return gold;
}

// Limits the number of hops to one per tick, because the client could send any number.
int32_t HopsOf(int32_t stepCount, int32_t tickDuration) {
    return std::min(stepCount, tickDuration);
}

int32_t LongestRound(const UserLevelSession& session) {
    int32_t longest = 0;
    for (const UserLevelReplay& round : session.replays)
        longest = std::max(longest, HopsOf(round.stepCount, round.tickDuration));
    return longest;
}

// Duration of the fastest win in milliseconds, up to the last move. 0 if no round was won.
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

// Whether the caller may report rounds of this level. Players must have fetched the level before, unless it is a
// kingdom level, because these can be played offline.
bool HasOpened(const Call& call, const std::string& levelId) {
    return call.data
        .Select("SELECT 1 FROM levels WHERE id = ?1 AND (owner IS NULL OR owner = ?2 OR "
                "EXISTS (SELECT 1 FROM userLevelData WHERE user = ?2 AND level = ?1))",
                levelId, call.userId)
        .Next();
}

// Deletes the oldest rounds of a session that is too large. The last round is always kept.
void Shorten(UserLevelSession& session) {
    constexpr size_t BytesBeside = 150; // size of a round's other members
    size_t bytes = 0;
    const auto last =
        std::ranges::find_if(session.replays.rbegin(), session.replays.rend(), [&](const UserLevelReplay& round) {
            bytes += round.jsonReplay.size() + BytesBeside;
            return bytes > MostBytesOfRounds && &round != &session.replays.back();
        });
    session.replays.erase(session.replays.begin(), last.base());
}

// Size of the last round if it exceeds the limit for a session. Otherwise 0.
size_t BytesOfLongRound(const UserLevelSession& session) {
    const size_t bytes = session.HasReplays() ? session.replays.back().jsonReplay.size() : 0;
    return bytes > MostBytesOfRounds ? bytes : 0;
}

// Keeps the player's last five won and last five lost sessions in this level. The number of levels isn't limited here,
// but by the disk quota.
void ForgetEarlierVisits(const Call& call, const std::string& levelId, const UserLevelSession& latest) {
    constexpr int64_t MostOfAKind = 5;
    call.data.Run("DELETE FROM userLevelSessions WHERE number IN (SELECT number FROM "
                  "(SELECT number, row_number() OVER (PARTITION BY outcome ORDER BY number DESC) AS place "
                  "FROM userLevelSessions WHERE user = ? AND level = ?) WHERE place > ?)",
                  call.userId, levelId, MostOfAKind);
    if (BytesOfLongRound(latest) > 0) // keeps only the latest session with such a long round
        call.data.Run("DELETE FROM userLevelSessions WHERE user = ?1 AND level = ?2 AND id <> ?3 "
                      "AND outcome = (SELECT outcome FROM userLevelSessions WHERE id = ?3) "
                      "AND length(json ->> '$.replays[#-1].jsonReplay') > ?4",
                      call.userId, levelId, latest.id, static_cast<int64_t>(MostBytesOfRounds));
}

// Stores a session once, even if the client retries the request. Its id is a hash of the player's id and the id that
// the client has sent, so that it can't collide with other players' sessions.
bool CreateSession(Call& call, const UserLevelSession& sent) {
    const Level level = LevelRecords::ListedPlayed(call, call.arguments[0]); // throws for an unknown level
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
        session.replays.clear(); // can't be replayed, because the level has changed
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

// Returns the sessions that can be replayed in the level's published version: first one of each player, preferably a
// won one, then a second one of each player, and so on.
Rows SessionsByTurns(const Call& call, const std::string& levelId) {
    constexpr int64_t MaxRounds = 4000;
    return call.data.Select(
        "SELECT number, size FROM "
        "(SELECT *, row_number() OVER (PARTITION BY user ORDER BY outcome DESC, number DESC) AS ofPlayer FROM "
        "(SELECT number, size, outcome, user FROM userLevelSessions WHERE level = ?1 AND contentHash = "
        "(SELECT ifnull(published, json) ->> 'definitionHash' FROM levels WHERE id = ?1) "
        "ORDER BY number DESC LIMIT ?2)) ORDER BY ofPlayer, number DESC",
        levelId, MaxRounds);
}

// Finds a session. Empty if the session's player doesn't allow spectators, or the caller has hidden the session.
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

// Returns the latest sessions to the level's author and administrators, newest first.
std::optional<SessionsResponse> GetSessions(Call& call) {
    constexpr size_t Most = 50;
    int64_t room = 3 << 20; // size limit for the whole response in bytes, because a single session can be very large
    const std::string& levelId = call.arguments[0];
    if (!Players::IsAdmin(call) &&
        !call.data.Select("SELECT 1 FROM levels WHERE id = ? AND owner = ?", levelId, call.userId).Next())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    std::map<int64_t, UserLevelSession, std::greater<>> found;
    for (Rows rounds = SessionsByTurns(call, levelId); found.size() < Most && rounds.Next();) {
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
