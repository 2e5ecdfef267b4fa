#include "server/LevelDrops.h"

#include "engine/RecordJson.h"
#include "level/LevelContent.h"
#include "server/Hints.h"

#include <algorithm>
#include <numeric>
#include <string>
#include <vector>

namespace warren::LevelDrops {

namespace {

constexpr std::string_view Gem = "gem";
constexpr std::string_view Reward = "reward";

// The ids are random, so they are as good as a die, and fall the same way each time.
uint32_t Luck(const UserLevelData& record) {
    return std::accumulate(record.id.begin(), record.id.end(), 0U,
                           [](uint32_t sum, char c) { return sum * 31 + static_cast<unsigned char>(c); });
}

constexpr uint32_t LevelsForOne = 5;

bool IsTaken(const Call& call, const UserLevelData& record, std::string_view object) {
    return call.data.Select("SELECT 1 FROM claims WHERE id = ?", ClaimId(record.id, object)).Next();
}

// Bare ground that a winner has stepped on, so it can be reached.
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

// It was the builder's, and is the player's now.
void RemoveTaken(const Call& call, PlayLevelResponse& response, std::string_view object) {
    Level& level = response.level;
    if (!response.userLevelData || !level.objectCountByName.Find(object) ||
        !IsTaken(call, *response.userLevelData, object))
        return;
    const Result<LevelContent> content = FromJson<LevelContent>(level.jsonDefinition);
    if (!content)
        return;
    TakeOut(*content, object);
    level.jsonDefinition = ToJson(*content);
    level.objectCountByName.Remove(object);
}

} // namespace

void RemoveTakenReward(const Call& call, PlayLevelResponse& response) {
    RemoveTaken(call, response, Reward);
}

void Lay(const Call& call, PlayLevelResponse& response) {
    RemoveTaken(call, response, Gem);
    const UserLevelData& record = *response.userLevelData;
    if (Luck(record) % LevelsForOne != 0 || !record.skippedAt.empty() || IsTaken(call, record, Reward))
        return;
    Level& level = response.level;
    const auto way = Hints::Find(call, level.id);
    Result<LevelContent> content = FromJson<LevelContent>(level.jsonDefinition);
    const std::vector<Tile*> places = way && content ? PlacesFor(*content, way->groundIds) : std::vector<Tile*>();
    if (places.empty())
        return;
    places[Luck(record) / LevelsForOne % places.size()]->objects.push_back(
        std::make_shared<TileObject>(Reward, Reward));
    level.jsonDefinition = ToJson(*content);
    ++level.objectCountByName[std::string(Reward)];
}

std::string ClaimId(const std::string& recordId, std::string_view object) {
    return recordId + "." + std::string(object);
}

} // namespace warren::LevelDrops
