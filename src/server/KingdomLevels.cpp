#include "server/KingdomLevels.h"

#include "core/DateTimeExtensions.h"
#include "server/LevelEdits.h"
#include "server/LevelRecords.h"
#include "server/LevelTexts.h"
#include "server/LobbyGates.h"
#include "server/Published.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"

#include <memory>

namespace warren::KingdomLevels {

namespace {

// `origin` is the id of the player's level from which `level` is copied.
void Insert(const Call& call, Level& level, const std::string& origin = {}) {
    level.id = Secrets::NewId();
    level.isKingdom = true;
    level.publishedAt.clear();
    level.sharingToken.clear();
    level.owner.text.clear();
    if (level.hasHint)
        level.validation->replay->id = level.id;
    call.data.Run("INSERT INTO levels (id, json, origin) VALUES (?, ?, ?)", level.id,
                  LevelTexts::Store(call.data, level), origin);
}

} // namespace

Level Add(const Call& call, const JsonText& sent) {
    Level level;
    level.name = LevelEdits::NameOfNew(call, {}, 1);
    level.isKingdom = true;
    LevelEdits::Apply(level, sent);
    level.objectCountByName = LevelEdits::Read(call, level).objectCountByName;
    Insert(call, level);
    return level;
}

std::string AddLobby(const Call& call, const std::string& name) {
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    if (campaign->kingdom.realms.empty())
        return {};
    Rows rows = call.data.Select("SELECT json FROM levels WHERE id = ?",
                                 campaign->realmById.Find(campaign->kingdom.realms.front())->level);
    if (!rows.Next())
        return {};
    auto lobby = FromStored<Level>(rows.Text(0));
    LevelTexts::Fetch(call.data, lobby);
    lobby.name = name;
    Insert(call, lobby);
    return lobby.id;
}

std::string AddBestOfPlayers(const Call& call) {
    Rows rows =
        call.data.Select("SELECT level, (SELECT published FROM levels WHERE id = level) FROM visitedLevels "
                         "WHERE publishedAt IS NOT NULL AND NOT EXISTS (SELECT 1 FROM levels WHERE origin = level) "
                         "ORDER BY rating DESC LIMIT 1");
    if (!rows.Next())
        return {};
    auto level = FromStored<Level>(rows.Text(1));
    LevelTexts::Fetch(call.data, level);
    Insert(call, level, rows.Text(0));
    return level.id;
}

void Rename(const Call& call, const std::string& levelId, const std::string& name) {
    call.data.Run("UPDATE levels SET json = json_set(json, '$.name', ?) WHERE id = ?", name, levelId);
}

void ConnectGates(const Call& call, const std::string& lobbyId, std::string_view kind,
                  const std::vector<std::string>& targets) {
    Rows rows = call.data.Select("SELECT json FROM levels WHERE id = ?", lobbyId);
    if (!rows.Next())
        return;
    auto lobby = FromStored<Level>(rows.Text(0));
    LevelTexts::Fetch(call.data, lobby);
    if (LobbyGates::Connect(lobby, kind, targets))
        LevelRecords::SaveDraft(call, lobby);
}

void Publish(const Call& call, const std::string& levelId) {
    Level level = LevelRecords::Draft(call, levelId);
    if (const std::optional<Refusal> fault = LevelEdits::WhyNotReady(level)) {
        if (level.isLobby)
            throw Refusal(*fault);
        return;
    }
    level.publishedAt = DateTimeHelper::NowISO8601String();
    LevelRecords::SaveDraft(call, level);
    LevelRecords::PublishDraft(call, levelId);
}

} // namespace warren::KingdomLevels
