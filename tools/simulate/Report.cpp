#include "Report.h"

#include "engine/Json.h"
#include "engine/Reproducible.h"
#include "entities/machines/ToggleComponent.h"
#include "play/HeadlessGame.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

std::vector<const LevelEntity*> EntitiesById(const LevelEnvironment& environment) {
    std::vector<const LevelEntity*> entities(environment.AllEntities().begin(), environment.AllEntities().end());
    std::sort(entities.begin(), entities.end(),
              [](const LevelEntity* a, const LevelEntity* b) { return a->Id() < b->Id(); });
    return entities;
}

Json Describe(const LevelEntity& entity) {
    const Vector2 center = entity.WorldCenter();
    Json json = {{"id", entity.Id()}, {"name", entity.entityName}, {"x", center.x}, {"y", center.y}};
    if (entity.toggleComponent)
        json["on"] = entity.toggleComponent->isOn;
    return json;
}

void AddTo(SequenceHash& hash, const LevelEntity& entity) {
    const Vector2 center = entity.WorldCenter();
    hash.Add(StringHash(entity.Id()));
    hash.Add(StringHash(entity.entityName));
    hash.Add(FloatHash(center.x));
    hash.Add(FloatHash(center.y));
    hash.Add(entity.StateHash());
}

} // namespace

std::string Report(HeadlessGame& game, double seconds, const std::string& replayFailure) {
    const LevelEnvironment& environment = game.Environment();
    const ZBPGameState& state = *game.Manager().gameState;

    Json entities = Json::array();
    SequenceHash hash;
    for (const LevelEntity* entity : EntitiesById(environment)) {
        entities.push_back(Describe(*entity));
        AddTo(hash, *entity);
    }

    Json report = {
        {"tick", environment.gameplayTick},
        {"endResult", NameOf(state.roundResult.endResult)},
        {"goldFound", state.goldIndexesFoundThisRound.size()},
        {"stateHash", hash.Value()},
        {"ticksPerSecond", static_cast<int64_t>(seconds > 0 ? environment.gameplayTick / seconds : 0)},
        {"entities", std::move(entities)},
    };
    if (!replayFailure.empty())
        report["replayFailure"] = replayFailure;
    return report.dump();
}

} // namespace warren
