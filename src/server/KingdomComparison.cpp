#include "server/KingdomComparison.h"

#include "server/LevelTexts.h"
#include "server/LobbyGates.h"
#include "server/Published.h"
#include "server/StoredRecord.h"

#include <algorithm>
#include <memory>

namespace warren::KingdomComparison {

namespace {

using Ids = std::vector<std::string>;

void Append(Ids& ids, const Ids& more) {
    ids.insert(ids.end(), more.begin(), more.end());
}

Ids GatesOf(const Call& call, const std::string& lobbyId, std::string_view kind) {
    Rows rows = call.data.Select("SELECT published FROM levels WHERE id = ? AND published IS NOT NULL", lobbyId);
    if (!rows.Next())
        return {};
    auto lobby = FromStored<Level>(rows.Text(0));
    LevelTexts::Fetch(call.data, lobby);
    return LobbyGates::Targets(lobby, kind);
}

// Ids of content that administrators have changed since it was published. Compares only the names and contents of
// levels, because the hint tester may have removed the published hint.
Ids ChangedSincePublished(const Call& call) {
    Ids changed;
    Rows rows = call.data.Select(
        "SELECT id FROM content WHERE kind IN ('kingdom', 'realm', 'levelPack') AND published IS NOT NULL "
        "AND json IS NOT published UNION ALL "
        "SELECT id FROM levels WHERE owner IS NULL AND published IS NOT NULL AND (json ->> 'name' IS NOT "
        "published ->> 'name' OR json ->> 'jsonDefinition' IS NOT published ->> 'jsonDefinition')");
    while (rows.Next())
        changed.push_back(rows.Text(0));
    return changed;
}

} // namespace

PlayersKingdom WithPlayers(const Call& call, const Kingdom& kingdom) {
    PlayersKingdom players;
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    players.played = campaign->kingdom.realms;
    for (const std::string& realmId : campaign->kingdom.realms) {
        const RealmIndex& realm = *campaign->realmById.Find(realmId);
        Append(players.played, realm.levelPacks);
        Append(players.played, realm.levels);
        Append(players.gated, GatesOf(call, realm.level, LobbyGates::ToLevelPack));
    }
    Append(players.gated, GatesOf(call, campaign->kingdom.level, LobbyGates::ToRealm));

    players.changed = ChangedSincePublished(call);
    const auto changesWith = [&changed = players.changed](const std::string& part, const std::string& whole) {
        if (std::ranges::find(changed, part) != changed.end())
            changed.push_back(whole);
    };
    changesWith(kingdom.level, kingdom.id);
    for (const Realm& realm : kingdom.realms) {
        changesWith(realm.level, realm.id);
        for (const LevelPack& pack : realm.levelPacks) {
            for (const Level& level : pack.levels)
                changesWith(level.id, pack.id);
        }
    }
    return players;
}

} // namespace warren::KingdomComparison
