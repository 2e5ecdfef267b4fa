#include "server/LevelDrops.h"

#include "engine/RecordJson.h"
#include "level/LevelContent.h"
#include "server/Hints.h"
#include "server/RandomRewards.h"

#include <algorithm>
#include <numeric>
#include <string>
#include <vector>

namespace warren::LevelDrops {

namespace {

constexpr std::string_view Gem = "gem";
constexpr std::string_view Reward = "reward";

// Pseudo-random number from the record's random id, so that it is the same each time.
uint32_t Luck(const UserLevelData& record) {
    return std::accumulate(record.id.begin(), record.id.end(), 0U,
                           [](uint32_t sum, char c) { return sum * 31 + static_cast<unsigned char>(c); });
}

constexpr uint32_t LevelsForOne = 5;

bool IsLucky(const UserLevelData& record) {
    return Luck(record) % LevelsForOne == 0 && record.skippedAt.empty();
}

bool IsTaken(const Call& call, const UserLevelData& record, std::string_view object) {
    return call.data.Select("SELECT 1 FROM claims WHERE id = ?", ClaimId(record.id, object)).Next();
}

// Returns the tiles where a present can lie. They have nothing but a ground, which the rabbit touches in the hint's
// round, so players can reach it.
std::vector<Tile*> PlacesFor(const LevelContent& content, const std::vector<std::string>& groundIds) {
    std::vector<Tile*> places;
    for (const auto& tile : content.tiles) {
        if (tile && tile->objects.size() == 1 && tile->objects[0] &&
            std::ranges::find(groundIds, tile->objects[0]->id) != groundIds.end())
            places.push_back(tile.get());
    }
    return places;
}

void TakeOut(const LevelContent& content, std::string_view taken) {
    for (const auto& tile : content.tiles) {
        if (!tile)
            continue;
        std::erase_if(tile->objects, [taken](const TileObjectPtr& object) { return object && object->name == taken; });
        for (const TileObjectPtr& object : tile->objects) {
            if (object && object->containedObject && object->containedObject->name == taken)
                object->containedObject.reset();
        }
    }
}

} // namespace

void RemoveUnavailableReward(const Call& call, PlayLevelResponse& response) {
    Level& level = response.level;
    if (!level.objectCountByName.Find(Reward) ||
        (!IsTaken(call, *response.userLevelData, Reward) && RandomRewards::IsAnything(call)))
        return;
    if (const Result<LevelContent> content = FromJson<LevelContent>(level.jsonDefinition)) {
        TakeOut(*content, Reward);
        level.jsonDefinition = ToJson(*content);
        level.objectCountByName.Remove(Reward);
    }
}

void Lay(const Call& call, PlayLevelResponse& response, bool mayHoldPresent) {
    const UserLevelData& record = *response.userLevelData;
    Level& level = response.level;
    // Whether the player has already taken the gem that is part of the level.
    const bool isGemTaken = level.objectCountByName.Find(Gem) && IsTaken(call, record, Gem);
    std::vector<std::string> way;
    if (mayHoldPresent && IsLucky(record) && !IsTaken(call, record, Reward)) {
        if (const auto hint = Hints::Find(call, level.id))
            way = hint->groundIds;
    }
    if (!isGemTaken && way.empty())
        return;
    call.Pause(call.workLimits.levels, [&] {
        Result<LevelContent> content = FromJson<LevelContent>(level.jsonDefinition);
        if (!content)
            return;
        if (isGemTaken) {
            TakeOut(*content, Gem);
            level.objectCountByName.Remove(Gem);
        }
        if (const std::vector<Tile*> places = PlacesFor(*content, way); !places.empty()) {
            const auto present = std::make_shared<TileObject>(Reward, Reward);
            places[Luck(record) / LevelsForOne % places.size()]->objects.push_back(present);
            ++level.objectCountByName[std::string(Reward)];
        }
        level.jsonDefinition = ToJson(*content);
    });
}

bool HasLain(const Level& level, const UserLevelData& record) {
    return !level.isKingdom && IsLucky(record);
}

std::string ClaimId(const std::string& recordId, std::string_view object) {
    return recordId + "." + std::string(object);
}

} // namespace warren::LevelDrops
